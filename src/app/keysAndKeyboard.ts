import { closeSheet } from '@/components/useWayBack'
import { BURST, typedCodes } from '@/platform/hardwareCodes'
import { isIphone } from '@/platform/runtime'

/** What every screen needs while keys are typed, by a thumb or by a scanner. */
export function followKeys() {
  // An Enter that ends a scanned code would press the button touched last.
  typedCodes(() => {})
  addEventListener('focusin', selectSearch)
  addEventListener('focusin', showTyped)
  addEventListener('focusin', giveName)
  addEventListener('focusout', trimSearch)
  addEventListener('keypress', trimSearch, { capture: true })
  addEventListener('input', trimSearch, { capture: true })
  addEventListener('keydown', keepForWord, { capture: true })
  addEventListener('input', takeFigure, { capture: true })
  addEventListener('keydown', toNext)
  addEventListener('keydown', tapByKey)
  addEventListener('click', searchByIcon)
  // Learns how high the window is without a keyboard.
  isLowered()
  window.visualViewport?.addEventListener('resize', makeRoom)
  // iPhones zoom into small fields and stay so. Pinching works there all the same.
  const viewport = document.querySelector<HTMLMetaElement>('meta[name=viewport]')
  if (isIphone && viewport) viewport.content += ', maximum-scale=1'
}

/**
 * An Enter that takes over what an input method suggests sends nothing, an Escape that drops it closes nothing.
 * Safari tells them by the number alone.
 */
function keepForWord(event: KeyboardEvent) {
  const { key, isComposing, keyCode } = event
  if (['Enter', 'Escape'].includes(key) && (isComposing || keyCode === 229)) event.stopPropagation()
}

/**
 * Chinese keyboards type "１２。5" for 12.5, those of other regions "12,5": fields that keep digits alone would make 5
 * or 125 of it.
 */
function takeFigure(event: Event) {
  const { target } = event
  if (!(target instanceof HTMLInputElement) || (event as InputEvent).isComposing) return
  if (!target.matches('[inputmode=decimal], [inputmode=numeric], [inputmode=none], [type=tel]'))
    return
  let figure = target.value.normalize('NFKC')
  // Labels are typed into fields for numbers, and have commas of their own. "1,000" is pasted as a whole.
  if (target.inputMode) figure = figure.replace(/,(?=\d{3}(?!\d))/g, '').replace(/[。,]/g, '.')
  if (figure === target.value) return
  const { selectionEnd } = target
  target.value = figure
  target.setSelectionRange(selectionEnd, selectionEnd)
}

/** What is typed or scanned next takes the place of the last search. */
function selectSearch({ target }: FocusEvent) {
  // The tap that brings the focus sets the caret afterwards.
  if (target instanceof HTMLInputElement && target.type === 'search')
    setTimeout(() => target.select())
}

/**
 * A blank or an unseen sign around a pasted name would find nothing, nor would the "。" behind a spoken one: they go
 * before the search begins. Some begin with the paste.
 */
function trimSearch(event: Event) {
  const { type, target } = event
  if (!(target instanceof HTMLInputElement) || target.type !== 'search') return
  if (type === 'keypress' && (event as KeyboardEvent).key !== 'Enter') return
  if (type === 'input' && (event as InputEvent).inputType !== 'insertFromPaste') return
  const word = target.value.replace(/^[\s\p{Cf}]+|[\s\p{Cf}。]+$/gu, '')
  if (word === target.value) return
  target.value = word
  target.dispatchEvent(new Event('input', { bubbles: true }))
}

/** The components' close signs have none. */
function giveName({ target }: FocusEvent) {
  if (target instanceof HTMLElement && target.matches('.van-popup__close-icon, .van-overlay'))
    target.ariaLabel ||= '关闭'
}

/** What only browsers' own buttons do by themselves; rows and cards take the focus as they hear taps. */
function tapByKey(event: KeyboardEvent) {
  const { key, target, defaultPrevented } = event
  if (defaultPrevented || !(target instanceof HTMLElement)) return
  if (key === 'Escape') closeSheet()
  if (key !== 'Enter' && key !== ' ') return
  if (!target.matches('[tabindex="0"]:not(button, a, input, textarea, [role=dialog])')) return
  event.preventDefault()
  target.click()
}

/** The magnifier of a search begins one, or looks for what is typed. */
function searchByIcon({ target }: MouseEvent) {
  if (!(target instanceof Element) || !target.closest('.van-search .van-field__left-icon')) return
  const field = target.closest('.van-field')!.querySelector('input')!
  if (!field.value) return field.focus()
  // The field listens for the key's number.
  const init = { key: 'Enter', keyCode: 13, bubbles: true }
  field.dispatchEvent(new KeyboardEvent('keypress', init))
}

let whole = { width: 0, height: 0 }
/** In the packaged app for Android the keyboard takes its room from the window itself. */
function isLowered() {
  const { clientWidth: width, clientHeight: height } = document.documentElement
  // A phone that is turned begins anew.
  if (width !== whole.width || height > whole.height) whole = { width, height }
  // Bars of the browser are lower than any keyboard.
  const isKeyboard = height < whole.height - 120
  return isKeyboard && Boolean(document.activeElement?.matches('input, textarea'))
}

/** The phone's keyboard lies over the page: what stands at its bottom moves up (`--keyboard`). */
function makeRoom() {
  const { height, scale } = window.visualViewport!
  const { classList, clientHeight, style } = document.documentElement
  // Pinched pages show less without any keyboard.
  const covered = scale > 1.01 ? 0 : Math.max(0, Math.round(clientHeight - height))
  style.setProperty('--keyboard', `${covered}px`)
  classList.toggle('typing', covered > 0 || isLowered())
  // Some phones have pushed the page up instead.
  if (covered) scrollTo(0, 0)
  showTyped()
}

/** What is typed stays above the keyboard; its form's button and its row's name, too, if there is room. */
function showTyped() {
  const field = document.activeElement
  if (!field?.matches('.typing input, .typing textarea')) return
  for (const around of ['form', 'article, li, .card, .van-cell', '*'])
    field.closest(around)?.scrollIntoView({ block: 'nearest' })
}

let lastKey = 0
const NEXT = 'input[enterkeyhint=next]'
/** Enter goes on to the next figure of a list, unless it ends a scanned code. */
function toNext({ key, target, timeStamp }: KeyboardEvent) {
  const isScan = timeStamp - lastKey < BURST
  lastKey = timeStamp
  if (key !== 'Enter' || isScan || !(target instanceof HTMLElement) || !target.matches(NEXT)) return
  const figures = [...target.closest('.van-popup, .page')!.querySelectorAll<HTMLElement>(NEXT)]
  const next = figures[figures.indexOf(target) + 1]
  if (next) next.focus()
  else target.blur()
}
