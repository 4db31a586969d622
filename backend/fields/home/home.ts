/*
 * Serves the home page: the trades and their groups, adverts, gift packs and the shops to
 * recommend. The trades come from the merchants' records and are sorted in place there, so a new
 * order shows in both routes that list them. The adverts live in a list of this function and last
 * as long as it does. Packs and shops are filtered first and paged last, so that pages come out
 * full.
 */
import { needs, type Platform, paged, refuse } from '../../platform'
import { frontOf } from '../../records/fronts'
import { giftPacks } from '../../records/giftPacks'
import { merchantsOf } from '../../records/merchants'
import { timeText } from '../../records/orders'

export default function home(platform: Platform) {
  const { shop } = platform
  const { industries, groups } = merchantsOf(platform)
  // A function and not a list, so that each request sees the present order and images. The place
  // in the list becomes px.
  const entries = () =>
    industries.map(({ tradeId, name, img, group }, px) => ({
      hyid: tradeId,
      id: 500 + tradeId,
      name,
      components: tradeId === 1 ? 'pinleityandian2' : '',
      imgsrc: img,
      photo: img,
      px,
      group,
    }))
  platform.on('offline/GetHanderAllIndustry', () =>
    groups.map(({ id, name, img }) => ({
      industryTypeName: name,
      industryTypeNameId: id,
      img,
      list: entries().filter(({ group }) => group === id),
    })),
  )
  platform.on('queryTopBarDisplayOrNot', entries)
  platform.on('offline/sortIndustry', ({ data }) => {
    const order = String(data.hyids).split(',')
    // A trade that is not in hyids gets -1 and moves to the front. With '70,1' sent, trades 1, 5
    // and 70 end up as 5, 70, 1.
    const place = ({ tradeId }: { tradeId: number }) => order.indexOf(String(tradeId))
    industries.sort((one, other) => place(one) - place(other))
  })

  const adverts = [
    { merchantId: 2001, tradeId: 1, img: '🥬', img1: '🥬 叶菜当天采摘，21:00 前下单次日达' },
    { merchantId: 2203, tradeId: 70, img: '', img1: '💧 桶装水当天送到楼上' },
  ]
  // Kept by reference: once another advert replaces this one, the comparison below fails and the
  // new image goes to everyone.
  const [sample] = adverts
  const popupViewer = platform.member('member')
  platform.on('offline/advertisement/query', ({ member }) =>
    // One account's home opens with the sample popup; the others can be looked at without closing it.
    adverts.map(advert =>
      advert === sample && member !== popupViewer ? { ...advert, img: '' } : advert,
    ),
  )
  platform.on('offline/advertisement/add', ({ data }) => {
    const merchantId = Number(data.merchantId)
    const found = shop.shops.find(({ shid }) => shid === merchantId) ?? refuse('没有这家商户')
    const advert = { merchantId, tradeId: found.hyid, img: data.img, img1: data.img1 }
    // A merchant has one advert at most. A known merchant's advert is replaced where it stands;
    // otherwise splice starts at the end, removes nothing and appends.
    const place = adverts.findIndex(other => other.merchantId === merchantId)
    adverts.splice(place < 0 ? adverts.length : place, 1, advert)
  })
  platform.on('activity/common/merchantList', ({ data, member }) =>
    shop.shops
      // Nobody invites themselves.
      .filter(({ shid, name }) => shid !== member.gysId && name.includes(data.keyword ?? ''))
      .map(({ shid, name }) => ({ merchantId: shid, merchantName: name })),
  )

  platform.on('GetVipPack', ({ data }) => {
    needs(data, 'hyid', 'activityId', 'shid')
    const now = timeText(Date.now())
    // Times are compared as text, so the packs must use the same form as timeText. The start
    // belongs to the period, the end does not, and a pack without an end stays open.
    const open = platform
      .keep(giftPacks)
      .packs.filter(({ startTime, endTime }) => startTime <= now && (!endTime || now < endTime))
    return paged(open, data).map(({ packId, packName, activityPhoto, vipPrice, noPrice, day }) => ({
      packId,
      packName,
      activityPhoto,
      vipPrice,
      noPrice,
      day,
    }))
  })

  platform.on('ShoppingRecommend/GetNewShouYe', ({ data }) => {
    const { hyid, longitude, latitude } = data
    // Without a longitude no starting point is passed on. Shops that come back without a distance
    // count as 0 in the sort, and equal ones keep their order.
    const from = longitude && { longitude: Number(longitude), latitude: Number(latitude) }
    return paged(
      shop.shops
        .filter(one => !hyid || one.hyid === Number(hyid))
        .map(one => frontOf(shop, one, from || undefined))
        .filter(({ list }) => list.length)
        .sort((one, other) => (one.distance ?? 0) - (other.distance ?? 0)),
      data,
    )
  })
}
