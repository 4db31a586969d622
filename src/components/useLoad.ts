import { type Ref, ref, watch } from 'vue'
import { masked, toast } from '@/common/feedback'
import { patiently } from '@/common/patiently'
import { CallError, questionOf, refusalOf, tellBelow, tellWhy } from '@/common/requests'
import { isAsked, showAs, unasked } from './unasked'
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
  /** As somebody has asked for: they read why it fails. */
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
 *
 * `load` hears whether somebody `isAsked` for it: only they see a mask or a `remark`, or are asked for their position.
 */
export function useLoad<Value, Filter = undefined>(
  load: (filter: Filter, isAsked: boolean) => Promise<Value | null | undefined>,
  start: Value,
  filter?: () => Filter,
) {
  const value = ref(start) as Ref<Value>
  const state = ref<'loading' | 'here' | 'failed'>('loading')
  const known = ref(false)
  /** What the service said when it refused. */
  const problem = ref('')
  let failure: unknown
  /** The question that the value answers; the next `restart` asks another one. */
  let narrowed: Filter | undefined
  let question = 0
  /** What went out last. */
  let sent = ''
  let last: string | undefined
  let cameAt = 0

  async function ask({ byItself = false, anew = false } = {}) {
    const hears = !byItself && isAsked()
    const asked = ++question
    const answered = fresh.asks()
    narrowed ??= filter?.()
    if (!byItself) state.value = 'loading'
    try {
      const read = () => load(narrowed as Filter, hears)
      const [coming, sends] = questionOf(read)
      if (anew && sends && sends !== sent) empty()
      sent = sends || sent
      const knows = asksSomebody(coming)
      const answer = (await patiently(read, coming)) ?? start
      if (asked !== question || (byItself && fresh.comesLate())) return
      const text = answerText(answer)
      showAs(hears, () => {
        // What the screen has made of the same answer stays.
        if (!byItself || text !== last) value.value = answer
        state.value = 'here'
      })
      last = text
      cameAt = Date.now()
      answered()
      const isKnown = await knows
      if (asked === question) known.value = isKnown
    } catch (reason) {
      if (hears || !(reason instanceof CallError)) tellBelow(reason)
      if (asked !== question || byItself) return
      failure = reason
      problem.value = refusalOf(reason)
      state.value = 'failed'
      if (anew) empty()
    }
  }

  const reload = () => ask()
  /** Reads it again after a notice: nobody has asked for that, so nobody is told that it failed. */
  const follow = () => unasked(reload)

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
    if (isAsked()) empty()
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
  const peek = async () => (await patiently(() => load(narrowed as Filter, false))) ?? start
  /** For how many milliseconds the value has stood there. */
  const age = () => Date.now() - cameAt
  return unwrapped({
    value,
    state,
    known,
    problem,
    reload,
    follow,
    restart,
    peek,
    age,
    tellWhy: () => tellWhy(failure),
  })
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
  while (load.state === 'loading')
    await new Promise(resolve => watch(() => load.state, resolve, { once: true }))
}

/** What can be read again before an action. */
export interface Readable {
  state: string
  reload(): unknown
  /** Tells whoever has tapped why it isn't here, if they haven't read that yet. */
  tellWhy(): unknown
}

/** Whoever has tapped reads why nothing follows, also where the load keeps that to itself or was read unasked. */
async function orTold(load: Readable, comes: (load: Readable) => Promise<boolean>) {
  const isHere = await comes(load)
  if (!isHere) load.tellWhy()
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
  load: Readable & Pick<Loaded<Value>, 'value'>,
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
