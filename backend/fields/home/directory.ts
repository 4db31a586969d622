import { type Platform, paged } from '../../platform'

const classifications = [
  { id: 1, name: '食品生鲜', industries: { 1: '生鲜', 2: '餐饮', 70: '桶装水', 6: '烘焙' } },
  { id: 2, name: '生活服务', industries: { 4: '家政', 7: '鲜花', 8: '图文印刷', 5: '百货' } },
  { id: 3, name: '出行住宿', industries: { 3: '酒店' } },
].map(({ industries, ...classification }) => ({
  ...classification,
  industries: Object.entries(industries).map(([industryId, industryName]) => ({
    industryId: Number(industryId),
    industryName,
  })),
}))
const statuses = ['营业中', '休息中', '歇业中']

/** The merchants settled on the platform. */
export default function directory(platform: Platform) {
  const on: Platform['on'] = (path, handler) => platform.on(`storedealermanage/${path}`, handler)

  on('getvlmnewsflash', () => ({ content: '本周新入驻 12 家商户，生鲜类 21:00 截单' }))
  on('getallclassification', () =>
    classifications.map(({ id, name }) => ({ classificationId: id, classificationName: name })),
  )
  on(
    'getallindustry',
    ({ data }) =>
      classifications.find(({ id }) => id === Number(data.classificationId))?.industries,
  )
  on('getindustryclassification', () =>
    classifications.map(({ id, name, industries }) => ({
      industryClassificationId: id,
      industryClassificationName: name,
      industries,
    })),
  )
  on('getoperatingstatus', () => statuses.map((name, index) => ({ name, value: index + 1 })))

  on('getvlmmerchantinfos', ({ data }) => {
    const inClass = classifications.find(({ id }) => id === Number(data.classificationId))
    const industryOf = (hyid: number) =>
      inClass?.industries.find(({ industryId }) => industryId === hyid)?.industryName
    const lists = platform.shop.shops
      .map((shop, index) => ({
        merchantId: shop.shid,
        merchantName: shop.name,
        industryId: shop.hyid,
        industryName: industryOf(shop.hyid),
        address: shop.address,
        operatingStatus: statuses[index % 5 ? 0 : index % 3]!,
      }))
      .filter(({ industryName }) => industryName)
      .filter(({ industryId }) => !data.industryId || industryId === Number(data.industryId))
      .filter(({ operatingStatus }) => operatingStatus === statuses[data.operatingStatus - 1])
      .filter(({ merchantName }) => merchantName.includes(data.search))
    return { lists: paged(lists, data) }
  })
}
