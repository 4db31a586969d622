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
  const ends = [typedCodes(code => read(code, true)), sentCodes(code => read(code, false))]
  return () => {
    for (const end of ends) end()
  }
}

/**
 * Under a browser, scanners type their codes and end them with Enter, which then presses nothing. What
 * is typed into a field stays there.
 */
export function typedCodes(read: (code: string) => void) {
  let typed = ''
  let last = 0
  function type(event: KeyboardEvent) {
    if ((event.target as Element).matches?.('input, textarea')) return
    if (Date.now() - last > BURST) typed = ''
    last = Date.now()
    if (event.key.length === 1) typed += event.key
    if (event.key !== 'Enter' || !typed) return
    event.preventDefault()
    read(typed)
    typed = ''
  }
  addEventListener('keydown', type)
  return () => removeEventListener('keydown', type)
}
