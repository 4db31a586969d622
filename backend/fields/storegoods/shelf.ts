/*
 * Serves the screens on which staff and suppliers see what a self-service store sells, and on
 * which staff change limits, barcodes and discounts or print labels. Each handler reads or changes
 * the shared store goods records in place, and handlers that take an id go through one lookup that
 * refuses unknown ids, so later steps can count on a record. Staff and supplier lists run through
 * the same code under two route families. A discount passes through two calls: a request is kept
 * in a map local to this setup, and only its approval writes a sale onto the goods.
 */
import { divide, round } from '../../../src/common/amount'
import { type Call, done, needs, type Platform, paged, refuse } from '../../platform'
import { bigClasses, classCounts, smallClasses } from '../../records/goods'
import { goodsTermsOf } from '../../records/goodsTerms'
import { priceTerms } from '../../records/priceTerms'
import { printedLabelsOf } from '../../records/printedLabels'
import { OFF_SHELF, ON_SHELF, type StoreGoods, storeGoodsOf } from '../../records/storeGoods'
import { offlineStores } from '../../records/stores'

/** Filters of the shelf lists. */
const states = [
  { status: '全部', statusId: '', holds: () => true },
  { status: '已上架', statusId: '448', holds: ({ sjzt }: StoreGoods) => sjzt === ON_SHELF },
  { status: '已下架', statusId: '449', holds: ({ sjzt }: StoreGoods) => sjzt === OFF_SHELF },
]

