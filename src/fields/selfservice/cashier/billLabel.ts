/*
 * Turns a paid bill into text placements for the label printer, one below the other. The vertical
 * position that add advances also gives the label its length, so a line must be added before the
 * size is worked out.
 */
import { money } from '@/common/amount'
import { isYes } from '@/common/flags'
import type { Label, LabelText } from '@/common/labels/label'
import { dueOf, type TillBill } from './receipt'

/** A bill on the roll of the label printer, as long as its goods need. */
export function billLabel(bill: TillBill): Label {
  const lines = bill.list ?? []
  const isMember = isYes(bill.isvip)
  const texts: LabelText[] = [[150, 24, 2, 2, '小票']]
  let y = 96
  const add = (text: string, x = 10) => {
    texts.push([x, y, 1, 1, text])
    y += 30
  }
  add(`订单号:${bill.code ?? ''}`)
  add(bill.b000197 ?? '')
  add(bill.payTime ?? '')
  for (const [place, line] of lines.entries()) {
    add(`${place + 1}.${(line.name ?? '').slice(0, 16)}`)
    const amount = isMember ? line.money : line.nonMemberPricesTotal
    add(`${line.sl}${line.smdw ?? ''}  ${money(amount)}元`, 40)
  }
  const { due, off } = dueOf(bill)
  add(`合计 ${money(due)}元`)
  if (off) add(`优惠 -${money(off)}元`)
  // Two goods and no discount make eight lines: y ends at 96 + 8 × 30 = 336, and the length is 42
  // + 4 = 46.
  return { size: [60, Math.ceil(y / 8) + 4], texts }
}
