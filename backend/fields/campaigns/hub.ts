/*
 * Shows buyers the promotions that are running, with one group of handlers for each kind. Most of
 * them share a path: entries joins the running campaigns of a type with goods, prices and the
 * member's cart, then the handler filters by class, cuts out a page and renames the fields for its
 * screen. Flash sales are also split by time slots, whose state follows the clock. Bundles and new
 * merchants come from stores of their own. The handlers mostly read; they write when a member has
 * looked at a type, wants a reminder or claims a coupon.
 */
import { round } from '@/common/amount'
import { shiftDays, today } from '@/common/period'
import { needs, type Platform, refuse } from '../../platform'
import {
  type Campaign,
  type CampaignType,
  campaignsOf,
  campaignTypes,
  FLASH_SALE,
  slots,
} from '../../records/campaigns'
import { priceOf, yuan } from '../../records/cart'
import { claim, couponsOf } from '../../records/coupons'
import { bigClasses } from '../../records/goods'
import { merchantsOf } from '../../records/merchants'
import { packages } from '../../records/packages'

/**
 * This and the next two are menu entries beyond the campaign types, so their names are written out
 * in the menu instead of being looked up.
 */
const COMMUNITY = 30196
const NEW_MERCHANTS = -6
const INVITE = -7

/**
 * The order here is the order in which the menu is sent, so the ids aren't sorted.
 */
const menu = [
  ...[
    30022, 30024, 30027, 30031, 30029, 30030, 30033, 30023, 30026, 30028, 30021, 30025, 30032,
  ].map(id => ({
    id,
    name: campaignTypes[id as CampaignType] as string,
  })),
  { id: COMMUNITY, name: '社区活动' },
  { id: NEW_MERCHANTS, name: '新商入驻' },
  { id: INVITE, name: '拉新有礼' },
]

/**
 * Keyed by the hyid of the goods. An hyid that isn't listed still gets its category in a flash
 * sale, but without a name.
 */
const industryNames: Record<number, string> = { 1: '生鲜', 2: '餐饮', 5: '百货', 6: '烘焙' }

