/*
 * Runs requests for compensation coupons from application to audit. A request enters the shared
 * list as waiting, is decided once, and on passing gives a coupon to each member currently bound
 * to the restaurant. Requests keep only the ids of restaurant and coupon; names and amounts are
 * looked up when a row is built. The list stands newest first, which is why new requests go to its
 * front.
 */
import { shiftDays, today } from '@/common/period'
import { body, type Platform, paged, refuse } from '../../platform'
import { grantCoupon, PLATFORM } from '../../records/coupons'
import { type CustomerShop, customerShopsOf } from '../../records/customerShops'
import { timeText } from '../../records/orders'

/**
 * Callers send these numbers as well, to pick a list or to decide a request, so they can't be
 * changed here alone.
 */
const WAITING = 1041
const PASSED = 1042
const REJECTED = 1043

interface Request {
  id: number
  htid: number
  yhqid: number
  beizhu: string
  state: number
  sqsj: string
  applicant: string
  auditor: string
  audited: string
  /** What the platform says to it. */
  verdict?: string
}

/**
 * Each offer needs an entry of the same `yhqid` in `thresholds`, from which `grant` takes the
 * condition that `beizhu` only words.
 */
const offers = [
  { yhqid: 6101, quanmc: '售后补偿券', jine: 10, beizhu: '满 1 种商品可用，30 天内有效' },
  { yhqid: 6102, quanmc: '售后补偿券', jine: 20, beizhu: '满 3 种商品可用，30 天内有效' },
  { yhqid: 6103, quanmc: '新店安抚券', jine: 50, beizhu: '满 8 种商品可用，30 天内有效' },
]
/** From how many kinds of goods on. */
const thresholds: Record<number, number> = { 6101: 1, 6102: 3, 6103: 8 }

