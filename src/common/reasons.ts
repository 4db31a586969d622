import { promptText, toast, type Wording } from './feedback'
import { keptRecords } from './keptRecords'

/**
 * Why somebody rejects, approves or asks: typed text that stays with what it is `about` until it has been
 * accepted, so that a refused or lost call costs nobody their words, nor does a slip beside the keyboard.
 */
const unsent = keptRecords<{ text: string }>('reasons')

export const reasonFor = (about: string) => unsent.of(about)?.text ?? ''
export const keepReason = (about: string, text: string) => unsent.keep(about, { text })
export const reasonSent = (about: string) => unsent.forget(about)

/** Null for backing out. With `needed`, which is said then, nobody gets by without a reason. */
export async function askReason(about: string, title: string, wording: Wording = {}, needed = '') {
  for (;;) {
    const type = (text: string) => keepReason(about, text)
    const typed = await promptText(title, { ...wording, input: reasonFor(about), type })
    const text = typed?.trim()
    if (text || typed === null || !needed) return text ?? null
    toast(needed)
  }
}
