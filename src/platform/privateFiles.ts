import { getStored, setStored } from '@/common/storage'

/** Texts that outlive the clearing of the key-value storage; the web version keeps them beside it. */
const place = (name: string) => `file:${name}`

/** Undefined when there is no such file yet. */
export const readPrivate = async (name: string) => getStored(place(name))

export async function writePrivate(name: string, text: string) {
  setStored(place(name), text)
}
