import { watch } from 'vue'
import { pageEvents } from '@/common/events'
import { pageAddress, type Query, topPage } from '@/common/navigation'
import { visitStorage } from '@/common/storage'
import { useScreen } from '@/components/useScreen'

const FOLLOWED = 'arrival-followed'

/** A link without what the mini program signs its user in by. */
const withoutCode = ({ code, phoneCode, nickName, ...link }: Query) => link

/** The page's address is passed on with the page: a friend would be signed in as its user. */
function hideCode() {
  const [page, search] = location.hash.split('?') as [string, string?]
  const given = Object.fromEntries(new URLSearchParams(search))
  if (given.code) history.replaceState(history.state, '', pageAddress(page, withoutCode(given)))
}

/**
 * Follows the shared link, if any, with which the web version was opened: once, and if need be after a
 * login.
 */
export function useArrival() {
  const { query, listen, onHide } = useScreen()
  const page = topPage.value?.id
  // The phone may have dropped this page: then the way back from where the link has led loads it anew.
  let settled = visitStorage.getItem(FOLLOWED)
  onHide(() => settled && visitStorage.setItem(FOLLOWED, settled))
  let running = ''
  /** Whoever would rather not sign in is asked once. */
  let asked = ''
  async function look() {
    const link = `${page} ${JSON.stringify(withoutCode(query.value))}`
    // The way back from where the link has led comes by here.
    if ([settled, running].includes(link)) return
    if (!Object.keys(query.value).length && !location.search) return
    running = link
    hideCode()
    try {
      const { arrive } = await import('./arrival')
      if (await arrive(query.value, asked !== link)) settled = link
      asked = link
    } finally {
      running = ''
    }
  }
  // Opened where the app is open already, a link has a page of its own: the tab beneath hears of it, too.
  watch(query, () => topPage.value?.id === page && look(), { immediate: true })
  listen(pageEvents, 'arcBlazer', look)
}
