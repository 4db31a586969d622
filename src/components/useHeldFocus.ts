import { inject, onBeforeUnmount, shallowReactive, watch } from 'vue'
import { feedback } from '@/common/feedback'
import { openScreen } from './useScreen'

const STOPS = 'a[href], button:enabled, input:enabled, textarea:enabled, [tabindex="0"]'

const sheets = shallowReactive(new Set<() => boolean>())
/** A question or a sheet lies over the page on top: what it counts must stay. */
export const isCovered = () => Boolean(feedback.question) || [...sheets].some(covers => covers())

/**
 * Keeps the focus in a sheet while it is open, and gives it back to what opened it. Answers what the
 * sheet does on a Tab.
 */
export function useHeldFocus(isOpen: () => boolean) {
  let opener: Element | null = null
  function giveBack() {
    // A field would bring the keyboard back.
    if (opener instanceof HTMLElement && !opener.matches('input, textarea'))
      opener.focus({ preventScroll: true })
    opener = null
  }
  const follow = (open: boolean) => {
    if (open) opener = document.activeElement
    else giveBack()
  }
  watch(isOpen, follow, { immediate: true })
  onBeforeUnmount(giveBack)

  const page = inject(openScreen, null)
  const covers = () => isOpen() && page?.visible.value !== false
  sheets.add(covers)
  onBeforeUnmount(() => sheets.delete(covers))

  return (event: KeyboardEvent) => {
    const sheet = event.currentTarget as HTMLElement
    const stops = [...sheet.querySelectorAll<HTMLElement>(STOPS)].filter(
      stop => stop.getClientRects().length,
    )
    const [last, next] = event.shiftKey ? [stops[0], stops.at(-1)] : [stops.at(-1), stops[0]]
    const { activeElement } = document
    if (activeElement !== last && !(event.shiftKey && activeElement === sheet)) return
    event.preventDefault()
    next?.focus()
  }
}
