/*
 * Takes goods for members through a store's steps: scanned codes become lines of an open request,
 * submitting and auditing change its state, and labels are printed from lines that were not turned
 * down. Beside this stand the draw of members for a store, one feedback per member and a count of
 * stock. A request goes from state 0 to 30346 when it is submitted, and from there to the result
 * of the audit. Requests are fetched through platform.keep at each use, while the draws and
 * feedback live in the closure.
 */
import { round, sum } from '@/common/amount'
import { today } from '@/common/period'
import { type Call, needs, type Platform, refuse } from '../../platform'
import type { Member } from '../../records/accounts'
import { membershipsOf } from '../../records/memberships'
import { type StoreGoods, sizedName, storeGoodsOf } from '../../records/storeGoods'
import { offlineStores } from '../../records/stores'

const WAITING = 30346
const LEFT_OUT = 30359
const REJECTED = 30348

/**
 * zt is 0 until the request is submitted. Then it takes the request's new state if the line was
 * chosen, and 30359 if it was passed over.
 */
interface Line {
  xqid: number
  goods: StoreGoods
  zl: number
  zt: number
}
interface Request {
  hzid: number
  storeId: number
  /** 0 while the store still adds to it. */
  state: number
  applicant?: Member
  lines: Line[]
}

/** Goods that stores give to members: collected, audited, labelled, and what members say of them. */
export default function gifts(platform: Platform) {
  const goodsOf = storeGoodsOf(platform)
  const { members } = platform
  const storeOf = (id: unknown) =>
    offlineStores.find(({ offlineStoreId }) => offlineStoreId === Number(id)) ??
    refuse('请先选择门店')
  // One counter serves requests and lines, so their ids do not coincide: from 8100, the first
  // request made gets 8101 and its lines the numbers after it.
  let last = 8100
  const line = (goods: StoreGoods, zl: number): Line => ({ xqid: ++last, goods, zl, zt: 0 })
  const makeRequests = (): Request[] =>
    [6001, 6002].map(storeId => ({
      hzid: ++last,
      storeId,
      state: WAITING,
      applicant: platform.member('store'),
      lines: goodsOf
        .at(storeId)
        .slice(2, 5)
        .map((goods, place) => ({ ...line(goods, 1.2 + place), zt: WAITING })),
    }))
  const requests = () => platform.keep(makeRequests)
  const openOf = (storeId: number) =>
    requests().find(one => one.storeId === storeId && one.state === 0)

  /** A label says which goods it is on, or what the scales have weighed. */
  function goodsIn(code: string, storeId: number) {
    // A code with a comma, such as 100103,12, names the goods by id. Without one, the first four
    // characters are the plu of weighed goods: 00120650 means plu 12.
    const found = code.includes(',')
      ? goodsOf.find(code.split(',')[0])
      : goodsOf.at(storeId).find(({ weighed, plu }) => weighed && plu === Number(code.slice(0, 4)))
    return found?.storeId === storeId ? found : refuse('没有找到商品')
  }
  platform.on('giftOfGoods/toBeSubmitted', ({ data }) => {
    const { offlineStoreId: storeId } = storeOf(data.zzdId)
    const goods = goodsIn(String(data.code), storeId)
    // What follows the plu is divided by 500, so 0650 gives 1.3. If nothing follows, or text that
    // is no number, the weight falls back to 1; goods that are not weighed count as 1 anyway.
    const weight = Number(String(data.code).slice(4)) / 500 || 1
    const request = openOf(storeId) ?? { hzid: ++last, storeId, state: 0, lines: [] }
    if (!request.lines.length) requests().push(request)
    request.lines.push(line(goods, goods.weighed ? round(weight) : 1))
  })
  const shown = ({ xqid, goods, zl, zt }: Line) => ({
    xqid,
    cpName: sizedName(goods),
    n15069C1: goods.n000069 % 10_000,
    zl,
    je: round(goods.member * zl),
    zt,
  })
  platform.on('giftOfGoods/inquireSubmitted', ({ data }) => {
    const request = openOf(Number(data.zzd))
    return request?.lines.length ? { hzid: request.hzid, chanpin: request.lines.map(shown) } : ''
  })
  platform.on('giftOfGoods/deleteSubmitted', ({ data }) => {
    // A line can be deleted while its request is open; after submission it is not found here and
    // the call is refused.
    const request = requests().find(({ state, lines }) =>
      lines.some(({ xqid }) => !state && xqid === Number(data.sent)),
    )
    if (!request) return refuse('没有这个商品')
    request.lines = request.lines.filter(({ xqid }) => xqid !== Number(data.sent))
  })

  platform.on('giftOfGoods/statuAsudit', ({ data, member }) => {
    for (const { id, ids, state } of Object.values(data)) {
      const request = requests().find(({ hzid }) => hzid === Number(id)) ?? refuse('没有这个申请')
      const next = Number(state)
      // Submitting needs an open request, and a decision needs one that waits. Both checks stand
      // before the first change, so a refused request keeps its state and lines.
      if (next === WAITING && request.state) refuse('该申请已提交')
      if (next !== WAITING && request.state !== WAITING) refuse('该申请已审核')
      if (next === WAITING) request.applicant = member
      request.state = next
      for (const one of request.lines) one.zt = ids.map(Number).includes(one.xqid) ? next : LEFT_OUT
    }
  })
  platform.on('giftOfGoods/auditEnquiries', ({ data }) => {
    const waiting = requests().filter(({ state }) => state === WAITING)
    // The comparison relies on decisions having codes above 30346, as 30348 has; open requests, at
    // 0, fall into neither list.
    const decided = requests().filter(({ state }) => state > WAITING)
    // Several requests of one store count once, and an empty list gives an empty text in place of
    // 0.
    const stores = (list: Request[]) => new Set(list.map(({ storeId }) => storeId)).size || ''
    return {
      shcx: (Number(data.state) === WAITING ? waiting : decided).map(one => ({
        hzId: one.hzid,
        zzdmc: storeOf(one.storeId).offlineStoreName,
        lxdh: one.applicant?.phone,
        xiangqing: one.lines.map(shown),
      })),
      dshsl: waiting.length,
      yshsl: decided.length,
      dshds: stores(waiting),
      yshds: stores(decided),
    }
  })
  platform.on(
    'giftOfGoods/approver',
    ({ data }) => storeOf(data.zzdId) && { phone: platform.member('manager').phone },
  )

  platform.on('giftOfGoods/printing', ({ data }) => {
    // Lines of open and waiting requests are printed too. With number 2, three lines give six
    // labels; a missing number gives one label for each line.
    const lines = requests()
      .filter(({ storeId }) => storeId === Number(data.zzdId))
      .flatMap(one => one.lines)
      .filter(({ zt }) => zt !== REJECTED && zt !== LEFT_OUT)
    return lines.flatMap(({ goods }) =>
      Array.from({ length: Number(data.number) || 1 }, () => ({
        cpName: sizedName(goods),
        mdj: goods.member,
        fhyj: goods.original,
        qrcode: `${goods.n000069},${goods.plu}`,
        cpHtId: goods.n000069,
        rq: today(),
        n15069C1: goods.n000069 % 10_000,
      })),
    )
  })

  // Who gets the packs.
  const texts: Record<number, string> = { 30355: '来店取', 30356: '送上门', 30357: '不来' }
  // Keyed by offlineStoreId. A new draw replaces the store's old one, and with it the states noted
  // so far.
  const drawn = new Map<number, { member: Member; zt: string }[]>()
  const recipientsOf = ({ data }: Call) =>
    (drawn.get(Number(data.zzdId)) ?? []).map(({ member, zt }) => ({
      hyh: member.ccno,
      hym: member.uname,
      lxr: member.uname,
      lxdh: member.phone,
      zt,
    }))
  platform.on('giftOfGoods/generateMembers', call => {
    const own = members.filter(member => membershipsOf(platform).of(member))
    drawn.set(
      storeOf(call.data.zzdId).offlineStoreId,
      own.slice(0, Number(call.data.number)).map(member => ({ member, zt: '待联系' })),
    )
    return recipientsOf(call)
  })
  platform.on('giftOfGoods/memberState', ({ data }) => {
    const all = drawn.get(Number(data.zzdId)) ?? []
    const one = all.find(({ member }) => member.ccno === data.hyh) ?? refuse('没有这个会员')
    one.zt = texts[Number(data.state)] ?? refuse('没有这个状态')
  })
  platform.on('giftOfGoods/searchingForMembersS', recipientsOf)

  const ratings = ['非常满意', '满意', '一般', '不满意'].map((pj, place) => ({
    pj,
    pjId: place + 1,
  }))
  platform.on('giftOfGoods/selectTheEvaluationEcho', () => ratings)
  const said = new Set<number>()
  platform.on('giftOfGoods/feedback', ({ data, member }) => {
    if (!ratings.some(({ pjId }) => pjId === Number(data.pj))) refuse('请选择评价')
    if (!data.fknr && !data.tupian.length) refuse('请填写反馈内容')
    if (!data.lxdh) refuse('请填写联系电话')
    if (said.has(member.memberId)) refuse('您已经评价过了')
    // The member is noted after the checks have passed, so a form that was refused can be sent
    // again.
    said.add(member.memberId)
  })

  // What the store has on its shelves.
  platform.on('shop/shopxlkc', ({ data }) => {
    needs(data, 'cityId')
    const goods = goodsOf
      .at(data.n000067)
      .filter(one => !data.dlid || goodsOf.goodsOf(one).bigClass === Number(data.dlid))
    // Stock of zero or below counts as out: 10 goods, 7 of them above zero, give ykc 7 and wkc 3.
    const ykc = sum(goods.map(({ stock }) => (stock > 0 ? 1 : 0)))
    return [{ ykc, wkc: goods.length - ykc }]
  })
}
