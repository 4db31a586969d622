/*
 * Turns the home page's fronts, except those with `hyid` 1, into shops and their goods. Both
 * functions join a front's own goods, filed under 招牌, with the extras in `more`, and derive class
 * numbers from the same order, so a goods' `smallClass` meets the shop's `c1`. For `hyid` 70 the
 * shop lists 招牌 alone, and its extras carry class numbers that it doesn't show.
 */
import { shops as fronts } from './recommended'
import type { Goods, Shop, Spec } from './shop'

const hours: Record<number, string> = {
  2201: '10:00-14:00 | 16:30-23:00',
  2202: '06:30-14:00',
  2204: '00:00-23:59',
}

/** What each shop sells beside the goods that the home page shows: class, picture, name, prices. */
const more: Record<number, [kind: string, img: string, name: string, vip: number, full: number][]> =
  {
    2201: [
      ['热菜', '🥬', '清炒时蔬', 18, 20],
      ['主食', '🍚', '柴火米饭', 3, 3],
      ['餐具', '🍵', '餐具茶位', 2, 2.5],
    ],
    2202: [
      ['米粉', '🍜', '红烧牛肉粉', 19, 22],
      ['小吃', '🥟', '手工煎饺', 12, 14],
      ['小吃', '🍡', '糖油粑粑', 7, 8],
      ['饮品', '🧋', '冰酸梅汤', 5.6, 6],
      ['餐具', '🍵', '餐具茶位', 2, 2.5],
    ],
    2203: [
      ['押金', '🪣', '空桶押金', 30, 30],
      ['服务', '🪜', '爬楼服务费', 2, 3],
    ],
    2206: [
      ['纸品', '🧻', '厨房纸 2 卷', 8.9, 10.9],
      ['洗护', '🧼', '洗手液 500ml', 9.9, 12.9],
    ],
  }

/** Goods that every order of the shop has to hold. */
export const mustOrder: Record<number, number> = { 2201: 22_014, 2202: 22_026 }

/** Goods that are sold only along with water, by the kind of surcharge. */
export const surcharges: Record<number, Record<string, number[]>> = {
  2203: { 空桶押金: [22_032], 爬楼服务: [22_033] },
}

const thousandths = (yuan: number) => Math.round(yuan * 1000)

export const industryShops = (): Shop[] =>
  fronts
    .filter(({ hyid }) => hyid !== 1)
    .map(({ shid, hyid, name, goods, ...place }) => ({
      ...place,
      shid,
      hyid,
      name,
      phone: `1390000${shid}`,
      businessHours: hours[shid] ?? '08:00-22:00',
      classes: [
        ...new Set(['招牌', ...(hyid === 70 ? [] : (more[shid] ?? []).map(([kind]) => kind))]),
      ].map((text, index) => ({ c1: shid * 10 + index, B113: text })),
    }))

export const industryGoods = (): Goods[] =>
  fronts
    .filter(({ hyid }) => hyid !== 1)
    .flatMap(({ shid, hyid, goods }) => {
      const extra = more[shid] ?? []
      // The set keeps the first place of each kind, so 小吃, which stands twice under 2202, is one
      // class.
      const kinds = [...new Set(['招牌', ...extra.map(([kind]) => kind)])]
      // The front's goods come first, so the extras' numbers depend on how many there are.
      // `mustOrder` and `surcharges` name extras by number: 22_014 is 餐具茶位 while 2201 has two
      // goods on its front.
      const rows = [
        ...goods.map(
          ({ name, img, vipPrice, price }) => ['招牌', img, name, vipPrice, price] as const,
        ),
        ...extra,
      ]
      return rows.map(([kind, img, name, vip, full], place): Goods => {
        // Leaves room for ten goods; an eleventh of 2201 would get 22020, the first number of
        // 2202.
        const mcid = shid * 10 + place
        const smallClass = shid * 10 + kinds.indexOf(kind)
        return {
          mcid,
          shid,
          hyid,
          bigClass: 0,
          smallClass,
          name,
          img,
          specs: specs(mcid, hyid, vip, full),
        }
      })
    })

const units: Record<number, string> = { 3: '间', 4: '次', 70: '桶' }

function specs(mcid: number, hyid: number, vip: number, full: number): Spec[] {
  const smdw = units[hyid] ?? '份'
  // Both bounds are exclusive, so the deposit at 30 and the stair fee at 2 are sold singly,
  // without a pack of five.
  const sizes = hyid === 70 && vip > 5 && vip < 30 ? [1, 5] : [1]
  return sizes.map((smsl, place) => ({
    cphtid: mcid * 10 + place,
    smsl,
    smdw,
    zxdw: smdw,
    units: smsl,
    prices: {
      member: thousandths(vip),
      original: thousandths(full),
      purchase: thousandths(vip),
    },
    buhuo: mcid === 22_025 ? 0 : mcid === 22_024 ? 3 : 99,
    hdname: '',
  }))
}
