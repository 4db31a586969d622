/*
 * Answers the lookups of a merchant directory: classes, their industries, operating states, and a
 * filtered, paged list of merchants. Classes and industries come from the merchant records, the
 * merchants themselves from the shop data. The merchant list reuses the industry lookup, which
 * limits it to the chosen class.
 */
import { type Platform, paged } from '../../platform'
import { merchantsOf } from '../../records/merchants'

/**
 * The position matters: callers send position plus one, so 2 selects the second state.
 */
const statuses = ['营业中', '休息中', '歇业中']

/** The merchants settled on the platform. */
export default function directory(platform: Platform) {
  const on: Platform['on'] = (path, handler) => platform.on(`storedealermanage/${path}`, handler)

  const { groups, openIndustries } = merchantsOf(platform)
  // The open industries are fetched at each call, so one that opens or closes later is reflected.
  // An unknown class gives an empty list.
  const industriesOf = (classificationId: unknown) =>
    openIndustries()
      .filter(({ group }) => group === Number(classificationId))
      .map(({ tradeId, name }) => ({ industryId: tradeId, industryName: name }))

  on('getvlmnewsflash', () => ({ content: '本周新入驻 12 家商户，生鲜类 21:00 截单' }))
  on('getallclassification', () =>
    groups.map(({ id, name }) => ({ classificationId: id, classificationName: name })),
  )
  on('getallindustry', ({ data }) => industriesOf(data.classificationId))
  on('getindustryclassification', () =>
    groups.map(({ id, name }) => ({
      industryClassificationId: id,
      industryClassificationName: name,
      industries: industriesOf(id),
    })),
  )
  on('getoperatingstatus', () => statuses.map((name, index) => ({ name, value: index + 1 })))

  on('getvlmmerchantinfos', ({ data }) => {
    const inClass = industriesOf(data.classificationId)
    // Gives undefined for an industry outside the chosen class, and the first filter below drops
    // those merchants.
    const industryOf = (hyid: number) =>
      inClass.find(({ industryId }) => industryId === hyid)?.industryName
    // The state is worked out from the place in the full list, before filtering, so a search does
    // not change it. Four in five get the first state; places 0, 5 and 10 get the first, third and
    // second. An operatingStatus outside 1 to 3 matches no merchant.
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
