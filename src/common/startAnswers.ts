import { session } from '@/state/session'

type Ask<Answer> = () => Promise<Answer>

/** What the start, or a new login, has asked for. */
const answers = new Map<unknown, { answer: Promise<unknown>; token: string }>()

/** Milliseconds that an answer waits for the code of the screen that needs it, too. */
const PATIENCE = 3000

export function startAsks<Answer>(ask: Ask<Answer>, answer = ask()) {
  const asked = { answer, token: session.token }
  answers.set(ask, asked)
  const forget = () => answers.get(ask) === asked && answers.delete(ask)
  const forgetSoon = () => setTimeout(forget, PATIENCE)
  answer.then(forgetSoon, forgetSoon)
  return answer
}

/** Whatever has been sent since may have changed what they say. */
export const forgetStart = () => answers.clear()

/** The start's answer, once, for the screen that it opens; whoever comes later asks, and so after a failure. */
export function toldAtStart<Answer>(ask: Ask<Answer>, askAgain = ask) {
  const asked = answers.get(ask)
  answers.delete(ask)
  if (asked?.token !== session.token) return askAgain()
  return (asked.answer as Promise<Answer>).catch(() => askAgain())
}
