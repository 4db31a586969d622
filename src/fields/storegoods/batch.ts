/*
 * Describes the settings that can be applied to many ticked goods at once, each with its input,
 * its checks and its request. `check` gives a reason to refuse or false, `slips` gathers doubts
 * about a single goods, and `send` turns the rows and one value into a reply. Store and end date
 * are passed as functions, so they are read when something is sent and not when the list is built.
 */
import { divide, minus, money, sum, times } from '@/common/amount'
import { confirm } from '@/common/feedback'
import { type Reply, reportCalls, storeCalls } from '@/common/requests'
import {
  dearTerm,
  type Family,
  fullName,
  type Lock,
  OFF_SHELF,
  ON_SHELF,
  type Terms,
} from './terms'
import { overnightNotice, sendSetting, setEndDate, subsidyEntry } from './useTerms'

/** One setting for all ticked rows. */
export interface BatchSetting {
  text: string
  /** Two choices in place of a figure. */
  choices?: readonly { value: string; text: string }[]
  unit?: string
  /** Whoever may not change it of one goods may not do so of many. */
  guarded?: boolean
  /** Why it can't be sent for these rows. */
  check?: (rows: readonly Terms[], value: string) => string | false
  /** What can't be meant for one of them. */
  slips?: (terms: Terms, value: string) => readonly string[]
  /** Nothing when the user has backed out. */
  send: (rows: readonly Terms[], value: string) => Promise<Reply | undefined>
}

const yesNo = (yes: string, no: string) => [
  { value: '100', text: yes },
  { value: '101', text: no },
]

/**
 * Negated so that NaN is refused as well: "abc", "" and "0" all give the message, "3" gives false.
 */
const above = (_: unknown, value: string) => !(Number(value) > 0) && '设置不能小于等于0'

/** What is locked for one of them holds up all. */
function lockedIn(rows: readonly Terms[], lock: Lock, called: string) {
  // Only the first locked goods is named; another one shows up once that is unlocked and the check
  // runs again.
  const held = rows.find(({ locks }) => locks[lock])
  return held ? `${fullName(held)}请先解锁${called}后修改` : false
}

/** The fee is this share of the price that includes it. */
export const feeOfRatio = ({ settlement, baseDelivery }: Terms, ratio: string) =>
  money(divide(times(sum([settlement, baseDelivery]), ratio), minus(100, ratio)))

/** The report service takes one setting of many goods. */
const settings =
  (type: number, entry: (terms: Terms, value: string) => object, store: () => unknown) =>
  (rows: readonly Terms[], value: string) =>
    reportCalls.post('/experienceshopset/ProductBatchSetting', {
      list: rows.map(terms => ({ ...entry(terms, value), tydProductId: terms.id })),
      type,
      tydid: store(),
    })
/**
 * The value goes out as the text it is, the same for each goods.
 */
const shuzhi = (_: Terms, value: string) => ({ shuzhi: value })

/**
 * Type, entry and store are bound here; `settings` returns the function that later takes rows and
 * value. Without a store given, `tydid` is undefined.
 */
export const limitSettings = (store: () => unknown = () => undefined): BatchSetting[] => [
  { text: '每人限购', guarded: true, check: above, send: settings(1, shuzhi, store) },
  { text: '备货上限', guarded: true, check: above, send: settings(2, shuzhi, store) },
  { text: '备货下限', guarded: true, check: above, send: settings(3, shuzhi, store) },
  {
    text: '过夜',
    guarded: true,
    choices: yesNo('可过夜', '不可过夜'),
    // One goods whose overnight setting is fixed holds up the whole batch, whichever choice was
    // made.
    check(rows) {
      const fixed = rows.find(({ overnightFixed }) => overnightFixed)
      return fixed ? overnightNotice(fixed) : false
    },
    send: settings(7, shuzhi, store),
  },
  { text: '店结算', choices: yesNo('由店结算', '不由店结算'), send: settings(8, shuzhi, store) },
  { text: '称重', choices: yesNo('称重', '不称重'), send: settings(9, shuzhi, store) },
]

/**
 * Amount and ratio share type 4, because both end up as an amount in `fwf`.
 */
