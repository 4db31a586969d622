/*
 * Reports who shared goods, who bought through them and what that earned, under the promotion/ and
 * ProfitAnalysis/ paths. Most handlers start from sharesOf, which cuts the shares to a period, a
 * spec and optionally one promoter, and then pass the result to quantityOf, paidOf, incomeOf and
 * figures. Level 1 stands for a promoter's direct buyers and level 2 for their team's. Several
 * handlers take the first share of a group as the latest, so they depend on shares arriving newest
 * first. UpdateBDRelationship and UpdateAnalysisNames write to the shared promotion records that
 * the others read.
 */
import { round, sum, times } from '@/common/amount'
import { shiftDays } from '@/common/period'
import type { Call } from '../../calls'
import { needs, type Platform, paged, refuse } from '../../platform'
import { findSpec } from '../../records/cart'
import { grouped, type Person, promotionOf, type Share } from '../../records/promotion'
import { moneyOf, within } from './answers'

/** What members bring about who share goods. */
export default function sharing(platform: Platform) {
  const { shop } = platform
  const promotion = promotionOf(platform)
  const person = ({ member }: Call) => promotion.find(member.memberId) ?? refuse('请先登录', 401)
  // Ids from a call may be text, hence the conversion. The result can be undefined, which callers
  // handle by refusing, by a default or by asserting.
  const specOf = (id: unknown) => findSpec(shop, Number(id))
  function sizedName(id: unknown) {
    // The id must belong to an existing spec; taking the result apart throws otherwise.
    const { goods, spec } = specOf(id)!
    return `${goods.name} ${spec.smsl}${spec.smdw}`
  }

  /** The part of a purchase that is about one spec, or all of it. */
  const boughtOf = ({ purchase }: Share, cphtid: unknown) =>
    purchase.lines.filter(line => !Number(cphtid) || line.cphtid === Number(cphtid))
  /** In the unit of the spec: two of 5斤 are 10斤. */
  const quantityOf = (shares: Share[], cphtid: unknown) =>
    times(
      sum(shares.flatMap(share => boughtOf(share, cphtid)).map(({ quantity }) => quantity)),
      specOf(cphtid)?.spec.smsl ?? 1,
    )
  // Line prices are added without multiplying by quantity, so a line's price has to be its total.
  const paidOf = (shares: Share[], cphtid: unknown) =>
    round(sum(shares.flatMap(share => boughtOf(share, cphtid)).map(({ price }) => price)))
  /** Of what an order has earned, the part that falls to one spec. */
  const incomeOf = (shares: Share[], cphtid: unknown = '') =>
    round(
      sum(
        shares.map(share => {
          // part is the price of the spec's lines, whole that of the entire purchase.
          const [part, whole] = [cphtid, ''].map(id =>
            sum(boughtOf(share, id).map(({ price }) => price)),
          ) as [number, number]
          // Earnings are split by price: if a share earned 6 on an order of 120 and the spec cost
          // 40 of it, 6 * 40 / 120 = 2 falls to the spec. Equal amounts return early, which also
          // keeps an order with a total of 0 from dividing by zero.
          return part === whole ? share.money : (share.money * part) / whole
        }),
      ),
    )
  // Counts people, not orders: three orders by one buyer are 1.
  const buyersOf = (shares: Share[]) => new Set(shares.map(({ buyer }) => buyer.id)).size
  const broughtBy = (one: Person) => promotion.people.filter(({ promoter }) => promoter === one.id)

  // An undefined cphtid falls back to the one in the call, so a caller that wants whole orders has
  // to pass a value. The promoter is compared as an object, not by id.
  const sharesOf = ({ data }: Call, cphtid: unknown = data.cphtid, promoter?: Person) => {
    const isIn = within(data)
    return promotion
      .shares()
      .filter(share => !promoter || share.promoter === promoter)
      .filter(({ purchase }) => isIn(purchase.time))
      .filter(share => boughtOf(share, cphtid).length)
  }
  const orderKind = ({ purchase }: Share) => (purchase.done ? '已核销' : '待核销')

  function summary(call: Call, promoter?: Person) {
    needs(call.data, 'keyWord', 'type', 'hyid', 'isFW')
    const { goods, spec } = specOf(call.data.cphtid) ?? refuse('没有这个商品')
    const shares = sharesOf(call, call.data.cphtid, promoter)
    // Orders, quantity and sales count level 1 only, so a purchase that is also credited at level
    // 2 doesn't count twice. Income below adds both levels, since each is paid out.
    const first = shares.filter(({ level }) => level === 1)
    return {
      spName: goods.name,
      gg: `${spec.smsl}${spec.smdw}`,
      dw: spec.smdw,
      countFX: new Set(first.map(share => share.promoter.id)).size,
      xdCount: first.length,
      xdNumber: quantityOf(first, spec.cphtid),
      gmPrice: paidOf(first, spec.cphtid),
      income: incomeOf(shares, spec.cphtid),
    }
  }
  platform.on('promotion/NewGetPromoteShppingListVo', call => summary(call))
  // Narrowed to the caller as promoter, so countFX can be at most 1 here.
  platform.on('promotion/NewGetUserPromoteShppingListVo', call => summary(call, person(call)))

  platform.on('promotion/NewNewGetShareRecords', call => {
    const { data } = call
    // 100 limits the records to what the caller shared; otherwise all promoters are shown.
    const own = Number(data.isZiJi) === 100 ? person(call) : undefined
    const first = sharesOf(call, data.cphtid, own).filter(({ level }) => level === 1)
    const ordered = grouped(first, ({ buyer }) => buyer).map(([buyer, shares]) => {
      // With the newest share first, this is the buyer's last order, while at(-1) further down is
      // the earliest.
      const [latest] = shares as [Share]
      // The one who brought in the promoter. Many chains end here, so the fields below fall back
      // to blanks.
      const above = promotion.find(latest.promoter.promoter)
      // The sharing time is derived, not recorded: it is set to 19:20 on the day before the
      // buyer's earliest order in the period, so an order on 3 May gives 2 May.
      return {
        manId: buyer.id,
        namess: latest.promoter.name,
        fxManId: latest.promoter.id,
        bdMan: above?.name ?? '',
        bdManId: above?.id ?? '',
        xdType: 100,
        xdCount: shares.length,
        xdNumber: quantityOf(shares, data.cphtid),
        fxTime: `${shiftDays(shares.at(-1)!.purchase.time.slice(0, 10), -1)} 19:20:00`,
        relationship: `分享给${buyer.name}`,
        ddid: latest.purchase.ddid ?? '',
      }
    })
    // Keeps buyers who already have a row with orders from appearing again among those without.
    const known = new Set(ordered.map(({ manId }) => manId))
    const isIn = within(data)
    // People who joined in the period but have no matching order, five at most. Their rows carry
    // xdType 101 and zero counts.
    const others = promotion.people
      .filter(({ id, promoter, joined }) => promoter && id > 1110 && !known.has(id) && isIn(joined))
      .filter(({ promoter }) => !own || promoter === own.id)
      .slice(0, 5)
      .map(({ id, name, joined, promoter }) => ({
        manId: id,
        namess: promotion.find(promoter)!.name,
        fxManId: promoter,
        bdMan: '',
        bdManId: '',
        xdType: 101,
        xdCount: 0,
        xdNumber: 0,
        fxTime: `${joined} 20:05:00`,
        relationship: `分享给${name}`,
        ddid: '',
      }))
    // Runs after the limit of five, so asking for type 101 alone doesn't bring up more of them.
    const rows = [...ordered, ...others].filter(
      ({ xdType }) => !data.type || xdType === Number(data.type),
    )
    // Times are compared as text, which works because they all run from year down to second with
    // fixed widths.
    const orders: Record<string, (a: (typeof rows)[0], b: (typeof rows)[0]) => number> = {
      101: (a, b) => b.fxTime.localeCompare(a.fxTime),
      102: (a, b) => a.fxTime.localeCompare(b.fxTime),
      103: (a, b) => b.xdCount - a.xdCount,
      104: (a, b) => a.xdCount - b.xdCount,
    }
    // Without a code the newest come first. A code outside the table passes no comparison, and the
    // rows stay as built, those with orders before the others.
    return paged(rows.sort(orders[data.paixu || 101]), data)
  })
  platform.on('promotion/NewNewGetShareRecordsDetails', call => {
    const orders = sharesOf(call)
      .filter(({ level, buyer }) => level === 1 && buyer.id === Number(call.data.manId))
      .map(share => ({
        timess: share.purchase.time,
        types: '下单',
        ddType: orderKind(share),
        ddid: share.purchase.ddid ?? '',
      }))
    // The last entry is the earliest order; undefined when the buyer has none in the period.
    const first = orders.at(-1)?.timess.slice(0, 10)
    // The opening is placed on the day before the first order, or on the joining day if there is
    // no order. In that second case manId has to be a known person.
    const seen = `${first ? shiftDays(first, -1) : promotion.find(call.data.manId)!.joined} 20:10:00`
    // Goes last because the list runs from newest to oldest and the opening precedes every order.
    return [...orders, { timess: seen, types: '打开分享', ddType: '', ddid: '' }]
  })

  const boundPeople = (call: Call, promoter?: Person) => {
    needs(call.data, 'type')
    const { cphtid } = call.data
    // Not narrowed to the promoter, because the rows are about the people below them and need
    // those people's shares.
    const shares = sharesOf(call)
    // Only people who have brought in someone get a row; with a promoter given, only those the
    // promoter brought in directly.
    const rows = promotion.people
      .filter(one => broughtBy(one).length && (!promoter || one.promoter === promoter.id))
      .map(one => {
        // What this person bought themselves. Level 1 keeps a purchase from being added again
        // through its level 2 share.
        const own = shares.filter(({ buyer, level }) => buyer === one && level === 1)
        // The same person now as promoter: index 0 holds direct sales, index 1 those of the team.
        const [direct, team] = [1, 2].map(level =>
          shares.filter(share => share.promoter === one && share.level === level),
        ) as [Share[], Share[]]
        // Someone without a promoter leads their own team and lends it their name. teamBD counts
        // one level further down: three people who brought in 2, 0 and 1 make 3.
        return {
          id: one.id,
          name: one.name,
          teamName: promotion.find(one.promoter)?.name ?? one.name,
          benRenGM: quantityOf(own, cphtid),
          fxMan: broughtBy(one).length,
          gerenXD: buyersOf(direct),
          gerenXDSp: quantityOf(direct, cphtid),
          counts: broughtBy(one).length,
          teamXD: buyersOf(team),
          teamXDSp: quantityOf(team, cphtid),
          teamBD: sum(broughtBy(one).map(below => broughtBy(below).length)),
        }
      })
    return paged(rows, call.data)
  }
  platform.on('promotion/GetBindingPeople', call => boundPeople(call))
  platform.on('promotion/GetUserBindingQuery', call => boundPeople(call, person(call)))

  platform.on('promotion/GetBDRelationshipDD', call => {
    const { data } = call
    // Starts from purchases rather than shares, so orders that nobody referred are listed too.
    const purchases = promotion
      .purchases()
      .filter(({ lines }) => lines.some(line => line.cphtid === Number(data.cphtid)))
    // A purchase holds its buyer's id, where a share holds the person, so the group key has to be
    // looked up. Only the first purchase of each buyer is used.
    const rows = grouped(purchases, ({ buyer }) => buyer).map(([id, [latest]]) => {
      const buyer = promotion.find(id)!
      // Without a referrer the row is put down to the platform and marked 101.
      const bound = promotion.referrerOf(latest!, data.cphtid)
      return {
        fxMan: bound?.name ?? '平台',
        xdMan: buyer.name,
        xdManId: id,
        isBD: bound ? 100 : 101,
        fxTimes: bound ? `${buyer.joined} 19:20:00` : '无分享人',
        xdTimes: latest!.time,
        ddType: latest!.done ? '已核销' : '待核销',
      }
    })
    // Filters work on the finished rows, so a search for 平台 finds the orders without a referrer.
    return paged(
      rows
        .filter(({ fxMan, xdMan }) => `${fxMan}${xdMan}`.includes(data.keyWord))
        .filter(({ isBD }) => !data.isFX || isBD === Number(data.isFX))
        .filter(
          ({ ddType }) => !data.isJD || (ddType === '已核销' ? 100 : 101) === Number(data.isJD),
        ),
      data,
    )
  })
  platform.on('promotion/GetBDRelationship', ({ data }) => {
    needs(data, 'cphtid')
    return paged(
      promotion.people.filter(({ name, phone }) => `${name}${phone}`.includes(data.keyWord)),
      data,
    ).map(({ id, name }) => ({ nameId: id, namess: name }))
  })
  platform.on('promotion/UpdateBDRelationship', ({ data }) => {
    const promoter = promotion.find(data.bdid) ?? refuse('没有这个会员')
    for (const buyer of data.bdidList) {
      // Converted first, since text from the call would never equal the numeric id and the check
      // would let it through.
      if (Number(buyer) === promoter.id) refuse('不能绑定自己')
      promotion.attribute(Number(data.cphtid), Number(buyer), promoter)
    }
  })

  /** Columns in pairs of codes: the first of each pair puts the largest on top. */
  function sorted<Row extends Record<string, unknown>>(
    rows: Row[],
    code: unknown,
    columns: Record<number, string>,
  ) {
    // Finds the pair a code belongs to: the highest starting code not above it. Integer keys are
    // listed in ascending order whatever order they are written in, so the last match is the right
    // one.
    const first = Object.keys(columns)
      .map(Number)
      .filter(one => one <= Number(code))
      .at(-1)
    // A missing code, or one below the first pair, leaves the rows unsorted.
    if (!first) return rows
    // With pairs starting at 101 and 103, code 103 sorts the second column from the largest down
    // and 104 from the smallest up.
    const sign = Number(code) === first ? -1 : 1
    return rows.sort((a, b) => sign * (Number(a[columns[first]!]) - Number(b[columns[first]!])))
  }
  // countFX is always the number of people brought in directly, whichever shares are given. Team
  // buyers can outnumber them, so noXD stops at 0: 3 brought in and 5 buyers give 0, not -2.
  const figures = (shares: Share[], one: Person, cphtid: unknown) => ({
    countFX: broughtBy(one).length,
    nowXD: buyersOf(shares),
    noXD: Math.max(0, broughtBy(one).length - buyersOf(shares)),
    gmPrice: paidOf(shares, cphtid),
    income: incomeOf(shares, cphtid),
  })
  platform.on('promotion/GetUserPromoteCountAnalysis', call => {
    needs(call.data, 'keyWord', 'type', 'hyid', 'isFW')
    const rows = grouped(
      sharesOf(call).filter(({ level }) => level === 1),
      ({ promoter }) => promoter,
    ).map(([one, shares]) => ({
      people: one.name,
      fxManId: one.id,
      ...figures(shares, one, call.data.cphtid),
    }))
    return sorted(rows, call.data.paixu, {
      101: 'gmPrice',
      103: 'countFX',
      105: 'nowXD',
      107: 'income',
    })
  })

  const on: Platform['on'] = (path, handler) => platform.on(`ProfitAnalysis/${path}`, handler)
  const sharer = (call: Call) =>
    promotion.find(call.data.fxManId) ?? person(call) ?? refuse('没有这个会员')
  // The key has to be put together just as UpdateAnalysisNames does, or a saved alias is not
  // found.
  const aliasOf = (one: Person, cphtid: unknown) =>
    promotion.aliases.get(`${cphtid}:${one.id}`) ?? ''
  // Without a level both direct and team shares are returned.
  const earned = (call: Call, level?: number) =>
    sharesOf(call, call.data.n15069, sharer(call)).filter(
      share =>
        (!level || share.level === level) && share.buyer.name.includes(call.data.keyWord ?? ''),
    )
  on('GetAnalysisNames', call => {
    needs(call.data, 'startTime', 'endTime', 'keyWord')
    const one = sharer(call)
    return { names: one.name, bieming: aliasOf(one, call.data.n15069) }
  })
  on('UpdateAnalysisNames', call => {
    promotion.aliases.set(`${call.data.cphtid}:${sharer(call).id}`, call.data.name)
  })
  on('GetAnalysisCountMoney', call => {
    const shares = earned(call)
    const done = shares.filter(({ purchase }) => purchase.done)
    // nowMoney covers completed orders only, and daiMoney is the rest, so the two add up to money.
    // The difference is rounded because 0.3 - 0.1 is not exactly 0.2 in floating point.
    const [money, nowMoney] = [shares, done].map(some => incomeOf(some, call.data.n15069)) as [
      number,
      number,
    ]
    return {
      money,
      nowMoney,
      daiMoney: round(money - nowMoney),
      gmPrice: paidOf(shares, call.data.n15069),
    }
  })
  on('GetAnalysisCountType', call => {
    const one = sharer(call)
    // 101 asks for the team, any other type for direct buyers.
    const shares = earned(call, Number(call.data.type) === 101 ? 2 : 1)
    const { countFX, nowXD, noXD } = figures(shares, one, call.data.n15069)
    return { countFX, nowXD, noXD }
  })
  /** By buyer, goods or shop. */
  const analysis = (level: number) => (call: Call) => {
    const shares = earned(call, level)
    // Functions rather than results, so only the grouping asked for is worked out.
    const kinds: Record<number, () => object[]> = {
      // nowXD is set after the spread to replace the number of buyers, which would be 1 in each of
      // these rows, with the number of orders.
      105: () =>
        grouped(shares, ({ buyer }) => buyer).map(([one, rows]) => ({
          names: one.name,
          nameId: one.id,
          ...figures(rows, one, call.data.n15069),
          nowXD: rows.length,
        })),
      // An order with two specs goes into both groups. Passing the group's own id to figures then
      // limits price and income to that spec.
      106: () =>
        grouped(
          shares.flatMap(share =>
            boughtOf(share, call.data.n15069).map(({ cphtid }) => ({ share, cphtid })),
          ),
          ({ cphtid }) => cphtid,
        ).map(([id, parts]) => ({
          names: sizedName(id),
          n15069id: id,
          ...figures(
            parts.map(({ share }) => share),
            sharer(call),
            id,
          ),
        })),
      // The trade is read from the first share of the group.
      107: () =>
        grouped(shares, ({ purchase }) => purchase.shid).map(([shid, rows]) => ({
          names: shop.shops.find(one => one.shid === shid)!.name,
          shid,
          hyid: rows[0]!.purchase.hyid,
          ...figures(rows, sharer(call), call.data.n15069),
        })),
    }
    // The type has to be 105, 106 or 107; there is nothing to call for others. The codes start at
    // 100 here, not at 101 as in the promoter ranking.
    return sorted(kinds[call.data.type]!() as Record<string, unknown>[], call.data.paixu, {
      100: 'countFX',
      102: 'nowXD',
      104: 'gmPrice',
      106: 'income',
    })
  }
  on('GetAnalysisCountGeRenFx', analysis(1))
  on('GetAnalysisCountTeamFx', analysis(2))
  on('GetAnalysisReport', call => {
    needs(call.data, 'type')
    const one = sharer(call)
    const parts = [1, 2].map(level => {
      const shares = earned(call, level)
      return {
        ...figures(shares, one, call.data.n15069),
        xdNumber: quantityOf(shares, call.data.n15069),
      }
    })
    // Three orders at most, with seconds cut from the time.
    const rows = (shares: Share[]) =>
      shares.slice(0, 3).map(share => ({
        names: share.buyer.name,
        times: share.purchase.time.slice(0, 16),
        price: paidOf([share], call.data.n15069),
      }))
    // Pending orders are filtered before rows takes its three, so those lists fill up even when
    // the latest orders are all completed.
    const [direct, team] = [earned(call, 1), earned(call, 2)]
    return {
      geRenRepor: parts[0],
      teamRepor: parts[1],
      operationList1: rows(direct),
      operationList2: rows(team),
      operationList3: rows(direct.filter(({ purchase }) => !purchase.done)),
      operationList4: rows(team.filter(({ purchase }) => !purchase.done)),
    }
  })

  // Leaving out the second argument would narrow the income to the call's own cphtid.
  const income = (call: Call) => sharesOf(call, '', person(call))
  // 100 keeps completed orders, any other number pending ones, and zero or nothing keeps both.
  const isOfKind = (type: unknown) => (share: Share) =>
    !Number(type) || share.purchase.done === (Number(type) === 100)
  platform.on('promotion/GetUserMoneyCount', call => {
    const shares = income(call).filter(isOfKind(call.data.type))
    const done = shares.filter(({ purchase }) => purchase.done)
    // The sums cover all matching shares, while list holds just the requested page. Each row names
    // the goods of the order's first line only.
    return {
      money: incomeOf(shares),
      nowMoney: incomeOf(done),
      daiMoney: round(moneyOf(shares) - moneyOf(done)),
      list: paged(shares, call.data).map(share => ({
        ddid: share.purchase.ddid ?? '',
        spName: specOf(share.purchase.lines[0]!.cphtid)!.goods.name,
        name: share.buyer.name,
        times: share.purchase.time,
        price: share.purchase.price,
        money: share.money,
        types: orderKind(share),
      })),
    }
  })
  platform.on('promotion/GetUserMoneyType', call => {
    needs(call.data, 'type', 'cphtid', 'bdid')
    const shares = income(call)
    const done = shares.filter(isOfKind(100)).length
    return {
      quanbunumber: shares.length,
      nowMoneynumber: done,
      daiMoneynumber: shares.length - done,
    }
  })
}
