import { Directory, Encoding, Filesystem } from '@capacitor/filesystem'

/** Only the app itself gets there, and no back-up does. */
const place = { directory: Directory.LibraryNoCloud, encoding: Encoding.UTF8 }

export const readPrivate = (path: string) =>
  Filesystem.readFile({ path, ...place }).then(
    ({ data }) => String(data),
    () => undefined,
  )

export async function writePrivate(path: string, data: string) {
  await Filesystem.writeFile({ path, data, ...place })
}