/** Customer service asks for a coupon for a restaurant; the platform decides, and the restaurant has it. */
export default function couponRequests(platform: Platform) {
  const { shop } = platform
  const customers = customerShopsOf(platform)
  // `refuse` throws, so whoever calls this can use the result without testing for a missing shop.
  const shopOf = (htid: unknown) => customers.find(htid) ?? refuse('没有这家餐馆')
  // These replies report success with code 100 around their data.
  const told = (data: unknown) => body({ code: 100, msg: '', data })

  // Each row gives restaurant, coupon, reason, state and age. The age is multiplied by 3,600,000
  // ms, so 3 puts a request three hours back. Ids run from 7201 to 7204. The cells mix numbers and
  // texts, hence the conversions.
  const requests: Request[] = [
    [4001, 6101, '菜到得晚，客户很不满意', WAITING, 1],
    [4002, 6102, '连续两天缺货', WAITING, 3],
    [4003, 6101, '少送一箱鸡蛋', PASSED, 6],
    [4004, 6103, '没有说明原因', REJECTED, 9],
  ].map(([htid, yhqid, beizhu, state, days], place) => ({
    id: 7201 + place,
    htid: Number(htid),
    yhqid: Number(yhqid),
    beizhu: String(beizhu),
    state: Number(state),
    sqsj: timeText(Date.now() - Number(days) * 3_600_000),
    applicant: '客服 唐敏',
    auditor: state === WAITING ? '' : '运营经理 何岚',
    audited: state === WAITING ? '' : timeText(Date.now()),
  }))

  const facts = ({ dpmc, khlx, shdz, lxr, lxdh, htid }: CustomerShop) => ({
    htid,
    dpmc,
    dengji: khlx === '餐馆' ? 'A级' : 'B级',
    dizhi: shdz,
    lxr,
    lxdh,
  })
  const isNamed = ({ dpmc }: CustomerShop, word: unknown) => dpmc.includes(String(word ?? ''))

  platform.on('quanshenqing/hetongxz', ({ data }) =>
    told(
      customers.shops
        .filter(one => one.khlx === '餐馆' && isNamed(one, data.zhi))
        .filter(({ shiid }) => shiid === Number(data.quyuid))
        .map(one => ({ ...facts(one), zhucerq: one.htsj })),
    ),
  )
  // The request is spread after the restaurant's facts, and its id is repeated under the two other
  // names by which it is asked for. `offers.find` must succeed, so an offer can't be removed while
  // requests name it.
  const row = (one: Request) => {
    const { quanmc, jine } = offers.find(({ yhqid }) => yhqid === one.yhqid)!
    return {
      ...facts(shopOf(one.htid)),
      ...one,
      sqid: one.id,
      htqsqid: one.id,
      type: one.state,
      quanmc,
      jine,
      shenheshuoming: one.auditor && `${one.auditor} ${one.audited} ${one.verdict ?? ''}`,
    }
  }
  platform.on('quanshenqing/qsqjilu', ({ data }) =>
    told(
      requests
        .filter(({ state, htid }) => state === Number(data.type) && isNamed(shopOf(htid), data.zhi))
        .map(row),
    ),
  )
  // Serves a new application as well as an existing one. Without a known `htqsqid` nothing is
  // found and `yhqid` becomes -1, which 'quanshenqing/quanxinxi' takes as a wish for all offers.
  platform.on('quanshenqing/quankh', ({ data }) => {
    const one = requests.find(({ id }) => id === Number(data.htqsqid))
    return told({
      ...facts(shopOf(data.htid)),
      yhqid: one?.yhqid ?? -1,
      beizhu: one?.beizhu,
      shenheshuoming: one ? row(one).shenheshuoming : '',
      sqsj: one?.sqsj ?? '',
    })
  })
  // A negative id brings every offer, any other just the one that it names.
  platform.on('quanshenqing/quanxinxi', ({ data }) =>
    told(offers.filter(({ yhqid }) => Number(data.yhqid) < 0 || yhqid === Number(data.yhqid))),
  )
  platform.on('quanshenqing/zengquan', ({ data, member }) => {
    const { htid } = shopOf(data.htid)
    const yhqid = Number(data.yhqid)
    if (!offers.some(one => one.yhqid === yhqid)) refuse('请选择优惠券')
    // The id comes from the length before the insertion: with the four initial requests the next
    // is 7205. That stays unique as long as requests are never removed.
    requests.unshift({
      id: 7201 + requests.length,
      htid,
      yhqid,
      beizhu: data.beizhu ?? '',
      state: WAITING,
      sqsj: timeText(Date.now()),
      applicant: member.uname,
      auditor: '',
      audited: '',
    })
  })

  // The platform's audit.
  platform.on('quanshenqing/quanshenqing/auditList', ({ data }) =>
    paged(
      requests
        .filter(
          ({ state, sqsj }) =>
            state === data.state && data.startDate <= sqsj && sqsj <= data.endDate,
        )
        .filter(({ htid }) => isNamed(shopOf(htid), data.name))
        .filter(({ htid }) => shopOf(htid).shiid === Number(data.diquid)),
      data,
    ).map(row),
  )
  platform.on('quanshenqing/quanshenqing/auditDo', ({ data, member }) => {
    const one = requests.find(({ id }) => id === Number(data.id)) ?? refuse('没有这个申请')
    // Each request is decided at most once, which also keeps its coupons from being granted a
    // second time.
    if (one.state !== WAITING) refuse('该申请已审核')
    const audited = timeText(Date.now())
    const { state, remark: verdict } = data
    Object.assign(one, { state, verdict, auditor: member.uname, audited })
    // Strict comparison: the state has to arrive as a number, or the request changes without any
    // coupon being granted.
    if (data.state === PASSED) grant(one)
  })

  /** Everybody who orders for the restaurant gets the coupon. */
  function grant({ htid, yhqid, applicant }: Request) {
    // The request knows its applicant by name only, so the `ccno` is looked up here. If nobody has
    // that name, the empty object lets the default stand.
    const { ccno = '' } = platform.members.find(({ uname }) => uname === applicant) ?? {}
    const { quanmc, jine, beizhu } = offers.find(one => one.yhqid === yhqid)!
    // One coupon for each current binding: three members bound to the restaurant get three.
    // `compensation: true` in `issued` is what the complaint figures look for when they add up
    // coupons.
    for (const { memberId } of customers.bindings.filter(one => one.htid === htid && one.current))
      grantCoupon(shop, memberId, {
        type: PLATFORM,
        merchantId: -1,
        tradeId: '',
        claimed: true,
        name: quanmc,
        amount: jine,
        threshold: thresholds[yhqid]!,
        notes: beizhu,
        until: shiftDays(today(), 30),
        issued: { ccno, uname: applicant, time: timeText(Date.now()), compensation: true },
      })
  }
}
