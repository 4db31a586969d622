import { inOwnBrowser } from './runtime'

/** Lets the user choose a file of some kinds ("video/*", ".pdf"); undefined when they back out. */
export function chooseFile(accept = ''): Promise<File | undefined> {
  const input = document.createElement('input')
  input.type = 'file'
  input.accept = accept
  input.hidden = true
  document.body.append(input)
  return new Promise(resolve => {
    const end = () => {
      input.remove()
      resolve(input.files?.[0])
    }
    input.onchange = end
    input.oncancel = end
    input.click()
  })
}

/** How long a video lasts; 0 where the device can't tell. */
export function secondsOf(video: File): Promise<number> {
  const player = document.createElement('video')
  player.preload = 'metadata'
  player.src = URL.createObjectURL(video)
  return new Promise<number>(resolve => {
    player.onloadedmetadata = () => resolve(player.duration || 0)
    player.onerror = () => resolve(0)
    setTimeout(resolve, 3000, 0)
  }).finally(() => URL.revokeObjectURL(player.src))
}

/** Fetches a stored file; rejects unless it comes whole. A service refuses with 200, too, and says why as JSON. */
export async function download(address: string) {
  const response = await fetch(address)
  const isRefused = response.headers.get('content-type')?.includes('json')
  if (!response.ok || isRefused) throw new Error(`${address}: ${response.status}`)
  return response.blob()
}

/** Whether files can be kept on the device; the user is told why not. */
export const canSave = () => inOwnBrowser('下载文件')

/** Keeps a file on the device: in a browser, among the downloads. Answers whether it surely lies there. */
export function saveFile(file: Blob, name: string) {
  if (!canSave()) return false
  const link = document.createElement('a')
  link.href = URL.createObjectURL(file)
  link.download = name
  link.click()
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000)
  return true
}

/** Passes a file on to another app; false where the device can't. */
export async function handOnFile(file: Blob, name: string) {
  const files = [new File([file], name, { type: file.type })]
  if (!navigator.canShare?.({ files })) return false
  await navigator.share({ files }).catch((problem: Error) => {
    // Backing out is no failure.
    if (problem.name !== 'AbortError') throw problem
  })
  return true
}
