import { beQuiet, isQuiet, quietly, tellAnswer, tellsAnswer } from './feedback'
import { askingAgain, CallError, isRefusal, isRepeated, OFFLINE, refusalOf } from './requests'

/**
 * Services refuse a question that they have only just answered; a moment later they take it. Until then
 * nothing changes for the user. Loads and questions of actions do so by themselves; all else that rests on a read
 * asks this way, also within a call that saves.
 */
export async function patiently<Answer>(
  ask: () => Promise<Answer>,
  coming = askingAgain(ask),
  tries = 3,
): Promise<Answer> {
  const unasked = isQuiet()
  try {
    return await coming
  } catch (problem) {
    if (tries <= 1 || !isRepeated(problem)) throw problem
    await new Promise(resolve => setTimeout(resolve, 1000))
    if (unasked) beQuiet()
    return patiently(ask, askingAgain(ask, tries <= 2), tries - 1)
  }
}

/** Some services refuse where there is nothing to tell; without an answer nobody knows. */
export const unlessRefused = <Answer>(ask: () => Promise<Answer>) =>
  patiently(ask).catch(problem => {
    if (isRefusal(problem)) return undefined
    throw problem
  })

/**
 * What only a notice rests on: it must not hold up what the user has tapped. Without an answer, or after three
 * seconds, nothing comes, nobody reads why, and the notice is left out. What protects a colleague's figure is read
 * without this: there a failure has to end the save.
 */
export async function forNotice<Answer>(ask: () => Promise<Answer>): Promise<Answer | undefined> {
  const answer = quietly(() => patiently(ask)).catch(problem => {
    if (!(problem instanceof CallError)) console.error(problem)
    return undefined
  })
  const late = new Promise<undefined>(resolve => setTimeout(resolve, 3000))
  const known = await Promise.race([answer, late])
  // Whatever goes out next is heard again: an answer's silence lasts for some steps.
  await new Promise(resolve => setTimeout(resolve))
  return known
}

/** What a tap rests on: whoever has tapped reads why it ends, also where a reading keeps its refusals to itself. */
export async function saysWhy<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  let coming!: Promise<Answer>
  const isTold = await tellsAnswer(() => {
    coming = ask()
    return coming.catch(() => {})
  })
  return coming.catch(problem => {
    // Who was asked whether to send something again has chosen not to.
    const isSilent = problem instanceof CallError && problem.kind !== 'unsent' && !isTold
    if (isSilent) tellAnswer(refusalOf(problem) || OFFLINE)
    throw problem
  })
}