/** The campaigns as buyers browse them, a section for each kind. */
export default function hub(platform: Platform) {
  const { shop } = platform
  const campaigns = campaignsOf(platform)
  const shopName = (shid: number) => shop.shops.find(one => one.shid === shid)?.name
  // Pages count from 1: page 2 of size 10 takes the rows 10 to 19. A page past the end is empty,
  // and so is the answer when either number is missing, because slice takes NaN as 0.
  const pageOf = <Row>(rows: Row[], { pageNum, pageSize }: Record<string, unknown>) =>
    rows.slice((Number(pageNum) - 1) * Number(pageSize), Number(pageNum) * Number(pageSize))

  // Who has looked at what.
  const seen = new Set<string>()
  // Member and type form one text key such as "12 30028", so a type sent as text matches the same
  // type given as a number. The set lives in memory and starts empty.
  const isSeen = (memberId: number, type: unknown) => seen.has(`${memberId} ${type}`)
  platform.on('activity/redpacket/list', () => menu)
  platform.on('activity/common/queryActivityState', ({ member }) =>
    [30028, 30033].map(activityType => ({
      activityType,
      state: isSeen(member.memberId, activityType) ? 1 : 0,
    })),
  )
  platform.on('activity/common/updateActivityStateByCheck', ({ data, member }) => {
    seen.add(`${member.memberId} ${data.activityType}`)
  })
  // The number of marked types that the member hasn't opened yet: 2 at first, 1 after one of them,
  // then 0.
  platform.on('activity/common/querybuttonActivityState', ({ member }) => ({
    hongdian: [30028, 30033].filter(type => !isSeen(member.memberId, type)).length,
  }))

  /** What the sections show of a promoted spec, each under its own names. */
  function entries(type: CampaignType, memberId: number) {
    // The campaign price is for the whole sold size, and each breaks it down to one unit: 12000
    // thousandths for 5 units give 2.4 yuan. sl is how many the member already has in the cart, 0
    // without a line. The handlers below rely on these conversions and don't repeat them.
    return campaigns.running(type).map(({ campaign, goods, spec }) => ({
      campaign,
      goods,
      spec,
      price: yuan(campaign.price),
      original: yuan(priceOf(spec, 'original')),
      size: `${spec.smsl}${spec.smdw}`,
      each: round(campaign.price / 1000 / spec.units, 3),
      sl:
        shop.cart.find(line => line.memberId === memberId && line.cphtid === spec.cphtid)
          ?.shuliang ?? 0,
      shjc: shopName(goods.shid),
    }))
  }
  type Entry = ReturnType<typeof entries>[number]
  // Makes a filter for one big class. A missing id becomes NaN and matches nothing, so the list is
  // then empty rather than unfiltered.
  const ofClass = (id: unknown) => (entry: Entry) => entry.goods.bigClass === Number(id)
  // Just the classes with something running in this type, in the fixed order of bigClasses, so no
  // tab opens on an empty list.
  const classesOf = (type: CampaignType) =>
    bigClasses.filter(({ id }) =>
      campaigns.running(type).some(({ goods }) => goods.bigClass === id),
    )

  // Flash sales start at fixed times of the day, with goods of every industry.
  const clock = () => new Date().toTimeString().slice(0, 5)
  const order = ['进行中', '未开始', '已结束']
  const slotState = (place: number) => {
    // Counts the slots begun so far today, which needs slots sorted by time and times padded like
    // "08:00". With slots at 08:00, 12:00 and 18:00, at 13:00 two have begun: the second runs, the
    // first is over and the third is to come.
    const begun = slots.filter(({ time }) => time <= clock()).length
    // The last one runs through the night.
    if (place === (begun || slots.length) - 1) return '进行中'
    return place < begun ? '已结束' : '未开始'
  }
  // The state depends on the place in slots, so it is worked out before sorting. The sort then
  // puts the running slot first and keeps the time order within each state.
  platform.on('activity/getTimeSlotList', () =>
    slots
      .map(({ id, time }, place) => ({
        timeSlotId: id,
        timeSlotName: time,
        status: slotState(place),
      }))
      .sort((one, other) => order.indexOf(one.status) - order.indexOf(other.status)),
  )
  const inSlot = (id: unknown, memberId: number) =>
    entries(FLASH_SALE, memberId).filter(({ campaign }) => campaign.slot === Number(id))
  // The industries that have goods in this slot, each once. They need the numeric compare, since a
  // plain sort would order them as text.
  platform.on('activity/getCategoryList', ({ data, member }) =>
    [...new Set(inSlot(data.timeSlotId, member.memberId).map(({ goods }) => goods.hyid))]
      .sort((one, other) => one - other)
      .map(hyid => ({ categoryId: hyid, category: industryNames[hyid] })),
  )
  // The beginTime sent here is what activityNotify expects back. A restrictNum of 0 means that
  // there is no limit for each buyer.
  platform.on('activity/getProductionList', ({ data, member }) =>
    inSlot(data.timeSlotId, member.memberId)
      .filter(({ goods }) => goods.hyid === Number(data.bigCateId))
      .map(({ campaign, goods, spec, price, original, size, sl, shjc }) => ({
        cphtId: spec.cphtid,
        mcid: goods.mcid,
        mcname: goods.name,
        img: goods.img,
        guige: size,
        price,
        yuanjia: original,
        restrictNum: campaign.most ?? 0,
        buhuo: spec.buhuo,
        sl,
        tradeId: goods.hyid,
        merchantId: goods.shid,
        shjc,
        activityId: campaign.hdid,
        beginTime: slots.find(({ id }) => id === campaign.slot)?.time,
      })),
  )
  platform.on('activity/activityNotify', ({ data, member }) => {
    const campaign = campaigns.find(data.activityId)
    const begins = slots.find(({ id }) => id === campaign.slot)?.time
    // The time from the call must be that of the campaign's slot, and it must still lie ahead
    // today. At the very minute of the start it is already too late for a reminder.
    if (begins !== data.beginTime || clock() >= begins!) refuse('活动已经开始')
    campaigns.remind(member.memberId, campaign, begins!)
  })

  platform.on('activity/sale/selectActivitySaleDl', ({ data }) => {
    needs(data, 'cityId', 'dlId', 'pageNum', 'pageSize')
    return classesOf(30027).map(({ id, text }) => ({ bigTypeId: id, bigTypeName: text }))
  })
  // The class is filtered before paging, so the page numbers count within one class. The same
  // holds for the other sections below.
  platform.on('activity/sale/selectActivitySaleList', ({ data, member }) =>
    pageOf(entries(30027, member.memberId).filter(ofClass(data.dlId)), data).map(entry => ({
      cpid: entry.goods.mcid,
      mcid: entry.goods.mcid,
      cphtid: entry.spec.cphtid,
      discounts: entry.campaign.discount,
      img: entry.goods.img,
      djname: '',
      cpmc: entry.goods.name,
      guige: entry.size,
      discountedPrice: entry.price,
      originalPrice: entry.original,
      shid: entry.goods.shid,
      shjc: entry.shjc,
      sl: entry.sl,
      buhuo: entry.spec.buhuo,
    })),
  )

  platform.on('activity/priceCut/selectActivityPriceCutDl', () =>
    classesOf(30024).map(({ id, text }) => ({ bigTypeId: id, bigTypeName: text })),
  )
  // Beside the price for the whole size, zxdj gives the one for a single unit and zxdw names that
  // unit.
  platform.on('activity/priceCut/selectActivityPriceCutList', ({ data, member }) =>
    pageOf(entries(30024, member.memberId).filter(ofClass(data.dlId)), data).map(entry => ({
      cpid: entry.goods.mcid,
      cphtid: entry.spec.cphtid,
      tupian: entry.goods.img,
      yuanjia: entry.original,
      tehuiPrice: entry.price,
      pinji: '',
      cpName: entry.goods.name,
      shuxing: '产地直供',
      shoumaiGuige: entry.size,
      shanghuJiancheng: entry.shjc,
      zxdj: entry.each,
      zxdw: entry.spec.zxdw,
      shid: entry.goods.shid,
      shoppingCarNum: entry.sl,
      buhuo: entry.spec.buhuo,
    })),
  )

  platform.on('activity/redpacket/jiyuanwebhearList', ({ data }) => {
    needs(data, 'cityId', 'dlId', 'pageNum', 'pageSize')
    // Here the classes are returned as they are, with id and text, while the other sections rename
    // them.
    return classesOf(30031)
  })
  platform.on('activity/redpacket/jiyuanwebList', ({ data, member }) => {
    needs(data, 'cityId')
    // cxj is sent as text, unlike the prices in the other sections.
    return pageOf(entries(30031, member.memberId).filter(ofClass(data.dlId)), data).map(entry => ({
      img: entry.goods.img,
      mcid: entry.goods.mcid,
      djname: '',
      mcname: entry.goods.name,
      ggvalue: '',
      smsl: entry.spec.smsl,
      smdw: entry.spec.smdw,
      cxj: String(entry.price),
      byf: 0,
      shid: entry.goods.shid,
      shjc: entry.shjc,
      cphtid: entry.spec.cphtid,
      sl: entry.sl,
      buhuo: entry.spec.buhuo,
    }))
  })

  // Dates compare as text, which is why a campaign keeps just the first ten characters. If today
  // is 2030-05-10, a shipping date of 05-15 stays, while 05-09 has passed and is shown as 05-12.
  const shipsOn = ({ ships = '' }: Campaign) => (ships >= today() ? ships : shiftDays(today(), 2))
  platform.on('activity/presaleSerProducts/selectActivitySaleDl', () =>
    classesOf(30029).map(({ id, text }) => ({ bigTypeId: id, bigTypeName: text })),
  )
  platform.on(
    'activity/presaleSerProducts/selectActivityPresaleSerProductsList',
    ({ data, member }) =>
      pageOf(entries(30029, member.memberId).filter(ofClass(data.dlId)), data).map(entry => ({
        img: entry.goods.img,
        mcid: entry.goods.mcid,
        cphtid: entry.spec.cphtid,
        cpmc: entry.goods.name,
        jieshao: '提前订，到货即送',
        smgg: entry.size,
        jine: entry.price,
        psrq: shipsOn(entry.campaign),
        shid: entry.goods.shid,
        shjc: entry.shjc,
        buhuo: entry.spec.buhuo,
      })),
  )

  platform.on('activity/hotProductSally/bigTypeList', ({ data }) => {
    needs(data, 'dlId', 'pageNum', 'pageSize')
    return classesOf(30030).map(({ id, text }) => ({ bigTypeId: id, bigTypeName: text }))
  })
  // number is how many others have to join the buyer: a group of 5 needs 4 more, and without a
  // group size it is taken as 2, so 1 more. The unit price is worked out from the original price,
  // not from the group price.
  platform.on('GroupActivity/selectGroupActivityProducts', ({ data, member }) => ({
    list: pageOf(entries(30030, member.memberId).filter(ofClass(data.bigTypeId)), data).map(
      entry => ({
        id: entry.goods.mcid,
        img: entry.goods.img,
        dlid: '',
        djname: '',
        mcname: entry.goods.name,
        ggvalue: '',
        smgg: entry.size,
        price: entry.original,
        zuixiaodanjia: round(entry.original / entry.spec.units, 3),
        zxdw: entry.spec.zxdw,
        hdj: entry.price,
        number: (entry.campaign.people ?? 2) - 1,
        n15069C1: entry.campaign.hdid,
        shid: entry.goods.shid,
        shjc: entry.shjc,
        list: [{ cphtid: entry.spec.cphtid }],
      }),
    ),
  }))

  const merchants = merchantsOf(platform)
  // Merchants whose application was approved, limited to those with tradeId 1. The filter gives a
  // new array, so callers may sort it without touching the store.
  const newMerchants = () =>
    merchants.merchants.filter(({ status, detail }) => status === '通过' && detail.tradeId === 1)
  platform.on('activity/newBusinessCheck/selectDlNums', () => {
    // Keeps repeated kinds, because they are counted below; the Set then names each once, in the
    // order of first appearance. A shop without a kind counts as 其他.
    const kinds = newMerchants().map(
      ({ merchantId }) => shop.shops.find(({ shid }) => shid === merchantId)?.kind || '其他',
    )
    return [...new Set(kinds)].map(bigTypeName => ({
      bigTypeName,
      nums: kinds.filter(kind => kind === bigTypeName).length,
    }))
  })
  platform.on('activity/newBusinessCheck/selectNewBusinessInformation', ({ data }) => {
    const joined = newMerchants().sort((one, other) => other.submitted.localeCompare(one.submitted))
    // The page is cut before goods are gathered, so that work is done just for the merchants
    // shown. Each shows up to 8 goods by their first spec, with a price of 0 when that spec has no
    // offer.
    return pageOf(joined, data).map(({ merchantId }) => ({
      shId: merchantId,
      shjc: shopName(merchantId),
      shjj: `${shopName(merchantId)}新入驻平台，欢迎选购。`,
      cpList: shop
        .offered(1)
        .filter(({ shid }) => shid === merchantId)
        .slice(0, 8)
        .map(({ mcid, img, name, specs: [spec] }) => ({
          cphtid: spec!.cphtid,
          cpId: mcid,
          img,
          cpName: name,
          jine: spec!.offer ? yuan(spec!.offer.price) : 0,
          yuanJia: yuan(priceOf(spec!, 'original')),
          gg: `${spec!.smsl}${spec!.smdw}`,
        })),
    }))
  })

  const held = platform.keep(packages)
  platform.on('activity/packageSection/list', ({ data }) => {
    // Read once, so all bundles are measured against the same moment. One shows from its start
    // until just before its end, and only while the store also calls it offered.
    const now = Date.now()
    const open = held.offers.filter(
      offer =>
        held.isOffered(offer) &&
        new Date(offer.startTime).getTime() <= now &&
        new Date(offer.endTime).getTime() > now,
    )
    return pageOf(open, data).map(offer => ({
      activityId: offer.activityId,
      merchantId: offer.merchantId,
      merchantName: shopName(offer.merchantId),
      name: offer.name,
      activityPrice: offer.price,
      originalPrice: offer.original,
      restrictNum: offer.most,
      productList: offer.goods.map(cphtid => {
        // A bundle holds just spec ids, so the goods are found through their specs. Both lookups
        // count on each spec of an open bundle still being in the shop.
        const goods = shop.goods.find(({ specs }) => specs.some(spec => spec.cphtid === cphtid))!
        const spec = goods.specs.find(one => one.cphtid === cphtid)!
        return { name: goods.name, img: goods.img, guige: `${spec.smsl}${spec.smdw}` }
      }),
    }))
  })

  // Campaign goods and coupons side by side, by type.
  platform.on('activity/common/activityPanel', ({ data, member }) => {
    const types = Object.keys(campaignTypes).map(Number) as CampaignType[]
    // Without a type the panel covers all of them with at most 6 goods each, and types without
    // goods are dropped. Asking for one type lifts that limit. The coupons aren't narrowed by the
    // type asked for.
    const asked = data.activityTypeId ? [Number(data.activityTypeId) as CampaignType] : types
    return {
      coupons: couponsOf(shop, member.memberId)
        .filter(({ type }) => type in campaignTypes && type !== 30021)
        .map(coupon => ({
          优惠券id: coupon.id,
          优惠金额: coupon.amount,
          活动类型名称: campaignTypes[coupon.type as CampaignType],
          活动名称: coupon.name,
          有效期: coupon.until,
          是否领取: coupon.claimed ? 100 : 101,
        })),
      goods: asked
        .map(type => ({
          title: campaignTypes[type],
          list: entries(type, member.memberId)
            .filter(({ goods }) => goods.hyid === 1)
            .slice(0, data.activityTypeId ? undefined : 6)
            .map(({ campaign, goods, spec, price, original, size, sl }) => ({
              cphtId: spec.cphtid,
              img: goods.img,
              hdtype: campaignTypes[type],
              cpname: goods.name,
              giuge: size,
              huodonjia: price,
              yuanjia: original,
              xiango: campaign.most ?? 0,
              sl,
            })),
        }))
        .filter(({ list }) => list.length),
    }
  })
  platform.on('activity/common/receiveCoupon', ({ data, member }) => {
    // Searches among the member's coupons instead of all in the shop, so the id of somebody else's
    // coupon is refused.
    const coupon =
      couponsOf(shop, member.memberId).find(({ id }) => id === Number(data.id)) ??
      refuse('优惠券已失效')
    // claim answers with the reason when it can't be done and with nothing when it worked, so the
    // reason is passed on as the refusal.
    const problem = claim(shop, coupon)
    if (problem) refuse(problem)
  })
}
