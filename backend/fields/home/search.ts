/*
 * Searches shops and fresh goods by keyword and keeps count of popular search words. Two functions
 * do the matching, filtering and sorting, and the search routes differ in which lists they return,
 * under which names, and whether trade 1 is left out. Paging comes last, over the sorted list. The
 * word counts live in a map of this function and start from fixed values.
 */
import { type Platform, paged } from '../../platform'
import { yuan } from '../../records/cart'
import { isFree, kilometres } from '../../records/fronts'
import { supplierGoodsOf } from '../../records/supplierGoods'

// biome-ignore lint/suspicious/noExplicitAny: whatever the search page has sent.
type Asked = Record<string, any>

/**
 * Turns a list of words into objects with one field: 'a b' under name gives { name: 'a' } and {
 * name: 'b' }.
 */
const names = (field: string, list: string) => list.split(' ').map(name => ({ [field]: name }))

/** The search over everything on the platform. */
export default function search(platform: Platform) {
  const { shop } = platform
  const { isFoundBy } = supplierGoodsOf(platform)
  // The starting counts fall by 9 from 80 down to 17. While these stand unchanged, a new word
  // needs 18 searches to get into the first eight, since on a tie the older word stays ahead.
  const searched = new Map(
    ['鸡蛋', '西红柿', '桶装水', '牛肉', '土豆', '基围虾', '小炒黄牛肉', '抽纸'].map(
      (word, place) => [word, 80 - place * 9],
    ),
  )
  platform.on('allOrder/hotWord', () =>
    [...searched]
      .sort(([, one], [, other]) => other - one)
      .slice(0, 8)
      .map(([value]) => ({ value })),
  )
  platform.on('allOrder/addHotWord', ({ data: { keyword } }) => {
    // The whole text sent counts as one word; a new one starts at 1.
    searched.set(keyword, (searched.get(keyword) ?? 0) + 1)
  })
  platform.on('allOrder/fineFood', () =>
    names('name', '剁椒鱼头 小炒黄牛肉 牛肉粉 原味可颂 肉丝粉'),
  )
  platform.on('allOrder/freshFood', () =>
    names('cpName', '上海青 螺丝椒 甜玉米 土鸡蛋 莲藕 本地黄瓜'),
  )

  const merchants = ({ keyword, tradeId, sfby, latitude, longitude, ...sorts }: Asked) => {
    const from = { latitude: Number(latitude), longitude: Number(longitude) }
    // Fetched once and then divided among the shops, so it is not built again for each of them.
    const offered = shop.offered()
    // A shop matches by its name, kind or address, or through goods it offers. In the discount
    // sort a missing discount counts as 10, so 8.5 comes before it, and '2' turns the order round.
    // Without a latitude the distances are empty, count as 0 and leave the shops in their order.
    return shop.shops
      .filter(({ closed }) => !closed)
      .map(one => {
        const goods = offered.filter(({ shid }) => shid === one.shid)
        // The length test is needed because every is true for an empty list: a shop without goods
        // would otherwise count as free.
        return { ...one, goods, isFree: goods.length > 0 && goods.every(isFree) }
      })
      .filter(
        ({ name, kind, address, goods }) =>
          [name, kind, address].some(text => text.includes(keyword)) ||
          goods.some(one => isFoundBy(one, keyword)),
      )
      .filter(({ hyid }) => !tradeId || hyid === Number(tradeId))
      .filter(one => !sfby || one.isFree)
      .map(one => ({
        merchantId: one.shid,
        tradeId: one.hyid,
        name: one.name,
        img: one.img,
        bigCategory: one.kind,
        address: one.address,
        discount: one.discount || '',
        distance: latitude ? kilometres(from, one) : '',
        sfby: one.isFree ? 100 : 101,
      }))
      .sort((one, other) =>
        sorts.discountSort
          ? (Number(one.discount || 10) - Number(other.discount || 10)) *
            (sorts.discountSort === '2' ? -1 : 1)
          : Number(one.distance) - Number(other.distance),
      )
  }

  // These goods belong to trade 1, so asking for any other trade gives an empty list. Without
  // vipPriceSort the comparison is 0 and the order stays; '2' puts the highest price first.
  const fresh = ({ keyword, tradeId, sfby, vipPriceSort }: Asked) =>
    shop
      .offered(1)
      .filter(goods => isFoundBy(goods, keyword) && (!tradeId || Number(tradeId) === 1))
      .map(goods => {
        // The first size stands for the goods and must exist. Its prices are for one unit and are
        // multiplied by the units it holds.
        const [spec] = goods.specs
        return {
          cpId: goods.mcid,
          name: goods.name,
          img: goods.img,
          spec: `${spec!.smsl}${spec!.smdw}`,
          vipPrice: yuan(spec!.prices.member * spec!.units),
          price: yuan(spec!.prices.original * spec!.units),
          tradeId: 1,
          sfby: isFree(goods) ? 100 : 101,
        }
      })
      .filter(goods => !sfby || goods.sfby === 100)
      .sort((one, other) =>
        vipPriceSort ? (one.vipPrice - other.vipPrice) * (vipPriceSort === '2' ? -1 : 1) : 0,
      )

  platform.on('allOrder/search', ({ data }) => ({
    merchant: paged(merchants(data), data),
    product: paged(fresh(data), data),
  }))
  platform.on('allOrder/overallSearch', ({ data }) => ({
    merchant: paged(merchants(data), data),
    fresh: paged(fresh(data), data),
  }))
  platform.on('allOrder/freshSearch', ({ data }) => paged(fresh(data), data))
  platform.on('allOrder/merchantSearch', ({ data }) => paged(merchants(data), data))
  // Trade 1 is taken out before paging; doing it afterwards would leave gaps in the pages.
  platform.on('allOrder/goodsSearch', ({ data }) =>
    paged(
      merchants(data).filter(({ tradeId }) => tradeId !== 1),
      data,
    ),
  )
}
