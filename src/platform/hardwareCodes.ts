import { sentCodes } from './handheld'

/** Milliseconds between the keys of one code at most; nobody types that fast. */
export const BURST = 50
/** A scanner that reads a label twice in a row counts once. */
const REST = 350
let resting = false

export { startScanner } from './handheld'

/** Tells whether the code was typed: handhelds send codes of another kind. */
export type HardwareHit = (code: string, isTyped: boolean) => void

/** Hears the codes of a handheld's own scanner; answers the function that stops it. */
export function hardwareCodes(hit: HardwareHit) {
  function read(code: string, isTyped: boolean) {
    if (resting) return
    resting = true
    setTimeout(() => {
      resting = false
    }, REST)
    hit(code, isTyped)
  }
  const ends = [
    typedCodes(code => read(code, true), true),
    sentCodes(code => read(code.trim(), false)),
  ]
  return () => {
    for (const end of ends) end()
  }
}

/** So many digits in one burst are no quantity. */
const SHORTEST = 4
const FIGURE = '[inputmode=numeric], [inputmode=decimal]'

/**
 * Under a browser, scanners type their codes and end them with Enter, which then presses nothing. What
 * is typed into a field stays there, unless it is one for figures on a page that takes codes: whoever has just typed
 * a quantity scans the next goods.
 */
export function typedCodes(read: (code: string) => void, overFigures = false) {
  let typed = ''
  let last = 0
  /** What stood in the field before the code. */
  let figure = ''
  function type(event: KeyboardEvent) {
    const field = event.target as HTMLInputElement
    const isFigure = overFigures && field.matches?.(FIGURE)
    if (field.matches?.('input, textarea') && !isFigure) return
    if (Date.now() - last > BURST) {
      typed = ''
      figure = field.value
    }
    last = Date.now()
    if (event.key.length === 1) typed += event.key
    if (event.key !== 'Enter' || typed.length < (isFigure ? SHORTEST : 1)) return
    event.preventDefault()
    if (isFigure) {
      field.value = figure
      field.dispatchEvent(new Event('input', { bubbles: true }))
      field.blur()
    }
    read(typed)
    typed = ''
  }
  addEventListener('keydown', type)
  return () => removeEventListener('keydown', type)
}
