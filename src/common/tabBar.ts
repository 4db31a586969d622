import { reactive } from 'vue'
import { session } from '@/state/session'

/** What screens may change on the tab bar. */
export const tabBar = reactive({
  /** Texts beside the icons, by tab index. */
  badges: {} as Record<number, string>,
  look: 'white' as 'white' | 'light' | 'red',
  /** The icons wait for the first page: their font would hold it up. */
  icons: false,
  /** Hidden while a keyboard needs the room. */
  hidden: false,
  /** The services tab is for staff and merchants. */
  services: session.customerFlag === 101,
})

export function setBadge(tab: number, text: string | number) {
  tabBar.badges[tab] = String(Number(text) === 0 ? '' : text)
}
