import { beQuiet, isQuiet } from './feedback'
import { askingAgain, isRefusal, isRepeated } from './requests'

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
