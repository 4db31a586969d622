import { needs, type Platform, paged, refuse } from '../../platform'
import { frontOf } from '../../records/fronts'
import { giftPacks } from '../../records/giftPacks'
import { timeText } from '../../records/orders'

const entry = (hyid: number, name: string, imgsrc: string, components = '') => ({
  hyid,
  id: 500 + hyid,
  name,
  components,
  imgsrc,
  photo: imgsrc,
  px: hyid,
})

const categories = [
  {
    industryTypeName: '食品生鲜',
    industryTypeNameId: 1,
    img: '🧑‍🍳',
    list: [
      entry(1, '生鲜', '🥬', 'pinleityandian2'),
      entry(2, '餐饮', '🍜'),
      entry(70, '桶装水', '💧'),
      entry(5, '百货', '🧺'),
      entry(6, '烘焙', '🥐'),
      entry(9, '咖啡茶吧', '☕'),
      entry(10, '自助店', '🏪'),
    ],
  },
  {
    industryTypeName: '生活服务',
    industryTypeNameId: 39530,
    img: '🏡',
    list: [
      entry(67, '打车', '🚕'),
      entry(4, '家政', '🧹'),
      entry(3, '酒店', '🏨'),
      entry(17, '招聘', '💼'),
      entry(7, '鲜花', '💐'),
      entry(8, '图文印刷', '🖨️'),
    ],
  },
]

const topBar = categories.flatMap(({ list }) => list).filter(({ hyid }) => hyid !== 9)

export default function home(platform: Platform) {
  const { shop } = platform
  platform.on('offline/GetHanderAllIndustry', () => categories)
  let bar = topBar
  platform.on('queryTopBarDisplayOrNot', () => bar)
  platform.on('offline/sortIndustry', ({ data }) => {
    const order = String(data.hyids).split(',')
    const place = ({ hyid }: { hyid: number | string }) => order.indexOf(String(hyid))
    bar = [...bar].sort((one, other) => place(one) - place(other))
  })

  const adverts = [
    { merchantId: 2001, tradeId: 1, img: '🥬', img1: '🥬 叶菜当天采摘，21:00 前下单次日达' },
    { merchantId: 2203, tradeId: 70, img: '', img1: '💧 桶装水满 5 送 1，当天送到楼上' },
  ]
  const popupViewer = platform.member('member')
  platform.on('offline/advertisement/query', ({ member }) =>
    // One account's home opens with the popup; the others can be looked at without closing it.
    adverts.map(advert => (member === popupViewer ? advert : { ...advert, img: '' })),
  )
  platform.on('offline/advertisement/add', ({ data }) => {
    const merchantId = Number(data.merchantId)
    const found = shop.shops.find(({ shid }) => shid === merchantId) ?? refuse('没有这家商户')
    const advert = { merchantId, tradeId: found.hyid, img: data.img, img1: data.img1 }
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
