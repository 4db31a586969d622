/*
 * Registers what customer service does with cases and the views it works from. A case takes one of
 * two ways: it is recorded and settled in one call, or a waiting one is settled or rejected;
 * either way `records.close` ends it, with 100 for passed and 102 for rejected. Who bears the cost
 * is kept apart from that decision and can be set again later. The views share `facts`, which
 * joins an order line with what the forms need.
 */
import { type Amount, round } from '@/common/amount'
import { isYes } from '@/common/flags'
import { dateText, shiftDays, today } from '@/common/period'
import type { Sent } from '../../calls'
import { body, needs, type Platform, paged, refuse } from '../../platform'
import { type AfterSalesCase, afterSalesOf, parties, postPeople } from '../../records/afterSales'
import { customerShopsOf } from '../../records/customerShops'

/** What customer service does with a case: record, settle, reject, charge. */
export default function handling(platform: Platform) {
  const records = afterSalesOf(platform)
  const { lineOf } = records
  const customers = customerShopsOf(platform)
  const shopOf = (htid: unknown) => customers.find(htid) ?? refuse('没有这家店铺')
  const salesOf = (ccno: string) => platform.members.find(one => one.ccno === ccno)?.uname ?? ''

  /** Shops settle the cases of their own goods, to which their chats lead. */
  const ofShop = {
    // Finds the seller whose goods a call is about. A line sent as `ddmxid` is enough, as there
    // may be no case for it yet; otherwise the case is looked up by `shouhouid` or `shId` and
    // leads to its line. Handlers that take this option must therefore receive one of the three.
    seller: ({ ddmxid, ...sent }: Sent) =>
      lineOf(ddmxid ?? records.find({ shouhouid: sent.shouhouid ?? sent.shId }).ddmxid).goods.shid,
  }

  platform.on('kefushouhou/zerengangwei', () => parties)
  platform.on(
    'kefushouhou/zerenren',
    ({ data }) => {
      lineOf(data.ddmxid, data.ddid)
      return postPeople
    },
    ofShop,
  )

  // Used both for lines without a case and for existing cases. `ddid` is passed on to `lineOf`
  // when the caller has sent one, and left out when the line comes from a case.
  const facts = (ddmxid: number, ddid?: unknown) => {
    const line = lineOf(ddmxid, ddid)
    return {
      line,
      shared: {
        ddid: line.ddid,
        ddmxid,
        htid: line.htid,
        tomorrow: shiftDays(today(), 1),
        isShuangbu: line.isShuangbu,
        xdl: line.quantity,
        zhifuje: line.paid,
        xlid: line.xlid,
        pinji: line.pinji,
      },
    }
  }
  platform.on('kefushouhou/shouhoucp', ({ data }) => {
    const { line, shared } = facts(Number(data.ddmxid), data.ddid)
    return { ...shared, ddw: line.unit, youhuijine: line.coupon, wentitypeid: 2191 }
  })
  const detail = (one: AfterSalesCase) => {
    // The case has stored its line, so no order id is needed here. Customer and seller may be
    // missing, and the view is still built without their details.
    const { line, shared } = facts(one.ddmxid)
    const customer = customers.find(one.htid)
    const seller = platform.shop.shops.find(({ shid }) => shid === line.goods.shid)
    return {
      ...shared,
      shouhouid: one.shouhouid,
      shouhoumxid: one.shouhoumxid,
      dpmc: customer?.dpmc ?? '',
      lxr: customer?.lxr ?? '',
      lxdh: customer?.lxdh ?? '',
      dz: customer?.shdz ?? '',
      xcy: customer && salesOf(customer.ryId),
      psr: platform.member('driver').uname,
      psrdh: platform.member('driver').phone,
      cpmc: line.name,
      shanghu: seller?.name,
      sqsj: one.submitted,
      dw: line.unit,
      img: one.tp,
      wentitypeid: one.wtlx,
      bili: one.bili,
      yuanyin: one.remark,
      yhje: line.coupon,
    }
  }
  platform.on(
    'kefushouhou/daichulixq',
    ({ data }) => detail(records.find({ shouhouid: data.shouhouid, ddid: data.ddid })),
    ofShop,
  )
  platform.on(
    'kefushouhou/yichulixiangqing',
    ({ data }) => {
      const one = records.find({ shouhouid: data.shouhouid })
      const tuikuanje = one.chulistate === 100 ? one.tkje : 0
      // Order matters: `yuanyin` after the spread replaces the one from `detail`. That one is the
      // case's `remark`, which settling and rejecting overwrite with the handler's text.
      return { ...detail(one), yuanyin: one.said, tuikuanje }
    },
    ofShop,
  )

  // `type` is the state to list. Cases already paid are left out, so a passed one stays here until
  // its money has been sent.
  platform.on('kefushouhou/daibanshouhou', ({ data }) =>
    records.cases
      .filter(({ chulistate, paid }) => chulistate === Number(data.type) && !paid)
      .map(({ shouhouid, ddid, ddmxid, htid, ...one }) => ({
        shouhouid,
        ddid,
        ddmxid,
        htid,
        dpmc: customers.find(htid)?.dpmc ?? '',
        cpmc: lineOf(ddmxid).name,
        wtlx: records.problemText(one.wtlx),
        sqsj: one.submitted,
        tkje: one.tkje,
        lsh: one.lsh,
      })),
  )

  /** Three lists that belong together: who bears how much. */
  function shares(posts: string, persons: string, amounts: string) {
    // The lists are matched by position: posts '1,2', persons '31,32' and amounts '10,5' give post
    // 1 with person '31' and 10, then post 2 with person '32' and 5. Empty posts are dropped
    // before counting, so a gap among them would shift the others. A missing amount becomes NaN,
    // so the amounts must reach as far as the posts.
    const [people, yuan] = [persons, amounts].map(text => String(text ?? '').split(','))
    return String(posts ?? '')
      .split(',')
      .filter(Boolean)
      .map((post, place) => ({
        post: Number(post),
        person: people![place] ?? '',
        amount: Number(yuan![place]),
      }))
  }
  // Asks for `>= 0` rather than refusing `< 0`, so that NaN from a missing or unreadable amount is
  // refused as well. Zero is allowed.
  const refund = (amount: Amount) => (Number(amount) >= 0 ? round(amount) : refuse('退款金额有误'))

  // Records a case that customer service has settled already: it is opened and closed as passed
  // within this one call.
  platform.on('kefushouhou/shouhoutijiao', ({ data, member }) => {
    needs(
      data,
      'chulifs',
      'riqi',
      'sfqh',
      'yunfei',
      'danwei',
      'quhuiyuanyin',
      'yhqje',
      'yje',
      'yshuliang',
      'bufashul',
    )
    const { ddmxid, htid } = lineOf(data.ddmxid, data.ddid)
    if (htid !== Number(data.htid)) refuse('没有这家店铺的订单')
    // The arguments are evaluated before `open` runs, so a refund that is refused leaves no case
    // behind.
    const one = records.open({
      ddmxid,
      wtlx: Number(data.wtlx),
      bili: Number(data.bili),
      remark: data.wentibz,
      said: '',
      tp: data.tupian,
      tkje: refund(data.tkje),
      party: Number(data.zrrid),
      shares: shares(data.lxids, data.ryids, data.chengdanjine),
      back: isYes(data.sfqh) ? data.quhuiyuanyin : '',
    })
    return body({ code: 200, msg: '提交成功', lsh: records.close(one, 100, member).lsh })
  })
  // Lets only undecided cases through. Settling and rejecting both start here, so neither can
  // overturn an earlier decision.
  const waiting = (shouhouid: unknown, shouhoumxid: unknown) => {
    const one = records.find({ shouhouid, shouhoumxid })
    return one.chulistate === 101 ? one : refuse('该售后已处理')
  }
  platform.on('other/992817', ({ data, member }) => {
    needs(
      data,
      'bufashul',
      'chulifs',
      'riqi',
      'sfqh',
      'yunfei',
      'quhuiyy',
      'czlx',
      'liuchengid',
      'state',
      'yhqje',
    )
    // `waiting` runs first, then the values are built, and only then does `Object.assign` write. A
    // refusal from either step leaves the case as it was.
    const one = Object.assign(waiting(data.zbid, data.mxid), {
      wtlx: Number(data.wtlx),
      bili: Number(data.bili),
      remark: data.clyj,
      tkje: refund(data.tkje),
      party: Number(data.zrrid),
      shares: shares(data.zrlxs, data.ryids, data.jines),
      back: isYes(data.sfqh) ? data.quhuiyy : '',
    })
    return body({ code: 200, msg: '提交成功', lsh: records.close(one, 100, member).lsh })
  })
  // The reason takes the place of the buyer's `remark`, and without one nothing is changed. `tkje`
  // stays on the case, which is why sums and views test for state 100 before they show it.
  platform.on('other/992810', ({ data, member }) => {
    if (!data.clyj) refuse('请输入驳回原因')
    const one = Object.assign(waiting(data.zbid, data.mxid), { remark: data.clyj })
    records.close(one, 102, member)
  })
  platform.on('wecharpay/sendaftersalesmoney', ({ data }) => records.pay(data.orderNo))
  platform.on(
    'kefushouhou/shouhoudingze',
    ({ data }) => {
      const { shId: shouhouid, shmxId: shouhoumxid, ddmxId: ddmxid } = data
      // Doesn't look at the state, so the cost can be assigned anew after the decision. Refund and
      // state remain untouched.
      Object.assign(records.find({ shouhouid, shouhoumxid, ddmxid }), {
        party: Number(data.zrrid),
        shares: shares(data.lxids, data.ryids, data.jines),
      })
    },
    ofShop,
  )
  platform.on('kefushouhou/BlockCustomer', ({ data }) => {
    // Written as a negation so that missing or unreadable days, which become NaN, are refused
    // along with zero and negative ones.
    if (!(Number(data.days) > 0)) refuse('请选择天数')
    // Adds the id from the shop's own record, a known shop's, to the set that
    // 'shouhoumk/shouhoutj' consults before it accepts a buyer's claim.
    records.blocked.add(shopOf(data.htId).htid)
  })
  platform.on('kefushouhou/markMaliciousAftersale', ({ data }) => {
    records.find({
      shouhouid: data.shouhouhuizongId,
      shouhoumxid: data.shouhoumingxiId,
      ddmxid: data.ddmxId,
      htid: data.htId,
    })
  })

  // The customer's orders, for a case that customer service records itself.
  platform.on('kefushouhou/shouhoukehu', ({ data }) => {
    const { dpmc, lxr, lxdh, shdz, ryId } = shopOf(data.htid)
    return { dpmc, lxr, lxdh, dz: shdz, xcy: salesOf(ryId) }
  })
  platform.on('kefushouhou/dingdanxuanze', ({ data }) => {
    // The page is cut before the rows are built: page 2 of size 10 takes the orders at positions
    // 10 to 19. `yhje` is what the amount lies below the goods' total: 120 less 108.5 gives 11.5.
    return paged(records.arrivedOrders(Number(data.htid)), data).map(order => ({
      ddid: order.ddid,
      xdsj: dateText(order.placed, 'yyyy-MM-dd HH:mm'),
      shangcijieyu: order.balance,
      spsl: order.lines.length,
      yhje: round(order.goodsTotal - order.amount),
      sfje: order.goodsTotal,
      zfje: order.amount,
    }))
  })
}