/** What stands on the shelves of a self-service store, for its staff and for the suppliers. */
export default function shelf(platform: Platform) {
  const { shop } = platform
  const stores = storeGoodsOf(platform)
  const terms = goodsTermsOf(platform)
  const find = (id: unknown) => stores.find(id) ?? refuse('没有这个商品')
  const goodsOf = (one: StoreGoods) => stores.goodsOf(one)

  const row = (one: StoreGoods) => ({
    tydProductId: one.n000069,
    cphtid: one.cphtid,
    mcid: one.mcid,
    cpId: one.mcid,
    tydProductName: one.name,
    guige: one.spec,
    smdw: one.unit,
    ggSl: Number.parseFloat(one.spec),
    mdjg: one.member,
    mdsy: one.stock,
    kc1: one.stock,
    sjzt: one.sjzt,
    bhsx: one.bhsx,
    bhxx: one.bhxx,
    mrxg: one.mrxg,
    xgsl: one.mrxg,
    sfxg: one.mrxg ? 1 : -1,
    iszg: priceTerms(platform).ofSpec(one.cphtid).channels.stores,
    ischengzhong: one.weighed ? 100 : 101,
    barcode: terms.of(one).barcode,
  })

  /** The same lists, of all suppliers or of one. */
  function lists(family: string, storeKey: string, classKey: string) {
    // The store id comes under a different name in each family, with two common names as fallback.
    // When none is sent, Number gives NaN, which equals no store id, so the list is empty. Without
    // gysId the goods of all suppliers stay in.
    const at = ({ data }: Call) =>
      stores.all.filter(
        one =>
          one.storeId === Number(data[storeKey] ?? data.xqId ?? data.xqid) &&
          (!data.gysId || one.shid === Number(data.gysId)),
      )
    // A status that matches no entry falls back to the first one, which holds for all goods.
    const inState = ({ data }: Call) =>
      states.find(({ statusId }) => statusId === String(data.statusId ?? '')) ?? states[0]!
    const shown = (call: Call) => at(call).filter(inState(call).holds)

    // Counts over the unfiltered store, not over the chosen state, so that each tab keeps its
    // number whichever is open. The holds function is taken out because the answer carries data
    // only.
    platform.on(`${family}/productstatusandnum`, call =>
      states.map(({ holds, ...tab }) => ({ ...tab, num: at(call).filter(holds).length })),
    )
    platform.on(`${family}/selectdl`, call => classCounts(bigClasses, shown(call).map(goodsOf)))
    platform.on(`${family}/selectxl`, call =>
      classCounts(smallClasses(Number(call.data[classKey])), shown(call).map(goodsOf)),
    )
    // Filters run before paging, so pages are cut from the matches alone, and row is applied just
    // to what paging returns.
    platform.on(`${family}/sousuo`, call => {
      const { keyWord = '', dlid, xlid } = call.data
      return paged(
        shown(call)
          .filter(one => one.name.includes(keyWord))
          .filter(one => !dlid || goodsOf(one).bigClass === Number(dlid))
          .filter(one => !xlid || goodsOf(one).smallClass === Number(xlid)),
        call.data,
      ).map(row)
    })
  }
  // The two families spell their keys differently, down to the capital letters, so the names have
  // to be passed exactly.
  lists('experienceshopset', 'tydid', 'lbid')
  lists('experienceshopsupplier', 'tydId', 'lbId')

  platform.on('experienceshopset/xiangqing', ({ data }) => row(find(data.tydProductId)))
  platform.on('experienceshopset/batchSetting', ({ data }) => {
    for (const id of String(data.tydProductIds).split(','))
      Object.assign(find(id), {
        bhsx: Number(data.bhsx),
        bhxx: Number(data.bhxx),
        mrxg: Number(data.mrxg),
      })
  })
  platform.on('experienceshopset/deletebatch', ({ data }) => {
    // Accepts one id or a list of them. Removal goes by cphtid and does not look at the store,
    // unlike a lookup by tydProductId.
    const ids = [data.cphtIds].flat().map(Number)
    stores.remove(one => ids.includes(one.cphtid))
  })
  // A barcode may be shared by records with the same mcid but not across different ones. An empty
  // barcode never counts as taken, so it can be used to clear the field.
  platform.on('experienceshopset/setbarcode', ({ data }) => {
    const taken = stores.all.find(
      one =>
        data.barcode && one.mcid !== Number(data.mcid) && terms.of(one).barcode === data.barcode,
    )
    if (taken) refuse(`这个条码已用于${taken.name}`)
    for (const one of stores.everywhere(data.n15069)) terms.of(one).barcode = data.barcode
  })

  // A discount counts once somebody has approved it.
  const discounts = new Map<number, Call['data'] & { state: number }>()
  platform.on('business/addDazheShop', ({ data }) => {
    const one = find(data.n000069)
    // Written as a negation so that a price that is no number is refused too. With a usual price
    // of 10, a request for 9.9 passes while 10 and 0 are refused.
    if (!(Number(data.ghPrice) > 0 && Number(data.ghPrice) < one.usual)) refuse('折扣价格不正确')
    // Requests are never deleted, so size plus one gives the ids 1, 2, 3 without repeats. The
    // state comes after the spread, so a state sent by the caller cannot replace it.
    discounts.set(discounts.size + 1, { ...data, state: 30346 })
    return done('已提交，审核通过后生效')
  })
  const submission = (id: unknown) => discounts.get(Number(id)) ?? refuse('没有这个折扣申请')
  platform.on('business/dazheShopTijiaoDetail', ({ data }) => {
    const { n000069, dazhe, ghPrice, sdate, edate } = submission(data.id)
    const one = find(n000069)
    // mdjg must follow the spread: it replaces the member price from row with the usual one.
    return [{ ...row(one), mdjg: one.usual, dazhe, ghPrice, sdate, edate }]
  })
  platform.on('business/dazheShopShenhe', ({ data }) => {
    const asked = submission(data.id)
    // Only a request still in its first state can be decided, so a second decision cannot
    // overwrite an earlier one.
    if (asked.state !== 30346) refuse('已经审核过了')
    asked.state = Number(data.state)
    asked.remark = data.remark
    // Only this state puts the sale on the goods; any other outcome is kept on the request and
    // leaves the goods as they were.
    if (asked.state === 30347)
      find(asked.n000069).sale = {
        price: Number(asked.ghPrice),
        first: asked.sdate,
        last: asked.edate,
      }
  })
  // A map keeps the order of insertion, so reversing it puts the latest request first. Requests
  // whose goods have since been removed have no store id to compare and drop out at the filter,
  // which is why the later steps may take the goods as present.
  platform.on('business/dazheShopTijiaoList', ({ data }) =>
    [...discounts]
      .map(([id, { state, n000069, ghPrice, sdate, edate }]) => ({
        id,
        state,
        ghPrice,
        sdate,
        edate,
        one: stores.find(n000069),
      }))
      .filter(({ one }) => one?.storeId === Number(data.xqId))
      .reverse()
      .map(({ one, ...asked }) => ({
        ...asked,
        tydProductName: one!.name,
        guige: one!.spec,
        mdjg: one!.usual,
      })),
  )

  /** The share of the price that is paid, 0 without a discount. */
  function discountOf(one: StoreGoods) {
    // A member price of 8 against a usual price of 10 gives a share of 0.8 before rounding.
    if (one.member < one.usual) return round(divide(one.member, one.usual))
    // Goods without a lower member price still show 0.85 when their id leaves 5 after division by
    // 7: id 12 does, id 13 gives 0.
    return one.n000069 % 7 === 5 ? 0.85 : 0
  }

  // The body holds groups, each mapping an id to a number of labels. A group of {12: 2, 15: 1}
  // gives two labels for goods 12 and one for 15, and a number of 0 gives none.
  platform.on('offline/shelf/batchLabelPrint', ({ data }) =>
    (Object.values(data) as Record<string, number>[]).flatMap(asked =>
      Object.entries(asked).flatMap(([id, number]) => {
        const one = find(id)
        return Array.from({ length: number }, () => ({
          productName: one.name,
          norms: one.spec,
          vipPrice: one.member,
          noVipPrice: one.original,
          qrcode: `${one.n000069},${one.plu}`,
          n000069Id: one.n000069,
          merchant: one.supplier,
          storeName: offlineStores.find(({ offlineStoreId }) => offlineStoreId === one.storeId)!
            .offlineStoreName,
          cpbm: String(one.plu).padStart(4, '0'),
          weighFlag: one.weighed ? 100 : 101,
          plu: String(one.plu).padStart(3, '0'),
          discount: discountOf(one),
        }))
      }),
    ),
  )
  platform.on('IncreaseInventory/VegetableLabelsPrinting', ({ data }) => {
    needs(data, 'sl')
    const goods =
      shop.goods.find(({ mcid }) => mcid === Number(data.cpId)) ?? refuse('没有这个商品')
    // The entry is built from day and goods, so printing the same goods again for the same day
    // adds the same text.
    printedLabelsOf(platform).add(`crate ${data.rq} ${goods.mcid}`)
    // bm is the last three digits of the mcid with zeros kept: 12045 becomes 045.
    return {
      bm: String(goods.mcid % 1000).padStart(3, '0'),
      bz: '',
      cpName: goods.name,
      gg: `${data.ggSl}${goods.specs[0]!.smdw}`,
      mcid: goods.mcid,
      pj: '精选',
      rq: data.rq,
      sx: '',
      shName: shop.shops.find(({ shid }) => shid === goods.shid)?.name ?? '',
    }
  })
}
