import { Directory, Filesystem } from '@capacitor/filesystem'
import { appPackage, downloadPage, xitong } from '@/common/config'
import { toast } from '@/common/feedback'
import { isTrusted } from '../upgrade'
import { openBrowser } from './browser'
import { phone } from './ownPlugins'

export { isTrusted } from '../upgrade'

let updating = false

/** iPhones install from their store alone. Elsewhere the user goes on working while the package comes. */
export async function updateApp() {
  if (xitong === 'IOS') return openBrowser(downloadPage)
  if (updating) return
  updating = true
  const file = await downloadApp(appPackage).catch(() => '')
  updating = false
  if (file) installApp(file)
}

export async function downloadApp(url: string, progress?: (percent: number) => void) {
  const listener = await Filesystem.addListener('progress', ({ bytes, contentLength }) => {
    if (contentLength > 0) progress?.(Math.min(100, Math.floor((100 * bytes) / contentLength)))
  })
  try {
    if (!isTrusted(url)) throw new Error(`no package comes from ${url}`)
    const wanted = { url, path: 'velmora.apk', directory: Directory.Cache, progress: true }
    const { path } = await Filesystem.downloadFile(wanted)
    return path!
  } catch (problem) {
    console.warn('downloadApp', problem)
    toast('下载失败', 1500)
    throw new Error('fail')
  } finally {
    listener.remove()
  }
}

/** The system asks the user, and ends this run of the app when it has installed the new one. */
export function installApp(path: string, installed?: () => void) {
  phone.install({ path }).then(installed, problem => {
    console.warn('installApp', problem)
    toast('安装失败', 1500)
  })
}
