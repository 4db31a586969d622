/*
 * Answers the catalogue calls: classes, searches, single goods with a run of prices, and the
 * sharing of goods. Paged lists by class go through ofClass and keyword searches through named;
 * both hand their goods to entry, which builds a row from specFields and the member's cart.
 * compared widens such a row with what reporting needs. Sharing calls check the goods or the
 * sharer, and bindSalesTeam records for whom later orders count.
 */
import { minus } from '@/common/amount'
import { body, type Call, needs, type Platform, paged, refuse } from '../../platform'
import type { Member } from '../../records/accounts'
import { buyerOf } from '../../records/buyers'
import { findSpec, priceOf, yuan } from '../../records/cart'
import { bigClasses, EVERYTHING, PURCHASE_END, smallClasses } from '../../records/goods'
import { promotionOf } from '../../records/promotion'
import type { Goods, Spec } from '../../records/shop'
import { storeGoodsOf } from '../../records/storeGoods'
import { supplierGoodsOf } from '../../records/supplierGoods'
import { reportable, specPrices } from './reportable'

/** Fresh goods by class. */
export default function ordering(platform: Platform) {
  const { shop } = platform

  platform.on('role/checkpointpermissioin', ({ member }) => member.account === 'restaurant')

  // Fresh goods have fixed big classes, each sent with PURCHASE_END; any other industry lists the
  // kinds of its shops, where the text serves as id, too.
  platform.on('web/daleinew', ({ data }) => {
    needs(data, 'cityid')
    return body({
      code: 200,
      msg: '',
      list: isFresh(data.hyid)
        ? bigClasses.map(row => ({ ...row, jhEndTime: PURCHASE_END }))
        : kindsOf(Number(data.hyid)).map(text => ({ id: text, text, img: '' })),
    })
  })
  platform.on('web/xiaolei', ({ data }) =>
    body({ code: 200, msg: '', list: smallClasses(Number(data.dlid)) }),
  )

  const kindsOf = (industry: number) => [
    ...new Set(
      supplierGoodsOf(platform)
        .shopsIn(industry)
        .flatMap(({ kind }) => kind || []),
    ),
  ]

  // A dlid or xlid that is missing sets no limit, and EVERYTHING matches whatever the big class.
  // wanted is applied before paging, so a filtered search still fills its pages.
  const ofClass = ({ data }: Call, wanted: (goods: Goods) => boolean = () => true) => {
    const found = shop
      .offered(1)
      .filter(
        ({ bigClass, smallClass }) =>
          (!data.dlid || [bigClass, EVERYTHING].includes(Number(data.dlid))) &&
          (!data.xlid || smallClass === Number(data.xlid)),
      )
      .filter(wanted)
    // total_num counts all matches before the page is cut. Page 2 with a pageSize of 10 takes
    // places 10 to 19.
    const start = (data.pageNum - 1) * data.pageSize
    return { total_num: found.length, found: found.slice(start, start + data.pageSize) }
  }
  for (const path of ['search/product/xlnew', 'search/product/list'])
    platform.on(path, call => {
      const { total_num, found } = ofClass(call)
      return { total_num, list: found.map(goods => entry(goods, call.member.memberId)) }
    })

  platform.on('search/product/sh', ({ data, member }) => ({
    list: shop
      .offered(1)
      .filter(
        ({ shid, smallClass }) => shid === Number(data.shid) && smallClass === Number(data.xlid),
      )
      .map(goods => entry(goods, member.memberId)),
  }))

  // A vlmid that is missing, zero or unreadable counts as 1. smgg is compared with amount and unit
  // run together, as 5 and 斤 make 5斤.
  const named = ({ data }: Call) => {
    const found = shop
      .offered(Number(data.vlmid) || 1)
      .filter(goods => supplierGoodsOf(platform).isFoundBy(goods, data.keyword))
      .filter(
        ({ specs }) => !data.smgg || specs.some(({ smsl, smdw }) => `${smsl}${smdw}` === data.smgg),
      )
      .filter(({ smallClass }) => !data.xlid || smallClass === Number(data.xlid))
    return paged(found, { pageNum: data.pageNum ?? 1, pageSize: data.pageSize })
  }
  /** Shops of other industries have classes of their own. */
  const ownClass = ({ shid, smallClass }: Goods) =>
    shop.shops.find(one => one.shid === shid)?.classes.find(({ c1 }) => c1 === smallClass)?.B113
  const search = (call: Call) => ({
    list: named(call).map(goods => ({
      ...entry(goods, call.member.memberId),
      ...(goods.hyid === 1 ? bigClassFields(goods) : { dlname: ownClass(goods) }),
    })),
  })
  platform.on('search/productkeynew', call => {
    needs(call.data, 'highlightFlag', 'sort')
    return search(call)
  })

  // The same for those who look for goods to report.
  const compared = (goods: Goods, memberId: number) => {
    const { list, mcid: id, ...row } = entry(goods, memberId)
    // list pairs with goods.specs by place, which holds because entry maps the specs in order.
    return {
      id,
      ...row,
      ...bigClassFields(goods),
      ...reportable(shop, goods),
      list: list.map((spec, place) => ({ ...spec, ...specPrices(goods.specs[place]!) })),
    }
  }
  // Asks whether the unit occurs in the text 件箱: 件 or 箱 is large, 斤 is not.
  const isLarge = ({ smdw }: Spec) => '件箱'.includes(smdw)
  platform.on('search/product/xl', call => {
    // 大规格 asks for a large spec, any other guige for one that is not; goods with both sizes pass
    // either way.
    const { guige, pinji } = call.data
    const { total_num, found } = ofClass(
      call,
      goods =>
        (!guige || goods.specs.some(spec => isLarge(spec) === (guige === '大规格'))) &&
        (!pinji || reportable(shop, goods).djname === pinji),
    )
    return { total_num, list: found.map(goods => compared(goods, call.member.memberId)) }
  })
  for (const path of ['search/productkey', 'search/product'])
    platform.on(path, call => ({
      list: named(call).map(goods => compared(goods, call.member.memberId)),
    }))
  platform.on('search/productnew', call => {
    needs(call.data, 'highlightFlag', 'sort')
    // Marks the first occurrence in the name; $& stands for the matched text. Goods found by
    // something other than their name keep it unchanged.
    return {
      list: search(call).list.map(row => ({
        ...row,
        mcname: row.mcname.replace(call.data.keyword, '<font color="red">$&</font>'),
      })),
    }
  })

  const picturesOf = (goods: Goods, kind: number) =>
    supplierGoodsOf(platform)
      .of(goods)
      .pictures.filter(({ paramType }) => paramType === kind)
      .map(({ img }) => img)
  /** What else a job says stands among its facts. */
  function openJob(id: unknown) {
    const records = supplierGoodsOf(platform)
    const goods = records.openJobs().find(({ mcid }) => mcid === Number(id))
    if (!goods) return undefined
    // In a job's record zdkc is the lower end of the salary and maxInventory the upper, so 8 and
    // 12 read 8K-12K.
    const { zdkc, productDescription, ...file } = records.of(goods)
    const job = file.job!
    return {
      goods,
      facts: [
        { name: '薪资', value: `${zdkc}K-${job.maxInventory}K` },
        { name: '标签', value: job.customTagMaps.map(tag => tag.customTagName).join('，') },
        { name: '职位描述', value: productDescription },
      ],
    }
  }
  platform.on('web/item', ({ data, member }) => {
    // A job brings its own facts and is labelled 公司 instead of 供应商; other goods must be on offer,
    // or the call is refused.
    const job = openJob(data.mcid)
    const goods =
      job?.goods ??
      shop.offered().find(({ mcid }) => mcid === Number(data.mcid)) ??
      refuse('商品已下架')
    const seller = shop.shops.find(({ shid }) => shid === goods.shid)!
    const isKept = shop.favourites.some(
      one => one.memberId === member.memberId && one.mcid === goods.mcid,
    )
    const result = {
      img: goods.img,
      productMainPictures: picturesOf(goods, 2),
      productDescriptionPictures: picturesOf(goods, 3),
      goodsList: entry(goods, member.memberId).list,
      productPropertyEntityList: [
        { name: job ? '公司' : '供应商', value: seller.name },
        ...(job?.facts ?? supplierGoodsOf(platform).factsOf(goods)),
      ],
      favorites: isKept ? 1 : 0,
      shid: seller.shid,
      shPhone: seller.phone,
    }
    return body({ code: 200, msg: '', result })
  })
  platform.on(
    'web/itemprice',
    ({ data }) => {
      // A store product's price is raised a thousandfold to match the scale of spec prices; an id
      // known to neither gives 0 throughout.
      const price =
        findSpec(shop, Number(data.cphtid))?.spec.prices.member ??
        (storeGoodsOf(platform).find(data.cphtid)?.member ?? 0) * 1000
      // Figures are computed, not recorded: the sine swings each price by up to 5 percent. A price
      // of 10000 stays 10000 for today, as sin 0 is 0, and becomes 10455 two days back.
      const list = Array.from({ length: 14 }, (_, day) => {
        const date = new Date(Date.now() - day * 86_400_000)
        const figure = (factor: number) =>
          yuan(Math.round(price * factor * (1 + Math.sin(day * factor) / 20)))
        return {
          riqi: date.toISOString().slice(0, 10).replaceAll('-', ''),
          vlmj: figure(1),
          mcj: figure(1.09),
          klj: figure(1.14),
          chsj: figure(1.21),
        }
      })
      return body({ code: 200, msg: '', list })
    },
    { open: true },
  )
  // Doubles as a guard: UserPromoteCountADD ignores the result and calls it for the refusal alone.
  const isShared = (cphtid: unknown) => findSpec(shop, Number(cphtid)) ?? refuse('没有这个商品')
  platform.on('offline/bindSalesTeam', ({ data, member: { memberId } }) => {
    const { cphtid } = isShared(data.cphtId).spec
    const sharer =
      platform.members.find(({ ccno }) => ccno === data.sharerId) ?? refuse('没有这个分享人')
    const { attributed, settle } = promotionOf(platform)
    // What was ordered before counts for whom it did.
    settle()
    // Keyed by spec and buyer, so a later sharer replaces an earlier one for the same spec.
    // Opening one's own link leaves the earlier sharer in place.
    if (sharer.memberId !== memberId) attributed.set(`${cphtid}:${memberId}`, sharer.memberId)
  })
  platform.on('promotion/UserPromoteCountADD', ({ data }) => {
    isShared(data.cphtid)
    if (!platform.members.some(one => one.dpVipId === Number(data.vipid))) refuse('没有这个分享人')
  })

  // Members who may recommend goods have a share id.
  const leaveOf = (member: Member) => {
    const { vipFlag } = buyerOf(shop, member.memberId)
    const vipId = vipFlag === 100 ? member.dpVipId : undefined
    return { appid: 'wx-demo', timestamp: 1, nonceStr: 'demo', sign: 'demo', vipId }
  }
  platform.on('web/getShareMsg1', ({ data, member }) =>
    data.url ? leaveOf(member) : refuse('没有这个页面'),
  )
  platform.on('web/getShareMsg', ({ data, member }) => {
    needs(data, 'id', 'url')
    return leaveOf(member)
  })

  function entry(goods: Goods, memberId: number) {
    const inCart = (spec: Spec) =>
      shop.cart.find(line => line.memberId === memberId && line.cphtid === spec.cphtid)?.shuliang
    const list = goods.specs.map(spec => ({
      ...specFields(goods, spec),
      sl: inCart(spec) ?? 0,
    }))
    // The first spec's fields also stand at the top of the row, so goods must have at least one
    // spec.
    return { ...list[0]!, list }
  }
}

