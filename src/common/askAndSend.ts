import { promptText, toast, type Wording } from './feedback'
import { isExpired, isRefusal, isUnanswered, tell } from './requests'

/**
 * Asks for a name or a line and sends it. What speaks against it, a refusal such as a name that is taken, or a lost
 * connection costs nobody what they have typed: it is asked again with that.
 */
export async function askAndSend(
  title: string,
  wording: Wording,
  problemOf: (text: string) => string | false | undefined,
  send: (text: string) => Promise<unknown>,
) {
  for (let { input = '' } = wording; ; ) {
    const typed = await promptText(title, { ...wording, input })
    if (typed === null) return
    input = typed.trim()
    const wrong = problemOf(input)
    if (wrong) {
      toast(wrong)
      continue
    }
    try {
      return await send(input)
    } catch (problem) {
      const isOpen = isRefusal(problem) ? !isExpired(problem.reply!) : isUnanswered(problem)
      if (!isOpen) throw problem
      tell(problem)
    }
  }
}
