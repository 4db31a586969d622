import { xiazaidizhi } from '@/common/config'
import { toast } from '@/common/feedback'

/** Brings the newest version of the app: a browser gets it with the page. */
export const updateApp = () => location.reload()

/** Only the platform's own host may hand out packages, and nobody may change them on the way. */
export function isTrusted(address: string) {
  const { protocol, host } = new URL(address, location.href)
  return protocol === 'https:' && host === new URL(xiazaidizhi).host
}

/** Downloads an installation package and answers the local name of its file. */
export async function downloadApp(address: string, progress?: (percent: number) => void) {
  try {
    if (!isTrusted(address)) throw new Error(`no package comes from ${address}`)
    const response = await fetch(address)
    if (response.status !== 200) throw new Error(`status ${response.status}`)
    const total = Number(response.headers.get('content-length'))
    const parts: Uint8Array<ArrayBuffer>[] = []
    let received = 0
    const reader = response.body!.getReader()
    for (let part = await reader.read(); !part.done; part = await reader.read()) {
      parts.push(part.value)
      received += part.value.length
      if (total) progress?.(Math.min(100, Math.floor((100 * received) / total)))
    }
    return URL.createObjectURL(new Blob(parts))
  } catch (problem) {
    console.warn('downloadApp', problem)
    toast('下载失败', 1500)
    throw new Error('fail')
  }
}

/** Opens the phone's installer; `installed` hears of the app's own package only. A browser has none. */
export function installApp(_file: string, _installed?: () => void) {
  toast('安装失败', 1500)
}
