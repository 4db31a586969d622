import { hasInjectionContext, inject, shallowRef, watch } from 'vue'
import { afterQuestion, feedback } from '@/common/feedback'
import { topPage } from '@/common/navigation'
import { forgetStart } from '@/common/startAnswers'
import { session } from '@/state/session'
import { showAs } from './unasked'
import { openScreen } from './useScreen'

/** Milliseconds after which an answer may no longer be true. */
const OLD = 60_000

/** Orders what was asked, typed and sent: a clock has too few ticks for that. */
let steps = 0
let lastChange = 0

/** After such a moment much may have happened: the app is shown or connected again, a day begins. */
export const moments = shallowRef(0)
export const newMoment = () =>
  afterQuestion(() => {
    moments.value++
  })
addEventListener('online', newMoment)
document.addEventListener('visibilitychange', () => document.hidden || newMoment())

/** What was read before now counts as old: the user asks for it anew. */
export function outdate() {
  lastChange = ++steps
}

/** Something was typed or picked on the page on top, which answers must not replace until it is sent. */
export function typed<Value>(value: Value) {
  if (topPage.value) topPage.value.typed = ++steps
  return value
}

/** Sends what was typed on a page; whatever was read before its end may have changed. */
export async function sending<Answer>(send: () => Promise<Answer>, page = topPage.value) {
  const before = page?.typed
  try {
    const answer = await send()
    // What was typed meanwhile is still unsent.
    if (page && page.typed === before) page.typed = 0
    return answer
  } finally {
    lastChange = ++steps
    forgetStart()
    // Whoever has left that page meanwhile already looks at what this changes.
    if (topPage.value !== page) newMoment()
  }
}

interface Source {
  /** Whether it waits for an answer, or for its first question. */
  isBusy(): boolean
  hasFailed(): boolean
  /** Nothing stands there that could have been typed over: not even what is typed keeps it from being read. */
  isBare?(): boolean
  /** Asks the same question again and shows only an answer that differs. */
  refresh(): Promise<unknown>
  restart(): unknown
}

/**
 * Keeps what a page shows true: it is read again by itself, without a word, when the page or the app is shown
 * again. `asks` is called with each question, and what it returns once the answer is here.
 */
export function useFresh({ isBusy, hasFailed, isBare = () => false, refresh, restart }: Source) {
  const person = () => ({ visit: session.visit, ccno: session.info.ccno, shid: session.shid })
  let read = { step: 0, at: 0, ...person() }
  let refreshing = false
  /** The newest question, and the page on which it was asked. */
  let asked = 0
  let asking = topPage.value
  let isLate = false
  /** Counts answers to somebody who is here no more. */
  const outdated = shallowRef(0)

  const isOther = () =>
    (read.visit !== session.visit && read.ccno !== session.info.ccno) ||
    // They act for another of their merchants.
    read.shid !== session.shid
  const isOld = () => hasFailed() || read.step < lastChange || Date.now() - read.at >= OLD

  const isTypedSince = (step: number, on = topPage.value) => !isBare() && (on?.typed ?? 0) > step

  async function check() {
    if (!page?.visible.value || refreshing || isBusy()) return
    if (isTypedSince(read.step)) return
    if (!isOther() && !isOld()) return
    if (isOther()) return showAs(false, restart)
    refreshing = true
    asking = topPage.value
    isLate = false
    await refresh().finally(() => {
      refreshing = false
    })
    if (isLate || isOther()) newMoment()
  }
  const page = hasInjectionContext() ? inject(openScreen, null) : null
  // After the screen's own watchers, which may ask another question.
  if (page) watch([page.visible, moments, outdated], check, { flush: 'post' })

  return {
    asks() {
      const [step, at, who] = [++steps, Date.now(), person()]
      asked = step
      return () => {
        read = { step, at, ...who }
        // They have signed in or changed their merchant meanwhile: it is nothing of theirs.
        if (isOther()) outdated.value++
      }
    },
    /**
     * Whether an answer that nobody has asked for must be dropped: something was typed or sent since, or a
     * question names what stands there. It is asked for again once that is over.
     */
    comesLate() {
      isLate = Boolean(feedback.question) || lastChange > asked || isTypedSince(asked, asking)
      return isLate
    },
  }
}

/** Whoever has nobody to ask about yet answers within a few steps, and knows nothing. */
export async function asksSomebody(answer: Promise<unknown>) {
  let isHere = false
  const here = () => {
    isHere = true
  }
  answer.then(here, here)
  for (let step = 0; step < 10; step++) await null
  return !isHere
}

/** What tells one answer from another, whatever the screen has done to it since. */
export const answerText = (answer: unknown) =>
  JSON.stringify(answer, (_, value) =>
    value instanceof Map || value instanceof Set ? [...value] : value,
  )
