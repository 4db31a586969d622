import { toast } from '@/common/feedback'
import { runtime } from './runtime'

/** Opens a page of the phone's own settings. A browser can open none: the user is told what to look for there. */
export function openSettings(_page: 'app' | 'wifi' | 'location') {
  const app = runtime() === 'browser' ? '浏览器' : '微信'
  toast(`请在手机设置里打开定位，并允许${app}使用`, 4000)
}
