import { type Ref, ref, watch } from 'vue'
import { isQuiet, masked, silenceEnds, tellsAnswer, toast } from '@/common/feedback'
import { patiently } from '@/common/patiently'
import { askingAgain, CallError, OFFLINE, questionOf, refusalOf } from '@/common/requests'
import { unwrapped } from './unwrapped'
import { answerText, asksSomebody, outdate, useFresh } from './useFresh'

/** What `useLoad` gives, to those who show it. */
export interface Loaded<Value> {
  value: Value
  state: 'loading' | 'here' | 'failed'
  /** It is the answer of a service to this question, be it an empty one: it holds while it is read again. */
  known?: boolean
  /** What the service said when it refused. */
  problem?: string
  reload(): unknown
}

/**
 * What a screen reads from a service in one piece: its value, and whether it is still coming or
 * failed. Loading again keeps the old value until the new one is here; only the newest reply counts. A
 * reply that brings nothing is what the screen starts with: `?? []` is needed only where a `watch` of the
 * value must notice an empty reply, too.
 *
 * What is typed to narrow it down, as a word to search for, is its `filter`: it counts from the next
 * `restart`. It stays true by itself (`useFresh`).
 */
export function useLoad<Value, Filter = undefined>(
  load: (filter: Filter) => Promise<Value | null | undefined>,
  start: Value,
  filter?: () => Filter,
) {
  const value = ref(start) as Ref<Value>
  const state = ref<'loading' | 'here' | 'failed'>('loading')
  const known = ref(false)
  /** What the service said when it refused. */
  const problem = ref('')
  /** The question that the value answers; the next `restart` asks another one. */
  let narrowed: Filter | undefined
  let question = 0
  /** What went out last. */
  let sent = ''
  let last: string | undefined
  let cameAt = 0

  async function ask({ byItself = false, anew = false } = {}) {
    const asked = ++question
    const answered = fresh.asks()
    narrowed ??= filter?.()
    if (!byItself) state.value = 'loading'
    try {
      const read = () => load(narrowed as Filter)
      const [coming, sends] = questionOf(() => askingAgain(read))
      if (anew && sends && sends !== sent) empty()
      sent = sends || sent
      const isAsked = asksSomebody(coming)
      const answer = (await patiently(read, coming)) ?? start
      if (asked !== question || (byItself && fresh.comesLate())) return
      const text = answerText(answer)
      // What the screen has made of the same answer stays.
      if (!byItself || text !== last) value.value = answer
      last = text
      cameAt = Date.now()
      state.value = 'here'
      answered()
      const isKnown = await isAsked
      if (asked === question) known.value = isKnown
    } catch (reason) {
      if (!(reason instanceof CallError)) console.error(reason)
      if (asked !== question || byItself) return
      problem.value = refusalOf(reason)
      state.value = 'failed'
      if (anew) empty()
    }
  }

  const reload = () => ask()

  function empty() {
    value.value = start
    known.value = false
    // The same answer as before has to show again, though it comes by itself.
    last = undefined
  }
  /**
   * For another question: the old answer must not stand under it. What follows from another load that was read
   * again by itself mostly asks the same: there the user's place stays while the answer is coming.
   */
  function restart() {
    // Some loads start from their own value.
    if (!isQuiet()) empty()
    narrowed = undefined
    return ask({ anew: true })
  }

  const fresh = useFresh({
    isBusy: () => state.value === 'loading',
    hasFailed: () => state.value === 'failed',
    refresh: () => ask({ byItself: true }),
    restart() {
      empty()
      return restart()
    },
  })
  reload()
  /** What stands there by now, for a comparison: the screen keeps what it shows. */
  const peek = async () => (await patiently(() => load(narrowed as Filter))) ?? start
  /** For how many milliseconds the value has stood there. */
  const age = () => Date.now() - cameAt
  return unwrapped({ value, state, known, problem, reload, restart, peek, age })
}

/** How many rows have come, or how many of them fit; nothing while that is unknown. */
export const countOf = <Row>(
  { value, state, known }: Pick<Loaded<readonly Row[]>, 'value' | 'state' | 'known'>,
  fits: (row: Row) => unknown = () => true,
) => (state === 'here' || known || value.length ? value.filter(fits).length : undefined)

/**
 * After a change that the screen shows without reading again: what is still on its way, as after a lost answer, was
 * read before it and would undo it.
 */
export const overtake = (load: { state: string; reload(): unknown }) =>
  load.state === 'loading' && load.reload()

/** Waits until the newest question is answered, or has failed. */
export async function answered(load: { state: string }) {
  const isAsked = !isQuiet()
  while (load.state === 'loading')
    await new Promise(resolve => watch(() => load.state, resolve, { once: true }))
  if (isAsked) await silenceEnds()
}

/** What can be read again before an action. */
type Readable = Pick<Loaded<unknown>, 'reload' | 'problem'> & { state: string }

/** Whoever has tapped reads why nothing follows, also where the load keeps that to itself or was read unasked. */
async function orTold(load: Readable, comes: (load: Readable) => Promise<boolean>) {
  let isHere = false
  const isTold = await tellsAnswer(async () => {
    isHere = await comes(load)
  })
  if (!isHere && !isTold) toast(load.problem || OFFLINE)
  return isHere
}

/** Waits for what an action is better off with, though it goes on without. A failed one is asked for again. */
export async function arrives(load: Readable) {
  if (load.state === 'failed') load.reload()
  if (load.state !== 'here') await masked('加载中', () => answered(load), true)
  return load.state === 'here'
}

/** Before something opens on a value: what came later would move it to another choice. */
export const hasArrived = (load: Readable) => orTold(load, arrives)

/** Reads once more what an action is better off with, though it goes on without; answers whether it came. */
export async function refreshed(load: Readable) {
  const newest = async () => {
    await load.reload()
    // Where a notice has asked for it meanwhile, only that answer counts.
    await answered(load)
    await silenceEnds()
  }
  await masked('加载中', newest, true)
  return load.state !== 'failed'
}

/** Reads once more what is about to go back as a whole; answers whether it came. */
export const readAgain = (load: Readable) => orTold(load, refreshed)

/** So for rows of a paged list: new ones stand on top, and the last may have moved on to the next page. */
export async function readRowsAgain(
  list: Parameters<typeof readAgain>[0] & { more(): unknown },
  areHere: () => boolean,
) {
  if (!(await readAgain(list))) return false
  if (!areHere()) await masked('加载中', async () => list.more(), true)
  return list.state !== 'failed'
}

/**
 * Whether somebody agrees to hand over an order, and it still holds what they have seen: its customer may have
 * returned a part, even while the question covers the order. What is new is shown and told.
 */
export async function isAsSeen<Value>(
  load: Pick<Loaded<Value>, 'value' | 'reload' | 'problem'> & { state: string },
  holds: (value: Value) => unknown,
  agrees: () => Promise<boolean>,
) {
  const seen = answerText(holds(load.value))
  if (!(await agrees())) return false
  const isHere = await readAgain(load)
  if (isHere && answerText(holds(load.value)) === seen) return true
  // The list beneath still shows it as it was.
  outdate()
  if (isHere) toast('订单有变动，请核对后再继续', 4000)
  return false
}