export const feeSettings = (fee: Family['fee'], store: () => unknown): BatchSetting[] => [
  {
    text: `${fee}金额`,
    guarded: true,
    unit: '元',
    check: (rows, value) => above(rows, value) || lockedIn(rows, 'fee', fee),
    slips: (terms, value) => dearTerm(terms, 'fee', value, fee),
    send: settings(4, (_, fwf) => ({ fwf }), store),
  },
  {
    text: `${fee}比例`,
    guarded: true,
    unit: '%',
    // At 100 `feeOfRatio` would divide by zero, and above it the fee would turn negative.
    check: (rows, value) =>
      above(rows, value) || (Number(value) >= 100 && '比例要小于100') || lockedIn(rows, 'fee', fee),
    // The ratio becomes an amount for each goods before it is judged. With settlement 70, delivery
    // 10 and a ratio of 20 the fee is 80 × 20 ÷ 80 = 20, which is 20% of the full 100.
    slips: (terms, ratio) => dearTerm(terms, 'fee', feeOfRatio(terms, ratio), fee),
    send: settings(4, (terms, ratio) => ({ fwf: feeOfRatio(terms, ratio) }), store),
  },
  {
    text: `原价${fee}比例`,
    unit: '%',
    // 0 takes the fee off.
    check: (rows, value) =>
      (!(Number(value) >= 0) && '请输入不小于0的数字') ||
      lockedIn(rows, 'regularFee', `原价${fee}`),
    // Unlike the ratio above, the percentage itself goes out here, beside the present prices of
    // each goods.
    send: (rows, rate) =>
      storeCalls.post(
        '/offline/product/setNoVipServiceFee',
        rows.map(terms => ({
          deliveryPrice: terms.baseDelivery,
          noVipStoreSubsidy: terms.regularSubsidy,
          settlePrice: terms.settledNow,
          tydProductId: terms.id,
          rate,
          vipPrice: terms.member,
        })),
      ),
  },
]

export const storeShelf: BatchSetting = {
  text: '自助店上下架',
  choices: [
    { value: String(ON_SHELF), text: '上架' },
    { value: String(OFF_SHELF), text: '下架' },
  ],
  // The choices hold strings, so the status is turned back into a number for the request.
  send: (rows, status) =>
    reportCalls.post('/offline/product/onOffShelf', {
      status: Number(status),
      tydProductId: rows.map(({ id }) => id),
    }),
}

export const bookingShelf: BatchSetting = {
  text: '预订上下架',
  choices: [
    { value: '1', text: '上架' },
    { value: '2', text: '下架' },
  ],
  // Several rows may share one `cphtid`, and each is sent once: 7, 7 and 9 become 7 and 9.
  send: (rows, status) =>
    storeCalls.post('/offline/product/reserve/onOffShelf', {
      status: Number(status),
      cphtId: [...new Set(rows.map(({ cphtid }) => cphtid))],
    }),
}

/** Goods are ordered ahead from their supplier, whichever store shows them. */
export const bookingQuestion = (on: boolean) =>
  `${on ? '预订上架' : '预订下架'}对所有门店和客户生效，确定吗？`
export const bookingEverywhere: BatchSetting = {
  ...bookingShelf,
  // A refused question gives undefined, which stands for backing out, and no request is made.
  send: async (rows, status) =>
    (await confirm(bookingQuestion(status === '1'))) ? bookingShelf.send(rows, status) : undefined,
}

/**
 * Empty text would count as 0 and pass the comparison, so it is refused separately; a typed 0 is
 * allowed.
 */
const amount = (_: unknown, value: string) =>
  (value === '' || !(Number(value) >= 0)) && '请输入不小于0的金额'

/** What the stores add to the prices of one goods. */
export const subsidySettings = (
  family: Family,
  endDate: () => Promise<string | undefined>,
): BatchSetting[] => [
  {
    text: '会员价补贴',
    guarded: true,
    unit: '元',
    check: (rows, value) => amount(rows, value) || lockedIn(rows, 'subsidy', '店补贴'),
    slips: (terms, value) => dearTerm(terms, 'subsidy', value, family.fee),
    async send(rows, value) {
      // The date comes first: without one nothing is changed. Setting it is awaited for all rows
      // before the subsidy goes out, so an error thrown there keeps the subsidy from being sent.
      const date = await endDate()
      if (!date) return undefined
      await setEndDate(
        date,
        rows.map(({ id }) => id),
      )
      return sendSetting(
        family,
        5,
        rows.map(terms => subsidyEntry(terms, value)),
      )
    },
  },
  {
    text: '原价补贴',
    unit: '元',
    check: (rows, value) => amount(rows, value) || lockedIn(rows, 'regularSubsidy', '原价补贴'),
    slips: (terms, value) => dearTerm(terms, 'regularSubsidy', value, family.fee),
    // No end date is asked for here. The new subsidy is the same for all rows, while delivery, fee
    // and settlement price are taken from each goods as they stand.
    send: (rows, value) =>
      reportCalls.post(
        '/offline/product/setSingleNoVipStoreSubsidy',
        rows.map(terms => ({
          deliveryPrice: terms.baseDelivery,
          noVipServiceFee: terms.regularFee,
          noVipStoreSubsidy: value,
          tydProductId: terms.id,
          settlePrice: terms.settledNow,
        })),
      ),
  },
]
