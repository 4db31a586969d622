/*
 * Keeps the discount and promotion fee of each spec per merchant, and answers the calls that list
 * and set them. Offers come from two places: one for every spec on offer, added when first seen,
 * and a fixed set of resold goods made at the start. The lists filter what offers() returns, and
 * both setting calls pass their choice to change, which checks the terms and writes them into the
 * same objects. For a merchant's own goods it also writes the member price and fee into the spec
 * itself, so buyers feel it at once.
 */
import { round } from '@/common/amount'
import { needs, type Platform, refuse } from '../../platform'
import { idsOf, isOffered, yuan } from '../../records/cart'
import { smallClasses } from '../../records/goods'
import { merchantsOf } from '../../records/merchants'
import { merchantOf, timeText } from '../../records/orders'
import { priceTerms } from '../../records/priceTerms'
import { FEE, SECOND } from '../../records/promotion'
import type { Goods, Shop, Spec } from '../../records/shop'

interface Terms {
  /** What buyers pay of the price: 1 for all of it, 0.85 for 8.5折. */
  discount: number
  /**
   * A share from 0 to 1, so 0.05 stands for 5%.
   */
  promotionFee: number
  /**
   * With 100 the fee is paid; with 101 it counts as 0, though the number is kept.
   */
  feeFlag: 100 | 101
  /**
   * Empty until the terms are first set, which is also how default terms are told from a
   * merchant's own.
   */
  lastModify: string
}
/** One spec as one merchant sells it; several may sell goods of one name. */
interface Offer extends Terms {
  /**
   * The spec's own number where the goods' merchant sells it, and a number made up from spec and
   * merchant where another resells it.
   */
  cphtId: number
  /**
   * The merchant who sells, who need not be the one the goods belong to.
   */
  shid: number
  goods: Goods
  spec: Spec
}

