/*
 * Reports on the promotion programme as a whole: members, sales and earnings by month, province,
 * trade, shop or promoter. Handlers take level 1 shares from first and new members from joinedIn,
 * group them, and let figures or sums turn each group into amounts. Both sources need only a data
 * object, so handlers also feed them periods of their own making. Shares are expected newest
 * first, which is how the last order of a shop is found.
 */
import { round } from '@/common/amount'
import { monthOf, shiftDays, today } from '@/common/period'
import type { Call } from '../../calls'
import { needs, type Platform, paged, refuse } from '../../platform'
import { merchantsOf } from '../../records/merchants'
import { grouped, promotionOf, type Share } from '../../records/promotion'
import { regionName } from '../../records/regions'
import { eggsOf, industryName, moneyOf, spentOf, within } from './answers'

/** The promotion programme as managers see it. */
export default function statistics(platform: Platform) {
  const { shop } = platform
  const promotion = promotionOf(platform)
  const on: Platform['on'] = (path, handler) => platform.on(`promotion/${path}`, handler)

  // Level 2 shares are left out, so an order doesn't count again for the promoter above, and the
  // earnings shown leave out that level too.
  const first = ({ data }: { data: Call['data'] }) => {
    const isIn = within(data)
    return promotion
      .shares()
      .filter(({ level }) => level === 1)
      .filter(({ purchase }) => isIn(purchase.time))
  }
  // People who joined without a promoter are not part of the programme and don't count as new.
  const joinedIn = ({ data }: { data: Call['data'] }) => {
    const isIn = within(data)
    return promotion.people.filter(({ promoter, joined }) => promoter && isIn(joined))
  }
  // A function, so each request filters the people as they are at that moment.
  const members = () => promotion.people.filter(({ promoter }) => promoter)
  const figures = (shares: Share[]) => ({
    money: round(moneyOf(shares)),
    fishEgg: eggsOf(shares),
  })
  const tradeName = (hyid: unknown) => industryName(platform, hyid)
  // The id may be text. An unknown shop refuses the request, so callers can read the result
  // directly.
  const shopOf = (shid: unknown) =>
    shop.shops.find(one => one.shid === Number(shid)) ?? refuse('没有这个商户')

  // This year and the one before, newest first, as text.
  const years = () => [0, 1].map(back => String(Number(today().slice(0, 4)) - back))
  // Registered on the platform itself, since this path has no promotion/ prefix.
  platform.on('GetYearS', years)
  on('NowCountVip', ({ data }) => {
    const year = data.time.slice(0, 4)
    // Only the year of the given time matters; whatever month it names, the whole year is
    // reported.
    const asked = { data: { startTime: `${year}-01-01`, endTime: `${year}-12-31` } }
    const shares = first(asked)
    const joined = joinedIn(asked)
    // Everyone who had joined by the end of that year, earlier years included. Dates compare
    // correctly as text because they are written year first.
    const until = members().filter(one => one.joined <= asked.data.endTime)
    const total = { countVip: until.length, newVip: joined.length, ...figures(shares) }
    // Type 2 splits by province, and only provinces with members get a row. Other types split by
    // month.
    if (Number(data.type) === 2)
      return {
        ...total,
        list: grouped(until, ({ province }) => province).map(([provinceId, all]) => ({
          provinceId,
          province: regionName(provinceId),
          countVip: all.length,
          newVip: joined.filter(({ province }) => province === provinceId).length,
          ...figures(shares.filter(({ buyer }) => buyer.province === provinceId)),
        })),
      }
    const months = Array.from(
      { length: 12 },
      (_, place) => `${year}-${String(place + 1).padStart(2, '0')}`,
    )
    // Months that haven't begun are left out and the newest comes first: on 10 March the list is
    // March, February, January. countVip grows, counting all who joined by the month's end, while
    // newVip covers that month alone.
    return {
      ...total,
      list: months
        .filter(month => `${month}-01` <= today())
        .reverse()
        .map(month => ({
          time: month,
          countVip: until.filter(one => one.joined <= monthOf(`${month}-01`)[1]).length,
          newVip: joined.filter(one => one.joined.startsWith(month)).length,
          ...figures(shares.filter(({ purchase }) => purchase.time.startsWith(month))),
        })),
    }
  })
  on('GetrevenueDetaileds', call => {
    // Without a province everyone passes. It works on any row that has a province, and for shares
    // it is the buyer's that counts, not the promoter's.
    const inProvince = <Row extends { province: number }>(one: Row) =>
      !call.data.province || one.province === Number(call.data.province)
    const shares = first(call).filter(({ buyer }) => inProvince(buyer))
    const joined = joinedIn(call).filter(inProvince)
    // Not limited to the period, so promoters with no new members or sales in it are still listed,
    // with zeros.
    const all = members().filter(inProvince)
    return {
      countVip: all.length,
      newVip: joined.length,
      ...figures(shares),
      list: grouped(all, ({ promoter }) => promoter).map(([promoter, brought]) => ({
        people: promotion.find(promoter)!.name,
        countVip: brought.length,
        newVip: joined.filter(one => one.promoter === promoter).length,
        ...figures(shares.filter(share => share.promoter.id === promoter)),
      })),
    }
  })

  const sums = (shares: Share[]) => ({
    sellAmount: round(spentOf(shares)),
    profitAmount: round(moneyOf(shares)),
  })
  const byShop = (shares: Share[]) => grouped(shares, ({ purchase }) => purchase.shid)
  // Answers with a list of one row. referenceNum counts each promoter once, however many orders
  // they have.
  on('profitStat', call => {
    const shares = first(call)
    return [
      { ...sums(shares), referenceNum: new Set(shares.map(({ promoter }) => promoter.id)).size },
    ]
  })
  on('merchantTradeStat', call =>
    grouped(first(call), ({ purchase }) => purchase.hyid).map(([tradeId, shares]) => ({
      tradeId,
      tradeName: tradeName(tradeId),
      merchantNum: byShop(shares).length,
    })),
  )
  // shid must already be a number, as the merchant lookup compares strictly. Without shares the
  // last order is blank and the sums are 0.
  const merchantRow = (shid: number, shares: Share[]) => {
    const { name, hyid, phone, address } = shopOf(shid)
    // A shop need not have a merchant record; boss is blank then.
    const merchant = merchantsOf(platform).merchants.find(({ merchantId }) => merchantId === shid)
    return {
      merchantId: shid,
      merchant: name,
      tradeName: tradeName(hyid),
      boss: merchant?.detail.lxr ?? '',
      tel: phone,
      adress: address,
      lastOrder: shares[0]?.purchase.time ?? '',
      ...sums(shares),
    }
  }
  on('merchantStatDetail', call =>
    byShop(first(call).filter(({ purchase }) => purchase.hyid === Number(call.data.tradeId))).map(
      ([shid, shares]) => merchantRow(shid, shares),
    ),
  )
  // Passes no period, in contrast to the handlers that hand on the call.
  const soldBy = (shid: unknown) =>
    first({ data: {} }).filter(({ purchase }) => purchase.shid === Number(shid))
  const monthly = (shares: Share[]) => grouped(shares, ({ purchase }) => purchase.time.slice(0, 7))
  on('merchantDetail', ({ data }) => {
    const shares = soldBy(data.merchantId)
    const months = monthly(shares)
    // Months without orders have no group, hence the 0.
    const ordersIn = (month: string) => months.find(([one]) => one === month)?.[1].length ?? 0
    // The day before the first of this month always falls in the last one, also across a year: 1
    // January leads to December.
    const [start] = monthOf(today())
    return {
      merchantDetail: {
        ...merchantRow(Number(data.merchantId), shares),
        orderNum: shares.length,
        thisMonth: ordersIn(start.slice(0, 7)),
        lastMonth: ordersIn(shiftDays(start, -1).slice(0, 7)),
      },
      amountListByMonth: months.map(([date, rows]) => ({
        date,
        orderNum: rows.length,
        sellAmount: round(spentOf(rows)),
      })),
    }
  })
  // The date is matched as a prefix, so it can be a month such as 2024-05 or a single day.
  on('merchantOrderList', ({ data }) =>
    paged(
      soldBy(data.merchantId).filter(({ purchase }) => purchase.time.startsWith(data.date)),
      data,
    ).map(({ purchase }) => ({
      date: purchase.time,
      sellAmount: purchase.price,
      orderId: purchase.ddid ?? '',
    })),
  )

  const inTrade = (call: Call) =>
    first(call).filter(({ purchase }) => purchase.hyid === Number(call.data.hyid))
  // One entry per person, which works because shares of the same buyer hold the same object.
  const buyers = (shares: Share[]) => [...new Set(shares.map(({ buyer }) => buyer))]
  // Buyers who also joined within the period; someone who joined earlier is a buyer but not new.
  const newOf = (call: Call, shares: Share[]) => {
    const isIn = within(call.data)
    return buyers(shares).filter(({ joined }) => isIn(joined)).length
  }
  const counts = (call: Call, shares: Share[]) => ({
    merchant: byShop(shares).length,
    vipNum: buyers(shares).length,
    newVip: newOf(call, shares),
  })
  on('vipNumberDetails', call => {
    needs(call.data, 'keyWord')
    // The rows may add up to more than vipNum, since a buyer of two shops counts in both but only
    // once in the total.
    return {
      ...counts(call, inTrade(call)),
      list: byShop(inTrade(call)).map(([shid, shares]) => ({
        merchant: shopOf(shid).name,
        vip: buyers(shares).length,
        newVip: newOf(call, shares),
      })),
    }
  })
  on('vipNumber', call =>
    grouped(first(call), ({ purchase }) => purchase.hyid).map(([hyid, shares]) => ({
      hyid,
      name: tradeName(hyid),
      ...counts(call, shares),
    })),
  )
  on('industryDetails', call => {
    needs(call.data, 'keyWord')
    const shares = inTrade(call)
    // Totals are rounded from the raw sums, so they can differ by a cent from the rounded rows
    // added together.
    return {
      merchant: byShop(shares).length,
      price: round(spentOf(shares)),
      revenue: round(moneyOf(shares)),
      list: byShop(shares).map(([shid, own]) => ({
        shName: shopOf(shid).name,
        price: round(spentOf(own)),
        revenue: round(moneyOf(own)),
      })),
    }
  })
  on('merchantDetails', call =>
    grouped(first(call), ({ purchase }) => purchase.hyid).map(([hyid, shares]) => ({
      hyid,
      name: tradeName(hyid),
      merchant: byShop(shares).length,
      price: round(spentOf(shares)),
      revenue: round(moneyOf(shares)),
    })),
  )
  // A shop that sold through two promoters counts for each of them in the list but once at the
  // top.
  on('shangjiashouyiMX', call => {
    const shares = first(call)
    return {
      price: round(spentOf(shares)),
      merchant: byShop(shares).length,
      counts: round(moneyOf(shares)),
      list: grouped(shares, ({ promoter }) => promoter).map(([promoter, own]) => ({
        people: promoter.name,
        merchant: byShop(own).length,
        price: round(spentOf(own)),
        money: round(moneyOf(own)),
      })),
    }
  })
  on('personalProfitDetail', ({ data }) => {
    // Start and end are the same date, which limits the shares to one day. The promoter is found
    // by code, not by id.
    const shares = first({ data: { startTime: data.date, endTime: data.date } }).filter(
      ({ promoter }) => promoter.code === data.refereeId,
    )
    return {
      personalProfitStat: { ...sums(shares), merchantNum: byShop(shares).length },
      personalProfitDetail: byShop(shares).map(([shid, own]) => ({
        merchant: shopOf(shid).name,
        tradeName: tradeName(shopOf(shid).hyid),
        ...sums(own),
      })),
    }
  })

  // Runs from oldest to today: for 7 days the shifts go from -6 to 0.
  const days = (number: number) =>
    Array.from({ length: number }, (_, back) => shiftDays(today(), back + 1 - number))
  on('sevenCountVip', () =>
    days(7).map(day => {
      const call = { data: { startTime: day, endTime: day } }
      return {
        time: day.slice(5),
        vip: joinedIn(call).length,
        shouyi: round(moneyOf(first(call))),
      }
    }),
  )
  on('GetVipDetailed', () => {
    const shares = first({ data: {} })
    // Grouped from members rather than shares, so promoters without any sales appear too.
    return grouped(members(), ({ promoter }) => promoter).map(([id, brought]) => {
      const own = shares.filter(({ promoter }) => promoter.id === id)
      // Without a sale the date falls back to today. newDeveloped counts those who joined since 30
      // days ago, and profitAmount is text with two decimals, such as 12.50.
      return {
        people: promotion.find(id)!.name,
        ccno: promotion.find(id)!.code,
        date: own[0]?.purchase.time.slice(0, 10) ?? today(),
        developed: brought.length,
        newDeveloped: brought.filter(({ joined }) => joined >= shiftDays(today(), -30)).length,
        profitAmount: round(moneyOf(own)).toFixed(2),
      }
    })
  })
  // countVip ignores the period, newVip follows it.
  on('CountVip', call => ({ countVip: members().length, newVip: joinedIn(call).length }))
  on('CountRevenue', call => {
    const shares = first(call)
    // counts adds the eggs to the money at 100 to one: 12 in money and 250 eggs make 14.5. The
    // shares are copied before reversing, and the days are then met from oldest to newest.
    return {
      ...figures(shares),
      counts: round(moneyOf(shares) + eggsOf(shares) / 100),
      list: grouped([...shares].reverse(), ({ purchase }) => purchase.time.slice(0, 10)).map(
        ([time, own]) => ({
          time: time.slice(5),
          ...figures(own),
          counts: round(moneyOf(own) + eggsOf(own) / 100),
        }),
      ),
    }
  })
  on('GetCountMerchant', call => {
    // Only merchants with the status 通过 count.
    const known = merchantsOf(platform).merchants.filter(({ status }) => status === '通过')
    const isIn = within(call.data)
    // The daily number is worked out from today's total, one less for every three days back: with
    // 20 merchants the newest three days show 20, the next three 19. Counting starts at the newest
    // day inside the period, and the number never falls below 0.
    const list = days(30)
      .filter(isIn)
      .reverse()
      .map((day, back) => ({
        time: day.slice(5),
        number: Math.max(0, known.length - Math.floor(back / 3)),
      }))
    return { number: known.length, list }
  })
}
