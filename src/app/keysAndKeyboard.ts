import { typedCodes } from '@/platform/hardwareCodes'
import { isIphone } from '@/platform/runtime'

/** What every screen needs while keys are typed, by a thumb or by a scanner. */
export function followKeys() {
  // An Enter that ends a scanned code would press the button touched last.
  typedCodes(() => {})
  addEventListener('focusin', selectSearch)
  window.visualViewport?.addEventListener('resize', makeRoom)
  // iPhones zoom into small fields and stay so. Pinching works there all the same.
  const viewport = document.querySelector<HTMLMetaElement>('meta[name=viewport]')
  if (isIphone && viewport) viewport.content += ', maximum-scale=1'
}

/** What is typed or scanned next takes the place of the last search. */
function selectSearch({ target }: FocusEvent) {
  // The tap that brings the focus sets the caret afterwards.
  if (target instanceof HTMLInputElement && target.type === 'search')
    setTimeout(() => target.select())
}

/** The phone's keyboard lies over the page: what stands at its bottom moves up (`--keyboard`). */
function makeRoom() {
  const { height, scale } = window.visualViewport!
  const { clientHeight, style } = document.documentElement
  // Pinched pages show less without any keyboard.
  const covered = scale > 1.01 ? 0 : Math.max(0, Math.round(clientHeight - height))
  style.setProperty('--keyboard', `${covered}px`)
  if (!covered) return
  // Some phones have pushed the page up instead.
  scrollTo(0, 0)
  document.activeElement?.scrollIntoView({ block: 'nearest' })
}
