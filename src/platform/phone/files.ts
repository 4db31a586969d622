import { Directory, Filesystem } from '@capacitor/filesystem'
import { Share } from '@capacitor/share'
import { toast } from '@/common/feedback'
import { asBase64 } from '../dataUrl'

export { canSave, chooseFile, download, secondsOf } from '../files'

/** Hands a file to the phone's own sheet, which keeps it, opens it or passes it on. */
export async function handOnFile(file: Blob, name: string) {
  const path = name.replace(/[\\/:*?"<>|]/g, '_')
  const { uri } = await Filesystem.writeFile({
    path,
    data: await asBase64(file),
    directory: Directory.Cache,
  })
  await Share.share({ files: [uri] }).catch((problem: Error) => {
    // Backing out is no failure.
    if (!/cancel/i.test(problem.message)) throw problem
  })
  return true
}

export function saveFile(file: Blob, name: string) {
  handOnFile(file, name).catch(() => toast('保存失败'))
  // The user may back out of the sheet.
  return false
}
