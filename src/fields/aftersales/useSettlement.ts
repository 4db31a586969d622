import { computed, shallowRef } from 'vue'
import { confirm, masked } from '@/common/feedback'
import { keptRecords } from '@/common/keptRecords'
import { patiently } from '@/common/patiently'
import {
  CallError,
  isExpired,
  isRefusal,
  isRepeated,
  mayBeDone,
  type Reply,
  tell,
} from '@/common/requests'
import { useWayBack } from '@/components/useWayBack'
import { isNumber, isRefundDue, payRefund } from './applications'
import { openCases } from './assumedCalls'
import { PASSED, REJECTED, WAITING } from './cases'
import { findLine, type OpenedLine, type OrderLine } from './orders'

type Id = string | number

const overtaken = {
  [WAITING]: '客户刚申请了这件商品的售后，请到“待处理”里处理。',
  [PASSED]: '这个售后刚被处理，不能再驳回。',
  [REJECTED]: '这个售后刚被驳回，没有退款。',
}
/** The line as it is by now; ends the action if somebody was faster and has brought its case into this `state`. */
export async function findUnless(state: keyof typeof overtaken, line: OpenedLine) {
  const found = await findLine(line)
  if (Number(found?.chulizt) !== state) return found
  await confirm(overtaken[state], { cancel: '' })
  throw new CallError('unsent', overtaken[state])
}

/** Lines that were settled on this device, until their refund is known to be paid. */
const unpaid = keptRecords('caseRefunds')

/**
 * Settles a case once. What follows from it (refund, marks) is repeated alone when it has failed; the
 * order's line tells first whether the case was stored before: by a try without an answer, or by a
 * colleague. In the `barred` state it takes no settlement. Without a line, repeating the call does no harm.
 */
export function useSettlement(
  leave: () => unknown,
  barred: keyof typeof overtaken,
  line?: OpenedLine,
) {
  /** The number under which the refund is paid, once the case is stored. */
  const stored = shallowRef<{ lsh?: Id }>()
  const finished = new Set<number>()
  /** A try got no answer: the case may be stored all the same. */
  let isSent = false
  /** What came of the last try to pay: nothing has gone out, or nobody knows. */
  let tried: 'refused' | 'unclear' | undefined
  /** Its customer hasn't got it, though the list of due refunds lacks it. */
  let isMissed = false
  const id = line?.ddmxid ?? ''

  /** Whether a refund has yet to go out: a colleague may have paid it, or a try without an answer. */
  async function isDue(lsh: Id) {
    const due = await patiently(() => openCases(PASSED, { refused: false })).catch(problem => {
      if (isRefusal(problem) && !isRepeated(problem) && !isExpired(problem.reply!)) return null
      throw problem
    })
    if (due?.some(one => String(one.lsh) === String(lsh))) return true
    // A list without the refunds' numbers is none, either.
    const isGone = due?.every(one => isNumber(one.lsh))
    if (isGone && !isMissed && tried !== 'refused') return false
    // Shops may not see that, and services may have no list of them: everybody looks after what they have settled
    // themselves, the rest is up to customer service.
    if (!isGone && tried === 'refused') return true
    if (!tried && !unpaid.of(id)) return false
    const told =
      tried === 'refused'
        ? '这笔退款刚才没有付出，现在已不在待退款里。'
        : '没有收到退款的结果，可能已经退给客户。'
    const isOpen = await isRefundDue(`${told}请先和客户核对，退过了吗？`)
    if (isOpen) {
      tried = 'refused'
      isMissed ||= Boolean(isGone)
    } else unpaid.forget(id)
    return isOpen
  }

  async function pay(lsh: Id | undefined, isFirst: boolean) {
    if (isNumber(lsh) && (isFirst || (await isDue(lsh))))
      await payRefund(lsh).catch(problem => {
        tried = mayBeDone(problem) ? 'unclear' : 'refused'
        throw problem
      })
    unpaid.forget(id)
  }

  async function findStored(line: OpenedLine) {
    const found = await findUnless(barred, line)
    if (Number(found?.chulizt) !== PASSED) return
    const { lsh } = found!
    const text = lsh
      ? '这个售后已经处理过了，以已提交的内容为准。'
      : '这个售后已经处理过了，但没有收到退款单号，请核对退款是否到账。'
    await confirm(text, { cancel: '' })
    return { lsh }
  }

  /** Nothing is typed for a case that somebody has decided on; only its refund may still be missing. */
  async function tellDecided({ chulizt, lsh }: OrderLine) {
    // Whoever has gone back by then would take it for the next case's.
    const due =
      Number(chulizt) === PASSED &&
      isNumber(lsh) &&
      (await masked('加载中', () => isDue(lsh), true).catch(tell))
    if (Number(chulizt) !== PASSED) await confirm('这个售后已经驳回。', { cancel: '' })
    else if (due === undefined)
      await confirm('这个售后已经处理过了，但没有查到退款是否付出，请稍后再核对。', { cancel: '' })
    else if (!due) await confirm('这个售后已经处理过了。', { cancel: '' })
    else {
      const text = '这个售后已经处理过了，但退款还没有付出。'
      // Whoever has just been asked goes on.
      if (tried || (await confirm(text, { confirm: '继续退款', cancel: '返回' }))) {
        stored.value = { lsh }
        return
      }
    }
    leave()
  }

  useWayBack(
    () => {
      if (!stored.value) return false
      confirm('售后已经提交，后面的步骤还没有完成。现在离开吗？', {
        confirm: '离开',
        cancel: '继续处理',
      }).then(leaves => leaves && leave())
      return true
    },
    computed(() => Boolean(stored.value)),
  )

  async function settle(
    send: () => Promise<Reply>,
    followUps: (false | ((lsh: Id | undefined, isFirst: boolean) => unknown))[],
  ) {
    if (line) stored.value ??= await findStored(line)
    const isFirst = !stored.value
    if (line && isFirst) unpaid.keep(id, {})
    stored.value ??= await send().then(
      ({ lsh }) => ({ lsh }),
      problem => {
        isSent ||= mayBeDone(problem)
        if (!isSent) unpaid.forget(id)
        throw problem
      },
    )
    for (const [place, run] of followUps.entries()) {
      if (!run || finished.has(place)) continue
      await run(stored.value.lsh, isFirst)
      finished.add(place)
    }
    stored.value = undefined
  }
  return { stored, pay, settle, tellDecided }
}
