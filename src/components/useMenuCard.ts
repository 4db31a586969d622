import { inject, onBeforeUnmount, watch } from 'vue'
import { baseImgUrl } from '@/common/config'
import { runtime } from '@/platform/runtime'
import { prepareShare, type ShareCard } from '@/platform/share'
import { openScreen } from './useScreen'

/** The page whose card WeChat's own menu has; there is only one such menu. */
let holder: object | undefined

/** Pages without a card are passed on as WeChat does by itself. */
const plainCard = (): ShareCard => ({
  title: document.title,
  text: '',
  link: location.href,
  picture: `${baseImgUrl}logo.png`,
})

let withdrawal: ReturnType<typeof setTimeout>
/** Once another page lies on top, which may have a card of its own. */
export function withdrawCard() {
  clearTimeout(withdrawal)
  withdrawal = setTimeout(() => holder || prepareShare(plainCard(), true).catch(() => {}))
}

/**
 * What WeChat's own menu passes on while the page lies on top. The menu is there from the start: it would send the
 * link by which the app was opened, or the card of a page that was looked at before.
 */
export function useMenuCard<Shown>(
  shown: () => Shown | undefined,
  cardOf: (shown: Shown) => ShareCard | Promise<ShareCard>,
) {
  if (runtime() !== 'wechat') return
  const { visible } = inject(openScreen)!
  const page = {}
  let latest = 0
  async function offer(found: Shown) {
    holder = page
    const turn = ++latest
    const card = await cardOf(found)
    // Another size may have been chosen meanwhile, or another page opened.
    if (turn === latest && holder === page) await prepareShare(card, true)
  }
  function leave() {
    if (holder !== page) return
    holder = undefined
    withdrawCard()
  }
  watch(
    [visible, shown],
    ([isOnTop, found]) => {
      if (!isOnTop) leave()
      else if (found) offer(found as Shown).catch(() => {})
    },
    { immediate: true },
  )
  onBeforeUnmount(leave)
}
