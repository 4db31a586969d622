import { inject, watch } from 'vue'
import { runtime } from '@/platform/runtime'
import { prepareShare, type ShareCard } from '@/platform/share'
import { openScreen } from './useScreen'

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
  let latest = 0
  async function offer(found: Shown) {
    const turn = ++latest
    const card = await cardOf(found)
    // Another size may have been chosen meanwhile, or another page opened.
    if (turn === latest && visible.value) await prepareShare(card)
  }
  watch(
    [visible, shown],
    ([isOnTop, found]) => {
      if (isOnTop && found) offer(found as Shown).catch(() => {})
    },
    { immediate: true },
  )
}
