import { shallowRef } from 'vue'
import { confirm } from '@/common/feedback'
import { isUnanswered, type Reply } from '@/common/requests'
import { PASSED } from './cases'
import { findLine } from './orders'

type Id = string | number

/**
 * Settles a case once. What follows from it (refund, marks) is repeated alone when it has failed; after
 * a reply that was lost, the order's line tells whether the case was stored. Without a line, repeating
 * the call does no harm.
 */
export function useSettlement(line?: { ddid?: Id; ddmxid?: Id }) {
  /** The number under which the refund is paid, once the case is stored. */
  const stored = shallowRef<{ lsh?: Id }>()
  const finished = new Set<number>()
  let unclear = false

  async function findStored(line: { ddid?: Id; ddmxid?: Id }) {
    const found = await findLine(line)
    unclear = false
    if (Number(found?.chulizt) !== PASSED) return
    const { lsh } = found!
    const text = lsh
      ? '上次的提交已经收到，以那次填写的内容为准。'
      : '售后已经提交，但没有收到退款单号，请核对退款是否到账。'
    await confirm(text, { cancel: '' })
    return { lsh }
  }

  async function settle(
    send: () => Promise<Reply>,
    followUps: (false | ((lsh?: Id) => unknown))[],
  ) {
    if (unclear && line) stored.value = await findStored(line)
    try {
      stored.value ??= { lsh: (await send()).lsh }
    } catch (problem) {
      unclear = isUnanswered(problem)
      throw problem
    }
    for (const [place, run] of followUps.entries()) {
      if (!run || finished.has(place)) continue
      await run(stored.value.lsh)
      finished.add(place)
    }
  }
  return { stored, settle }
}
