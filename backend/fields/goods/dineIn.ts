/*
 * Registers the handlers for a restaurant's goods, its member price settings and its table menu.
 * Goods are read and changed through the shared records helper; price, setPrices and setRest serve
 * both adding and modifying. The product list notes in desks which merchant a member has open, and
 * the settings handlers later read it from there. The choice to price by hand and the dishes are
 * held in memory inside this function, separately for each platform it is called with.
 */
import { type Call, done, needs, type Platform, refuse } from '../../platform'
import { findSpec, idsOf, yuan } from '../../records/cart'
import { classTreeOf } from '../../records/classTree'
import { merchantsOf } from '../../records/merchants'
import type { Goods } from '../../records/shop'
import { supplierGoodsOf } from '../../records/supplierGoods'

/**
 * These two codes travel as sellType in both directions. When read back, only UNLIMITED is tested,
 * so any other value means limited stock.
 */
const UNLIMITED = 1683
const LIMITED = 1684

/** The dishes and goods of a restaurant: each has one spec. */
export default function dineIn(platform: Platform) {
  const { shop } = platform
  const records = supplierGoodsOf(platform)
  const tree = classTreeOf(platform)
  // Uses the first spec and turns its price for one unit into one for the whole spec. Goods
  // without a spec show 0.00.
  const price = (goods: Goods, kind: 'member' | 'original') => {
    const [spec] = records.specsOf(goods)
    return spec ? yuan(spec.prices[kind] * spec.units).toFixed(2) : '0.00'
  }
  const kind = (goods: Goods) => (records.of(goods).unlimited ? UNLIMITED : LIMITED)

  const ofClass = ({ data }: Call) =>
    records
      .own(data.merchantId)
      .filter(({ smallClass }) => !data.subCategoryId || smallClass === Number(data.subCategoryId))
  // The middle value is the id that travels. Sold-out goods also fall under a shelf state, so the
  // counts overlap.
  const states: [string, number | '', (goods: Goods) => boolean][] = [
    ['全部', '', () => true],
    ['上架', 1, goods => records.stateOf(goods) === 1],
    ['下架', 2, goods => records.stateOf(goods) === 2],
    ['已售罄', 3, goods => records.stockOf(goods) === 0],
  ]
  platform.on('eating/productStatusList', call =>
    states.map(([name, statusId, fits]) => ({
      name,
      statusId,
      num: ofClass(call).filter(fits).length,
    })),
  )
  platform.on('eating/productList', call => {
    shop.desks.set(call.member.memberId, Number(call.data.merchantId))
    // Compared as text, so 1 and "1" both match and a missing id equals the empty one of the first
    // entry. An id outside the table finds nothing, and reading its test would throw.
    const fits = states.find(([, id]) => String(id) === String(call.data.statusId ?? ''))![2]
    return ofClass(call)
      .filter(fits)
      .filter(({ name }) => name.includes(call.data.keyword ?? ''))
      .map(goods => ({
        cpmcId: String(goods.mcid),
        cphtId: records
          .specsOf(goods)
          .map(({ cphtid }) => cphtid)
          .join(),
        productName: goods.name,
        img: goods.img,
        norms: records.modelOf(goods).TEXT,
        status: records.stateOf(goods),
        onShelfTime: records.of(goods).onShelfTime,
        noVipPrice: price(goods, 'original'),
        vipPrice: price(goods, 'member'),
        sellType: kind(goods),
        stockNum: records.stockOf(goods),
      }))
  })
  platform.on('eating/delProduct', ({ data }) => {
    for (const goods of records.named(data.cpmcIds, data.merchantId)) records.remove(goods)
    return done('删除成功')
  })
  platform.on('offline/product/reserve/onOffShelf', ({ data }) => {
    // All ids are resolved before anything is shelved, so an unknown one is refused while the
    // others are still untouched.
    const specs = idsOf(data.cphtId).map(id => findSpec(shop, id)?.spec ?? refuse('没有这个商品'))
    return done(records.shelve(specs, Number(data.status) === 1))
  })

  platform.on('eating/productDetail', ({ data }) => {
    // Only the first id is looked up, though cphtId is echoed back as it was sent.
    const { goods } = findSpec(shop, idsOf(data.cphtId)[0] ?? 0) ?? refuse('没有这个商品')
    const file = records.of(goods)
    const bigId = goods.bigClass || goods.shid
    return {
      cphtId: data.cphtId,
      cpmcId: goods.mcid,
      productName: goods.name,
      norms: records.modelOf(goods).TEXT,
      img: goods.img,
      detailImgs: file.pictures.filter(({ paramType }) => paramType === 2),
      detailExplainImgs: file.pictures.filter(({ paramType }) => paramType === 3),
      description: file.productDescription,
      bigCategory: tree.nameOf(bigId),
      bigCategoryId: bigId,
      subCategory: tree.nameOf(goods.smallClass),
      subCategoryId: goods.smallClass,
      noVipPrice: price(goods, 'original'),
      vipPrice: price(goods, 'member'),
      sellType: kind(goods),
      stockNum: records.stockOf(goods),
      required: file.required,
    }
  })

  /** The member price that the merchant types, in place of one worked out from a settlement price. */
  function setPrices(goods: Goods, { vipPrice, noVipPrice }: Call['data']) {
    // Written as a negation so that missing or non-numeric prices, which become NaN, are refused
    // along with zero and negative ones.
    if (!(Number(vipPrice) > 0) || !(Number(noVipPrice) > 0)) refuse('价格必须大于0')
    for (const spec of records.specsOf(goods)) {
      // Turns the typed price of a whole spec into thousandths for one unit: 12 for a spec of 4
      // units becomes 3000. The parameter named yuan hides the imported function of that name
      // here.
      const perUnit = (yuan: unknown) => Math.round((Number(yuan) * 1000) / spec.units)
      // Must run before the new prices are set, because price reads the stored ones. An unchanged
      // member price keeps usual.
      if (Number(vipPrice) !== Number(price(goods, 'member'))) delete spec.usual
      spec.prices = {
        member: perUnit(vipPrice),
        original: perUnit(noVipPrice),
        purchase: perUnit(vipPrice),
      }
    }
  }
  function setRest(goods: Goods, { required, sellType, stockNum }: Call['data']) {
    // A missing or zero value is stored as 101.
    records.of(goods).required = Number(required) || 101
    records.setStock(goods, stockNum, Number(sellType) === UNLIMITED)
  }
  platform.on('eating/addNorms', ({ data }) => {
    const goods = records.find(data.cpmcid)
    // The price of 1 only lets the spec be created; setPrices replaces the prices right after, and
    // it needs the spec to be there. Of several units separated by commas, the first is taken.
    const spec = records.addSpec(goods, {
      ...data,
      danwei: String(data.danwei).split(',')[0],
      price: 1,
    })
    setPrices(goods, data)
    setRest(goods, data)
    goods.img = data.img ?? ''
    // Pictures are added to those already held, not put in their place.
    if (data.detailImg) records.addPicture(goods, 2, data.detailImg)
    if (data.detailExplainImg) records.addPicture(goods, 3, data.detailExplainImg)
    // The answer is the number of the new spec as text, not a success message.
    return String(spec.cphtid)
  })
  platform.on('eating/modifyProduct', ({ data }) => {
    needs(data, 'cphtId', 'bigCategory')
    const goods = records.find(data.cpmcId)
    // Only these four fields are passed on; prices and stock follow through their own functions.
    records.write(goods, {
      cpmc: data.productName,
      productDescription: data.description,
      img: data.img,
      xlid: data.subCategory,
    })
    setPrices(goods, data)
    setRest(goods, data)
    return done('修改成功')
  })

  // What members pay less: whether that is worked out for new goods, and by which tenths.
  const byHand = new Set<number>()
  const merchants = merchantsOf(platform)
  const discountOf = (id: unknown) => shop.shops.find(({ shid }) => shid === Number(id))?.discount
  // Accepts tenths or percent: up to 10 is taken as tenths, above that it is divided by 10, so 8.5
  // and 85 both mean 8.5 and are stored as 0.85. The tenths are returned so that the caller can
  // reprice with them.
  function setDiscount(id: unknown, typed: number) {
    const tenths = typed / (typed <= 10 ? 1 : 10)
    if (!(tenths > 0)) refuse('折扣不正确')
    if (!Number(id)) refuse('请先选择商户')
    const merchant = merchants.find(id)
    merchant.detail.discount = tenths / 10
    merchants.show(merchant)
    return tenths
  }
  /** The settings name no merchant: they are opened from its goods. */
  const merchantOf = ({ memberId, gysId }: Call['member']) => shop.desks.get(memberId) || gysId
  platform.on('eating/vipPriceParam', ({ data, member }) => {
    needs(data, 'tradeId')
    const merchant = merchantOf(member)
    // Being in byHand switches the automatic price off, so a merchant that was never set counts as
    // automatic.
    const automatic = byHand.has(merchant) ? 0 : 1
    return [
      { paramId: 30_034, flag: automatic, notes: '自动计算会员价(新建商品时)' },
      { paramId: 30_035, flag: String(discountOf(merchant) || 10), notes: '吃饭折扣' },
    ]
  })
  platform.on('eating/modifyVipPriceParam', ({ data, member }) => {
    const merchant = merchantOf(member)
    // Any paramId but 30034 is taken as the discount. For 30034 a flag of zero puts the merchant
    // into byHand and another number takes it out.
    if (Number(data.paramId) !== 30_034) setDiscount(merchant, Number(data.flag))
    else if (Number(data.flag)) byHand.delete(merchant)
    else byHand.add(merchant)
    return done('修改成功')
  })
  /** For all that the merchant sells by now, too. */
  platform.on('eating/modifyVipPriceParamNew', ({ data }) => {
    // The discount is checked first, so a refused one changes no prices. Each member price is
    // worked out from the original, not from the last member price, so repeating the call does not
    // lower it further: 5000 at 8.5 tenths gives 4250 each time.
    const tenths = setDiscount(data.merchantId, Number(data.discount))
    for (const { specs } of records.own(data.merchantId))
      for (const { prices } of specs) prices.member = Math.round((prices.original * tenths) / 10)
    return done('修改成功')
  })
  platform.on('eating/vipPriceParamNew', ({ data }) => {
    needs(data, 'merchantId')
    // An empty text tells that prices are set by hand; with no discount stored, 10 tenths stands
    // for the full price.
    return byHand.has(Number(data.merchantId)) ? '' : String(discountOf(data.merchantId) || 10)
  })

  // The menu that guests order from at the table.
  const dishes = new Map<number, Call['data']>()
  platform.on('eatingbusiness/saveDish', ({ data }) => {
    if (!data.dishName) refuse('请输入菜品名称')
    // The key is one more than the number of dishes held, so the first dish gets 1.
    dishes.set(dishes.size + 1, data)
    return done('新增成功')
  })
  platform.on('eatingbusiness/updateDish', ({ data }) => {
    if (!data.dishName) refuse('请输入菜品名称')
    // Sent fields are laid over the stored ones, so those left out keep their values.
    dishes.set(Number(data.dishID), { ...dishes.get(Number(data.dishID)), ...data })
    return done('修改成功')
  })
}
