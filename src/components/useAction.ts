import { shallowRef } from 'vue'
import { confirm, masked, toast } from '@/common/feedback'
import type { Reply } from '@/common/requests'

interface Action<Given extends unknown[], Answer> {
  /** In order; the first text that comes out is shown and ends the action. */
  checks?: ((...given: Given) => string | false | null | undefined)[]
  /** Asked before anything is sent. */
  question?: string | ((...given: Given) => string)
  /** Over the screen until the reply; empty for none. */
  mask?: string
  call(...given: Given): Promise<Answer>
  /** Said after success: the service's own text unless given; false for nothing. */
  message?: string | false
  /** What follows success. */
  done?(answer: Answer, ...given: Given): unknown
  /** Milliseconds that the message stands before `done`. */
  pause?: number
}

/**
 * What a button does: checks, question, mask, call, message, follow-up. Further taps are idle until
 * all of it has ended. A refusal was reported by the call and leaves the screen as it is.
 */
export function useAction<Given extends unknown[], Answer = Reply>(action: Action<Given, Answer>) {
  const running = shallowRef(false)

  async function act(...given: Given) {
    const { checks = [], question, mask = '加载中', call, message, done, pause = 0 } = action
    for (const check of checks) {
      const problem = check(...given)
      if (problem) return toast(problem)
    }
    const asked = typeof question === 'function' ? question(...given) : question
    if (asked && !(await confirm(asked))) return
    const answer = await (mask ? masked(mask, () => call(...given)) : call(...given))
    const text = message ?? (answer as Reply | undefined)?.msg
    if (text) toast(text)
    if (pause) await new Promise(resolve => setTimeout(resolve, pause))
    await done?.(answer, ...given)
  }

  const once = async (...given: Given) => {
    if (running.value) return
    running.value = true
    try {
      await act(...given)
    } finally {
      running.value = false
    }
  }
  return Object.defineProperty(once, 'running', { get: () => running.value }) as typeof once & {
    readonly running: boolean
  }
}
