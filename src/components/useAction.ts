import { computed, nextTick, shallowRef } from 'vue'
import { below, confirm, masked, toast } from '@/common/feedback'
import { patiently } from '@/common/patiently'
import {
  CallError,
  isExpired,
  mayBeDone,
  type Reply,
  tell,
  tellBelow,
  tellWhy,
} from '@/common/requests'
import { textOf } from '@/common/textOf'
import { sending } from './useFresh'

// biome-ignore lint/suspicious/noExplicitAny: what an action is given is fixed by its own call.
type Call = (...given: any[]) => Promise<unknown>

type Check<Given extends unknown[]> = (...given: Given) => string | false | null | undefined

interface Action<
  Send extends Call,
  Field extends string,
  Given extends unknown[] = Parameters<Send>,
> {
  /**
   * In order; the first text that comes out is shown and ends the action. Named by the fields of a long
   * form, all of them are asked, and `problems` holds each text until it is mended.
   */
  checks?: readonly Check<Given>[] | Record<Field, Check<Given>>
  /** Asked before anything is sent: a text, or `() => confirm(…)` for one in words of its own. */
  question?: string | ((...given: Given) => string | Promise<boolean>)
  /** What a tap that otherwise asks nothing asks after a lost answer: another row may stand under the same finger. */
  again?: (...given: Given) => string
  /**
   * Over the screen until the reply; empty for none. Not even what its question reads is masked with false, for what
   * begins as a field is left: a mask would catch the tap that leaves it.
   */
  mask?: string | false
  call: Send
  /** Said after success: the service's own text unless given; false for nothing. */
  message?: string | false
  /**
   * Reads again what the action may have changed, after success as after a refusal or no answer: it may
   * have been done all the same, or by somebody else. Never what somebody is typing into.
   */
  reread?(): unknown
  /**
   * What else follows success; `reread` sees what it sets at once. A row that changes without it is found by its id
   * here: the list may have been read again meanwhile.
   */
  done?(answer: Awaited<ReturnType<Send>>, ...given: Given): unknown
  /** Milliseconds that the message stands before `done`. */
  pause?: number
  /** The draft of the form that this saves: what was typed is kept until then. */
  draft?: { sent(): void }
}

/** What has been changed is read again or leads on; only what changes nothing shown says nothing. */
type Follow = { reread: unknown } | { done: unknown } | { draft: unknown } | { message: false }

/** A long form brings the field into sight whose problem was told. */
function showMark(problem: string) {
  const marks = [...document.querySelectorAll('.van-field__error-message')]
  const mark = marks.find(one => one.textContent === problem && !one.closest('[inert]'))
  mark?.closest('.van-cell')?.scrollIntoView?.({ block: 'center' })
}

/** A form's button is given nothing, or only the event of its tap, which is a new one each time. */
const isSame = (given: readonly unknown[], before: readonly unknown[]) =>
  given.every((one, place) => one instanceof Event || textOf(one) === textOf(before[place]))

/** What a question reads is often what the screen has read a moment ago, which services refuse to answer twice. */
function prepared(question: () => string | Promise<boolean>) {
  const first = question()
  return first instanceof Promise ? patiently(question as () => Promise<boolean>, first) : first
}

/** What an action's end begins, as a print, is no tap of its own. */
let isFollowing = false

/**
 * What a button does: checks, question, mask, call, message, follow-up. The same tap is idle until all of it has
 * ended, one on another row only until the answer is here: rows are worked through while the list is read again.
 * A refusal is told here, and leaves the screen as it is.
 */
export function useAction<Send extends Call, Field extends string = never>(
  action: Action<Send, Field> & Follow,
) {
  type Given = Parameters<Send>
  const checks = Object.entries<Check<Given>>(action.checks ?? {})
  const running = shallowRef(false)
  /** What was given when a check last ended the action. */
  const stopped = shallowRef<Given>()
  let isUnclear = false
  /** What has not ended yet: where the answer is here, the list may still be read again. */
  const open = new Set<{ given: Given; isAnswered?: boolean }>()
  const problems = computed(() => {
    const given = stopped.value
    return Object.fromEntries(
      given ? checks.map(([field, check]) => [field, check(...given) || undefined]) : [],
    ) as { [name in Field]?: string }
  })

  async function act(given: Given, answered: () => void) {
    const { question, again, mask = '加载中', call, message, reread, done, pause = 0 } = action
    const say = isFollowing ? below : (tellNow: () => void) => tellNow()
    stopped.value = undefined
    for (const [, check] of checks) {
      const problem = check(...given)
      if (!problem) continue
      stopped.value = given
      nextTick().then(() => showMark(problem))
      return toast(problem)
    }
    const asked =
      (typeof question === 'function' ? prepared(() => question(...given)) : question) ||
      (isUnclear && again?.(...given))
    // It may read something first: nothing else may be opened meanwhile. While it asks, the mask gives way.
    const agrees = async () =>
      typeof asked === 'string'
        ? confirm(asked)
        : mask === false
          ? asked
          : masked(mask || '加载中', async () => asked, true)
    const untold = (problem: unknown) => {
      say(() => tellWhy(problem))
      throw problem
    }
    if (asked && !(await agrees().catch(untold))) return
    const send = () => sending(() => call(...given))
    const answer = await (mask ? masked(mask, send, true) : send()).catch(problem => {
      isUnclear = mayBeDone(problem)
      const { kind, reply } = problem instanceof CallError ? problem : {}
      say(() => {
        // An answer that could not be read must not end in silence.
        if (!kind) toast('没有得到完整的结果，请核对后再试')
        tell(problem)
      })
      if (!reply || !isExpired(reply)) reread?.()
      throw problem
    })
    isUnclear = false
    action.draft?.sent()
    const text = message ?? (answer as Reply | undefined)?.msg
    if (text) toast(text)
    if (pause) await new Promise(resolve => setTimeout(resolve, pause))
    // Whoever has left the page meanwhile has another one read again at this moment, in silence.
    const follow = async () => {
      isFollowing = true
      try {
        return done?.(answer as Awaited<ReturnType<Send>>, ...given)
      } finally {
        isFollowing = false
      }
    }
    answered()
    // At once, not after `done`: a sheet that this has closed could no longer tell its host.
    await Promise.all([follow(), reread?.()]).catch(problem => {
      tellBelow(problem)
      throw problem
    })
  }

  const once = async (...given: Given) => {
    if ([...open].some(one => !one.isAnswered || isSame(given, one.given))) return
    const run: { given: Given; isAnswered?: boolean } = { given }
    open.add(run)
    running.value = true
    try {
      await act(given, () => {
        run.isAnswered = true
      })
    } finally {
      open.delete(run)
      running.value = open.size > 0
    }
  }
  return Object.defineProperties(once, {
    running: { get: () => running.value },
    problems: { get: () => problems.value },
  }) as typeof once & { readonly running: boolean; readonly problems: typeof problems.value }
}