/** What merchants take off their prices, and what they pay to those who promote their goods. */
export default function discounts(platform: Platform) {
  const { shop } = platform
  const merchants = merchantsOf(platform)
  const isThere = (shid: number) => merchants.merchants.some(one => one.merchantId === shid)
  // Worked out at each call, so a merchant who joins later is found.
  const sellers = () => shop.shops.filter(({ shid, hyid }) => hyid !== 10 && isThere(shid))
  const fresh = sellers().filter(({ hyid }) => hyid === 1)
  const offerOf = (goods: Goods, spec: Spec, shid: number, cphtId: number): Offer => ({
    cphtId,
    shid,
    goods,
    spec,
    discount: 1,
    promotionFee: FEE,
    feeFlag: 100,
    lastModify: '',
  })
  /** A discount counts from the original price, and never costs members more than they pay anyway. */
  const memberPrice = ({ spec: { usual, prices }, discount }: Offer) =>
    Math.min(usual || prices.member, Math.round(prices.original * discount))

  /** Two more merchants resell the first goods of each fresh one. */
  const resold = fresh.flatMap(({ shid }, place) =>
    shop.fresh
      .filter(goods => goods.shid === shid)
      .slice(0, 3)
      .flatMap(goods =>
        [1, 2].map(step => {
          // The remainder wraps round the list: of four merchants, the last has its goods resold
          // by the first and the second.
          const reseller = fresh[(place + step) % fresh.length]!.shid
          const [spec] = goods.specs
          // Spec 501 resold by merchant 2003 becomes 5012003. The numbers stay distinct as long as
          // merchant numbers are below 10,000.
          return offerOf(goods, spec!, reseller, spec!.cphtid * 10_000 + reseller)
        }),
      ),
  )
  // Keyed by spec number. An entry is never replaced once made, so terms that were set survive
  // every later look.
  const own = new Map<number, Offer>()
  /** Goods and merchants join while the platform runs: each has its terms from the first look on. */
  function offers() {
    for (const goods of shop.offered())
      for (const spec of goods.specs)
        if (!own.has(spec.cphtid))
          own.set(spec.cphtid, offerOf(goods, spec, goods.shid, spec.cphtid))
    return [...own.values(), ...resold]
  }
  // The shop writes its discount out of ten, so 8.5 goes out as 0.85.
  const termsOf = ({ shid, discount }: Shop) => ({
    discount: discount / 10,
    feeFlag: merchants.find(shid).feeFlag,
    promotion: merchants.feeOf(merchants.find(shid)),
  })

  // Prices are held by the smallest unit and shown for the whole spec, while the settlement price
  // is taken from the terms as it is.
  const pricesOf = (offer: Offer) => {
    const { goods, spec } = offer
    return {
      noVipPrice: round(yuan(spec.prices.original * spec.units)),
      vipPrice: round(yuan(memberPrice(offer) * spec.units)),
      settlePrice: priceTerms(platform).of(goods, spec).settlement,
    }
  }
  function change(changed: Offer[], { discount, promotionFee, feeFlag }: Record<string, unknown>) {
    // Both checks come before the loop, so bad terms change no offer at all. Text that is no
    // number fails the comparisons and is refused as well.
    if (!(Number(discount) > 0 && Number(discount) <= 1)) refuse('折扣有误')
    if (!(Number(promotionFee) >= 0 && Number(promotionFee) <= 1)) refuse('推广费有误')
    for (const offer of changed) {
      Object.assign(offer, {
        discount: Number(discount),
        promotionFee: Number(promotionFee),
        feeFlag: Number(feeFlag),
        lastModify: timeText(Date.now()),
      })
      // Its buyers pay it from now on.
      if (offer.goods.shid !== offer.shid) continue
      // Reached just for a merchant's own goods. A reseller's terms stay in the offer and do not
      // touch the spec, which belongs to someone else.
      const { spec } = offer
      // Saves the member price from before the first discount, and later discounts leave it alone.
      // With an original of 1000 and a member price of 900, a discount of 0.85 gives 850; going on
      // to 0.95 gives 900 again, the lower of 900 and 950.
      spec.usual ||= spec.prices.member
      spec.prices.member = memberPrice(offer)
      // Must follow the line that sets the member price. Dropped earlier, the saved price would be
      // lost and the discounted one would remain for good.
      if (offer.discount === 1) delete spec.usual
      spec.promotion = firstFee(offer)
    }
  }

  const on: Platform['on'] = (path, handler) => platform.on(`merchant/discount/${path}`, handler)
  on('merchantList', ({ data }) =>
    sellers()
      .filter(({ hyid }) => !data.tradeId || hyid === Number(data.tradeId))
      .filter(
        ({ shid }) =>
          !data.productName ||
          offers().some(offer => offer.shid === shid && offer.goods.name === data.productName),
      )
      .map(front => ({
        merchantId: front.shid,
        merchantName: front.name,
        ...termsOf(front),
      })),
  )
  on('discountStatus', ({ data }) => {
    needs(data, 'merchantId')
    return [
      { statusid: '', name: '全部' },
      { statusid: 1, name: '有折扣' },
      { statusid: 2, name: '无折扣' },
    ]
  })
  // Status 1 keeps offers with a discount below 1, status 2 those at full price, and an empty one
  // keeps both. Specs not on offer are left out.
  const wanted = ({ merchantId, status }: Record<string, unknown>) =>
    offers()
      .filter(({ shid, spec }) => shid === Number(merchantId) && isOffered(spec))
      .filter(({ discount }) => !status || (discount < 1 ? 1 : 2) === Number(status))
  on('subcategoryList', ({ data }) => {
    // Names from the shops' own classes come first, and the general class table fills in where
    // they have none.
    const names = new Map(
      shop.shops.flatMap(({ classes }) => classes.map(({ c1, B113 }) => [c1, B113] as const)),
    )
    const ids = new Set(wanted(data).map(({ goods }) => goods.smallClass))
    return [...ids].map(id => ({ subcategoryId: id, name: names.get(id) ?? smallClassName(id) }))
  })
  on('productList', ({ data }) => {
    const rows = wanted(data)
      .filter(({ goods }) => !data.subcategoryId || goods.smallClass === Number(data.subcategoryId))
      .filter(({ goods }) => goods.name.includes(data.keyword ?? ''))
    // 2 sorts downwards and anything else upwards. The discount always decides first; the fee
    // settles ties, and only when its order was sent.
    const by = (key: 'discount' | 'promotionFee', order: unknown) => (a: Offer, b: Offer) =>
      (Number(order) === 2 ? -1 : 1) * (a[key] - b[key])
    const byDiscount = by('discount', data.discountSort)
    const byFee = by('promotionFee', data.promotionSort)
    return rows
      .sort((a, b) => byDiscount(a, b) || (data.promotionSort ? byFee(a, b) : 0))
      .map(offer => ({
        cphtId: offer.cphtId,
        productName: offer.goods.name,
        norms: `${offer.spec.smsl}${offer.spec.smdw}`,
        discount: offer.discount,
        promotionFee: offer.promotionFee,
        feeFlag: offer.feeFlag,
        lastModify: offer.lastModify,
        ...pricesOf(offer),
      }))
  })
  on('modifyPromotionFee', ({ data }) => {
    if (!sellers().some(({ shid }) => shid === Number(data.merchantId))) refuse('没有这个商户')
    const merchant = merchants.find(data.merchantId)
    merchant.feeFlag = Number(data.feeFlag) === 101 ? 101 : 100
    // A discount left out keeps the old one, while 0 or text that is no number becomes 1, the full
    // price.
    if (data.discount !== undefined) merchant.detail.discount = Number(data.discount) || 1
    merchant.detail.hzfsz = Number(data.fee).toFixed(2)
    // Comes last, when flag, discount and fee are all in place.
    merchants.show(merchant)
  })
  on('batchSet', ({ data }) => {
    // Numbers that match no offer are passed over.
    const ids = idsOf(data.cphtIds)
    change(
      offers().filter(({ cphtId }) => ids.includes(cphtId)),
      data,
    )
  })
  on('singleSet', ({ data }) => {
    // Hides the outer merchants inside this handler. The goods are found by name, so one call can
    // set the same goods at several merchants.
    const merchants = idsOf(data.merchantIds)
    change(
      offers().filter(
        ({ shid, goods }) => merchants.includes(shid) && goods.name === data.productName,
      ),
      data,
    )
  })

  /** Which merchants have set up fees, and for which of their goods. */
  platform.on('cooperate/GetSetUpPromotionCount', ({ data }) =>
    merchantsOf(platform)
      .merchants.filter(({ merchantId }) => sellers().some(({ shid }) => shid === merchantId))
      .filter(({ detail }) => !data.shen || Number(detail.province_id) === Number(data.shen))
      .filter(({ detail }) => !data.shi || Number(detail.city_id) === Number(data.shi))
      .filter(({ detail }) => !data.xian || Number(detail.county_id) === Number(data.xian))
      .filter(({ detail }) => !data.hyid || Number(detail.tradeId) === Number(data.hyid))
      .filter(({ detail }) => detail.shjc.includes(data.merchantName))
      .sort((a, b) => (Number(data.type) === 2 ? -1 : 1) * a.submitted.localeCompare(b.submitted))
      .map(({ merchantId, submitted, detail }) => ({
        merchantId,
        merchantName: detail.shjc,
        tradeName: merchantsOf(platform).industries.find(
          ({ tradeId }) => tradeId === Number(detail.tradeId),
        )?.name,
        submitTime: submitted,
        counts: offers().filter(({ shid }) => shid === merchantId).length,
      })),
  )
  /** What a promoter gets, and whoever has brought them in. */
  const firstFee = ({ promotionFee, feeFlag }: Offer) => (feeFlag === 100 ? promotionFee : 0)
  // Four places keep a small share exact: 0.0125 shows as 1.25%, where two places would make it
  // 1%.
  const secondFee = (offer: Offer) => round(firstFee(offer) * SECOND, 4)
  const ofMerchant = (shid: unknown) => offers().filter(offer => offer.shid === Number(shid))
  platform.on('cooperate/GetShoppingDetails', ({ data }) => {
    // Rounding after the multiplication also clears what floating point leaves behind: 0.07 times
    // 100 would otherwise show as 7.000000000000001%.
    const rows = ofMerchant(data.shid)
      .filter(({ lastModify }) => !data.type || (lastModify ? 101 : 100) === Number(data.type))
      .map(offer => ({
        img: offer.goods.img,
        spName: offer.goods.name,
        gg: `${offer.spec.smsl}${offer.spec.smdw}`,
        ...pricesOf(offer),
        iszdy: offer.lastModify ? 100 : 101,
        type: offer.lastModify ? '自定义推广费' : '默认推广费',
        oneSale: `${round(firstFee(offer) * 100)}%`,
        twoSale: `${round(secondFee(offer) * 100)}%`,
      }))
    return Number(data.order) === 2 ? rows.reverse() : rows
  })
  // Falls back to merchant 2001 when none comes out of the call, and stops at thirty offers. Type
  // 448 answers the same fixed amounts for every row, any other type the offer's own shares.
  platform.on('cooperate/GetDistributionFees', ({ data, member }) =>
    ofMerchant(merchantOf(platform.shop, member, data.merchantId) || 2001)
      .slice(0, 30)
      .map(offer => ({
        cphtId: offer.cphtId,
        img: offer.goods.img,
        productName: offer.goods.name,
        norms: `${offer.spec.smsl}${offer.spec.smdw}`,
        ...pricesOf(offer),
        switchFlag: offer.feeFlag,
        ...(Number(data.type) === 448
          ? { promotionFeeType: '现金分配', promotionFeeTypeId: 39519, one: 1.5, two: 0.5 }
          : {
              promotionFeeType: '比例分配',
              promotionFeeTypeId: 39518,
              one: firstFee(offer),
              two: secondFee(offer),
            }),
      })),
  )
}

/**
 * A small class number is its big class with one more digit: 1234 is looked up among the small
 * classes of 123.
 */
const smallClassName = (id: number) =>
  smallClasses(Math.floor(id / 10)).find(one => one.id === id)?.text ?? '其他'