const bigClassFields = ({ bigClass }: Goods) => ({
  dlname: bigClasses.find(({ id }) => id === bigClass)!.text,
  jhEndTime: PURCHASE_END,
})

/**
 * A missing hyid counts as fresh, just like 1 as text or number.
 */
const isFresh = (hyid: string) => ['', '1'].includes(String(hyid ?? ''))

/**
 * The fields named here and in the next line are taken out so that the spread below does not send
 * them; prices go out just as the yuan fields.
 */
function specFields({ mcid, shid, hyid, name, img }: Goods, { usual: _u, ...full }: Spec) {
  const { prices, units, offer: _o, channels: _c, stock: _s, promotion: _p, ...spec } = full
  const { original, purchase } = prices
  // whole is the price of the pack, member that of one unit in it: 25000 for 10 units makes 2500.
  const whole = priceOf(full, 'member')
  const member = whole / units
  const { byf } = specPrices(full)
  return {
    ...spec,
    ...(hyid === 1 && { byf, spjg: minus(yuan(whole), byf) }),
    mcid,
    shid,
    mcname: name,
    img,
    zxdj: yuan(Math.round(member)),
    ydvip: yuan(whole),
    ydvipmx: yuan(Math.round(member)),
    yuanjia: yuan(original * units),
    yuanjiamx: yuan(original),
    supplierPrice: yuan(purchase * units),
    supplierPriceDetail: yuan(purchase),
    zdcxjmx: spec.hdname ? yuan(Math.round(member)) : 0,
    zxcxjmx: 0,
  }
}
