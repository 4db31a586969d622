import { type Amount, minus, money, per, round, sum } from '@/common/amount'
import { contactPage, downloadPage } from '@/common/config'
import { isYes } from '@/common/flags'
import { patiently } from '@/common/patiently'
import { reportCalls, storeCalls } from '@/common/requests'
import { connectReceiptPrinter, printReceipt, type Receipt } from '@/platform/receiptPrinter'

/** The bill of a paid till order. */
export interface TillBill {
  code: string
  /** The store and its address. */
  b000197: string
  b000211: string
  /** The cashier. */
  sfy: string
  payTime: string
  list?:
    | {
        name: string
        price: Amount
        nonMemberPrices: Amount
        smdw: string
        sl: Amount
        money: Amount
        nonMemberPricesTotal: Amount
      }[]
    | null
  money: Amount
  /** 100: member prices were paid. */
  isvip: number | string
  vipInfoVo?: { memberNo: string; days: number | string } | null
  dikoujine: Amount
  fuxianjin: Amount
  zhaoling: Amount
  shiShoumoney: Amount
}

export async function readBill(n000079id: number | string, from = storeCalls) {
  const path = '/cashdesk/orderDetailBill'
  const ask = () => from.post<TillBill>(path, { n000079id }, { needsData: true })
  // A second copy may follow at once.
  return (await patiently(ask)).data
}
/** Whether the printer has taken it. Phones reach one only once it was connected to. */
export const printBill = async (bill: TillBill) =>
  (await connectReceiptPrinter()) && printReceipt(receiptOf(bill))
export const readLabelBill = (id: number | string) => readBill(id, reportCalls)

/** What is due for the goods, and how much of it nobody had to pay: a coupon, or cash in whole jiao. */
export function dueOf({ list, money: total, isvip, dikoujine, shiShoumoney }: TillBill) {
  const whole = sum((list ?? []).map(line => line.nonMemberPricesTotal))
  // Nobody has paid a fraction of a fen.
  const due = round(isYes(isvip) ? total : whole)
  // Without word of what was received nobody knows of a coupon.
  const paid = shiShoumoney ?? due
  return { due, off: Math.max(0, minus(due, dikoujine, paid)) }
}

/** The bill in lines of text, and what customers may scan. */
export function receiptOf(bill: TillBill): Receipt {
  const lines = bill.list ?? []
  const whole = sum(lines.map(line => line.nonMemberPricesTotal))
  const saved = sum(lines.map(line => minus(line.nonMemberPricesTotal, line.money)))
  const isMember = isYes(bill.isvip)
  const { due, off } = dueOf(bill)
  const row = (name: string, value: Amount) => ({ left: name, right: String(value ?? '') })
  const price = (label: string, each: Amount, all: Amount, { sl, smdw }: (typeof lines)[number]) =>
    `${label}${money(each)}元${per(smdw)} X ${sl}${smdw ?? ''} =${money(all)}元`
  return [
    'rule',
    { title: 'Velmora' },
    `订单号：${bill.code ?? ''}`,
    `门店：${bill.b000197 ?? ''}`,
    `地址：${bill.b000211 ?? ''}`,
    `收银员：${bill.sfy ?? ''}`,
    `下单时间：${bill.payTime ?? ''}`,
    'rule',
    ...lines.flatMap((line, place) => [
      `${place + 1}${line.name ?? ''}`,
      price('会员价', line.price, line.money, line),
      price('原  价', line.nonMemberPrices, line.nonMemberPricesTotal, line),
    ]),
    'rule',
    row('件数合计', lines.length),
    row('会员总价', money(bill.money)),
    row('原价总价', money(whole)),
    row('会员便宜', money(saved)),
    row('是否会员价', isMember ? '是' : '否'),
    ...(bill.vipInfoVo
      ? [
          row('会员号', bill.vipInfoVo.memberNo),
          // Of a membership that has ended the service counts on below 0.
          row('剩余有效期', `${Math.max(0, Number(bill.vipInfoVo.days) || 0)}天`),
        ]
      : []),
    'rule',
    row('合计应收', money(due)),
    ...(off ? [row('优惠', `-${money(off)}`)] : []),
    row('积分', `-${money(bill.dikoujine)}`),
    ...(Number(bill.dikoujine) === Number(bill.money)
      ? []
      : [
          row('现金', bill.fuxianjin),
          row('找零', bill.zhaoling),
          row('实收金额', bill.shiShoumoney),
        ]),
    'rule',
    'Velmora预订更便宜',
    '少一赔二·烂一赔二·错一补一',
    'rule',
    { code: downloadPage, caption: '扫码下单' },
    ...(contactPage ? [{ code: contactPage, caption: '联系我们' }] : []),
    'rule',
  ]
}
