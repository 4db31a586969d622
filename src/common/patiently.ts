import { confirm, toast } from './feedback'
import { CallError, isRefusal, isRepeated, mayBeDone } from './requests'

/**
 * Services refuse a question that they have only just answered; a moment later they take it. Until then
 * nothing changes for the user. Loads and questions of actions do so by themselves; all else that rests on a read
 * asks this way, also within a call that saves.
 */
export async function patiently<Answer>(
  ask: () => Promise<Answer>,
  coming = ask(),
  tries = 3,
): Promise<Answer> {
  try {
    return await coming
  } catch (problem) {
    if (!isRefusal(problem) || !isRepeated(problem)) throw problem
    if (tries <= 1) {
      // Whoever only asks would take 操作已生效 for success.
      if (mayBeDone(problem)) problem.say &&= () => toast('请稍后再试')
      throw problem
    }
    await new Promise(resolve => setTimeout(resolve, 1000))
    return patiently(ask, ask(), tries - 1)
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
export function forNotice<Answer>(ask: () => Promise<Answer>): Promise<Answer | undefined> {
  const answer = patiently(ask).catch(problem => {
    if (!(problem instanceof CallError)) console.error(problem)
    return undefined
  })
  const late = new Promise<undefined>(resolve => setTimeout(resolve, 3000))
  return Promise.race([answer, late])
}

/**
 * What a warning rests on, without which a thing would be done twice, or rights be lost: it is waited for. A refusal has
 * nothing to tell, since staff may lack the right to look. Without an answer in 15 seconds nobody knows `whether` it is
 * so: the user is asked, and their no ends the action.
 */
export function forWarning<Answer>(ask: () => Promise<Answer>, whether: string) {
  const late = new Promise<never>((_, reject) =>
    setTimeout(reject, 15_000, new CallError('offline', `${whether}: no answer in time`)),
  )
  const answer = patiently(ask)
  return Promise.race([answer, late]).catch(async problem => {
    if (isRefusal(problem) && !isRepeated(problem)) return undefined
    if (!(problem instanceof CallError)) console.error(problem)
    if (await confirm(`没有查到${whether}，仍要继续吗？`))
      // What has come by now still counts.
      return Promise.race([answer, undefined]).catch(() => undefined)
    throw new CallError('unsent', `${whether}: not known`)
  })
}
