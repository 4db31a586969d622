/*
 * Answers the calls of a member's page, mainly favourites and suggestions taken from the shop's
 * goods and shops. The favourites are built once at set-up into three lists, which the search
 * filters and the removal cuts in place, so a removed one stays away. These lists are shared by
 * whoever calls.
 */
import { type Platform, refuse } from '../platform'

interface Favourite {
  favoriteId: number
  industryId: number
  merchantId: number
  merchantName: string
  productId?: number
  productName?: string
  img?: string
  price?: number
  distance: number
}

/** What a member's own page shows and keeps. */
export default function me(platform: Platform) {
  const { goods, shops } = platform.shop
  const shopNames = new Map(shops.map(({ shid, name }) => [shid, name]))
  // place is an index into goods and must exist there, up to 133 for the suggestions. Prices are
  // divided by 1000, so 12800 becomes 12.8.
  const ofGoods = (place: number): Favourite => {
    const { mcid, shid, hyid, name, img, specs } = goods[place]!
    return {
      favoriteId: 8000 + place,
      industryId: hyid,
      merchantId: shid,
      merchantName: shopNames.get(shid) ?? '',
      productId: mcid,
      productName: name,
      img,
      price: specs[0]!.prices.member / 1000,
      distance: 1.2 + place / 10,
    }
  }
  const ofShops = shops.slice(0, 3).map(
    ({ shid, hyid, name }, place): Favourite => ({
      favoriteId: 8900 + place,
      industryId: hyid,
      merchantId: shid,
      merchantName: name,
      img: '🏪',
      distance: 0.4 + place,
    }),
  )
  // tablIdx counts these lists from 1: shops, goods, and one that starts empty. The ids from 8000
  // and from 8900 do not overlap here, so removal can find a favourite without being told its
  // list.
  const kept = [ofShops, [3, 14, 40].map(ofGoods), []]

  platform.on('experienceshovip/createVipCode', ({ member }) => ({
    qrcodeId: `VC${member.memberId}X7`,
    merchantId: 6001,
    hyid: 1,
  }))
  platform.on('allOrder/getmineorder', () => ({ 1: 1, 2: 2 }))
  platform.on('mine/modifymypicture', ({ data, member }) => {
    member.avatarUrl = data.imgurl
  })

  platform.on('mine/searchfavorites', ({ data }) => {
    const rows = kept[data.tablIdx - 1]!.filter(
      ({ industryId }) => !data.inudstyId || industryId === Number(data.inudstyId),
    )
    return { favorites: Number(data.searchType) === 2 ? [...rows].reverse() : rows }
  })
  platform.on('mine/removefavoritestravil', ({ data }) => {
    const list = kept.find(rows => rows.some(({ favoriteId }) => favoriteId === Number(data.ids)))
    if (!list) return refuse('该收藏已移除')
    list.splice(
      list.findIndex(({ favoriteId }) => favoriteId === Number(data.ids)),
      1,
    )
  })
  platform.on('mine/guessyoulike', () => ({ guessLikes: [60, 75, 101, 133].map(ofGoods) }))
}
