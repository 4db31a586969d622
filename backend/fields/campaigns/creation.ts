/*
 * Lets merchants create promotions and follow how they go. The first handlers fill the choices of
 * the form, and addActivity turns the form into a bundle, a campaign with coupons for the buyers,
 * or one campaign for each promoted spec. Campaigns, bundles and gift packs live in three stores,
 * which the merchant's list merges into rows of one shape. The sales record takes its period from
 * the campaign that the same member opened last, so selectHdById has to be called before it.
 * Prices are stored in thousandths of a yuan and shown in yuan.
 */
import { divide, round } from '@/common/amount'
import { dateText } from '@/common/period'
import { spaced } from '@/common/spaced'
import { type Call, needs, type Platform, paged, refuse } from '../../platform'
import {
  type Campaign,
  type CampaignType,
  campaignsOf,
  campaignTypes,
  runs,
  slots,
  stateOf,
} from '../../records/campaigns'
import { findSpec, inStock, isOffered, priceOf, yuan } from '../../records/cart'
import { GIFT, grantCoupon, RED_PACKET, REDUCTION } from '../../records/coupons'
import { giftPacks } from '../../records/giftPacks'
import { bigClasses, smallClasses } from '../../records/goods'
import { mayActFor, merchantOf, paidFor, timeText } from '../../records/orders'
import { ASKED, type PackageGoods, packages } from '../../records/packages'
import type { Coupon } from '../../records/shop'

/**
 * Gift packs are kept apart from the campaigns, so this id is added by hand to the list of types
 * and to the rows of packs.
 */
const GIFT_PACK = 30197
/** Red packets whose amount is drawn. */
const RANDOM = 30040

/** What merchants promote: new campaigns, and those that they run. */
export default function creation(platform: Platform) {
  const { shop } = platform
  const campaigns = campaignsOf(platform)
  const packs = platform.keep(giftPacks)
  const bundles = platform.keep(packages)
  // Takes merchantId from the call, or shid when that is missing, and lets merchantOf decide for
  // whom the member acts. Handlers that create something use it, so nothing is stored without a
  // merchant.
  const merchantIn = ({ data, member }: Call) =>
    merchantOf(shop, member, data.merchantId ?? data.shid) || refuse('只有商户可以设置活动')

  platform.on('activity/common/activity_type_list', () => [
    ...Object.entries(campaignTypes).map(([id, name]) => ({
      activityTypeId: Number(id),
      activityTypeName: name,
    })),
    { activityTypeId: GIFT_PACK, activityTypeName: '会员礼包' },
  ])
  platform.on('activity/common/selectTimeSlot', () =>
    slots.map(({ id, time }) => ({ timeSlotId: id, timeSlotName: time })),
  )
  // The numbers are tenths of the price that remain to be paid: 8.5 means 85 percent. The ids
  // follow the places, from 1 for 9.5 to 7 for 5, so inserting a value shifts the ids behind it.
  platform.on('activity/common/selectDiscountRange', () =>
    [9.5, 9, 8.5, 8, 7, 6, 5].map((tenths, place) => ({
      discountRangeId: place + 1,
      discountRangeName: `${tenths}折`,
    })),
  )

  const sells = (merchantId: unknown) =>
    merchantId ? shop.offered().filter(({ shid }) => shid === Number(merchantId)) : shop.offered(1)
  // Offers just the classes in which there are goods to pick, so no choice leads to an empty list.
  platform.on('activity/common/bigTypeList', ({ data }) =>
    bigClasses
      .filter(({ id }) => sells(data.merchantId).some(({ bigClass }) => bigClass === id))
      .map(({ id, text }) => ({ bigTypeId: id, bigTypeName: text })),
  )
  platform.on('activity/common/smallTypeList', ({ data }) =>
    smallClasses(Number(data.bigTypeId))
      .filter(({ id }) => sells(data.merchantId).some(({ smallClass }) => smallClass === id))
      .map(({ id, text }) => ({ smallTypeId: id, smallTypeName: text })),
  )
  platform.on('activity/common/productList', ({ data }) => {
    needs(data, 'adventTimeText')
    const { keyword = '', bigTypeId, smallTypeId, sort } = data
    const found = sells(data.merchantId)
      .filter(({ name }) => name.includes(keyword))
      .filter(({ bigClass }) => !bigTypeId || bigClass === Number(bigTypeId))
      .filter(({ smallClass }) => !smallTypeId || smallClass === Number(smallTypeId))
    // Goods are ranked by the stock of their first spec alone: with 5 of the first and 100 of the
    // second they rank as 5.
    const stock = ({ specs }: (typeof found)[number]) => inStock(specs[0]!)
    // Sort 1 puts the largest stock first and sort 2 the smallest; other values keep the order as
    // found. It has to happen before paging, or each page would be sorted for itself.
    if (Number(sort) === 1) found.sort((one, other) => stock(other) - stock(one))
    if (Number(sort) === 2) found.sort((one, other) => stock(one) - stock(other))
    // The member price is held for one unit and the goods are sold by several: 2500 thousandths
    // times 4 units show as 10 yuan in smzj.
    return {
      list: paged(found, data).map(goods => ({
        shid: goods.shid,
        mcname: goods.name,
        img: goods.img,
        list: goods.specs.map(spec => ({
          cphtid: spec.cphtid,
          guige: `${spec.smsl}${spec.smdw}`,
          spjg: yuan(priceOf(spec, 'original')),
          smzj: yuan(spec.prices.member * spec.units),
          byf: 0,
          kucun: inStock(spec),
        })),
      })),
    }
  })

  // What each coupon has to bring along; offerCoupons fills in the rest, and other coupon fields
  // may be given to override its defaults.
  type Offered = Pick<Coupon, 'name' | 'amount' | 'threshold' | 'until'> & Partial<Coupon>
  /** Whoever buys can claim what a campaign offers. */
  function offerCoupons(
    campaign: Campaign,
    coupons: Offered[],
    packet?: (of: Offered) => Partial<Coupon>,
  ) {
    // Each buyer with a memberId gets each coupon, unclaimed. Later spreads win: the coupon
    // replaces the defaults and the packet replaces the coupon's name and amount. The packet is
    // worked out anew for each buyer, so random amounts differ between them. The end is cut to its
    // date, so "2030-05-01 23:59:59" becomes "2030-05-01".
    for (const { memberId } of shop.buyers.filter(one => one.memberId))
      for (const coupon of coupons)
        grantCoupon(shop, memberId, {
          type: campaign.type,
          merchantId: campaign.shid,
          tradeId: 1,
          notes: '全店可用',
          claimed: false,
          campaign,
          ...coupon,
          ...packet?.(coupon),
          until: coupon.until.slice(0, 10),
        })
  }
  /** What is in a red packet: so much for each use, as often as it lasts. */
  const packetOf =
    ({ 红包类型, 最低金额: least, 最高金额: most, 单个金额: whole }: Sent) =>
    ({ amount, threshold }: Offered) => {
      const random = Number(红包类型) === RANDOM
      // A random packet is worth something between the lowest and the highest amount. A fixed one
      // is worth its single amount, but at least one use of the rule.
      const worth = random
        ? round(Number(least) + Math.random() * (Number(most) - Number(least)))
        : Math.max(Number(whole), amount)
      // One use takes off no more than the packet is worth. A fixed packet of 20 with 5 off from
      // 50 can be used 4 times. A random one that drew 3 under the same rule takes off 3, once,
      // and is named accordingly.
      const less = Math.min(amount, worth)
      const name = `满${threshold}减${less}`
      return { name, random, amount: less, uses: Math.floor(divide(worth, less)) }
    }

  platform.on('activity/common/addActivity', call => {
    needs(call.data, 'yuanjia', 'huodongjia')
    const { data } = call
    const shid = merchantIn(call)
    const type = Number(data.activityTypeId) as CampaignType
    const [start, end] = data.活动时间
    const founder = call.member.uname
    const rows: Sent[] = data.list
    const shared = { type, shid, start, end, founder }
    // The cast above checks nothing at runtime. Comparing the sent name with the table turns away
    // a form whose name doesn't belong to its id.
    if (data.activityTypeName !== campaignTypes[type]) refuse('没有这类活动')
    // The length is worked out again from start and end, so the form can't show the merchant one
    // duration and store another.
    if (Number(data.活动时长) !== runs(start, end)) refuse('活动时长有误')
    // Goods of other merchants enter a bundle as ASKED, while the merchant's own need no consent
    // and have no status.
    const part = (row: Sent): PackageGoods => ({
      cphtid: Number(row.cphtid),
      shid: Number(row.shid),
      price: Number(row.价格),
      status: Number(row.shid) === shid ? undefined : ASKED,
    })
    // Bundles go to their own store and end here, without a campaign. The invited goods arrive
    // grouped, each group with its own list, and are flattened behind the merchant's rows.
    if (type === 30033) {
      const invited = (data.invited as Sent[]).flatMap(({ list }) => list as Sent[])
      const parts = [...rows, ...invited].map(part)
      bundles.add({ name: data.套餐名称, merchantId: shid, parts, startTime: start, endTime: end })
      return
    }
    if (type === REDUCTION || type === RED_PACKET) {
      // A red packet has its first rule in the form itself and further ones in the rows. Putting
      // it in front matters, since coupons[0] is the fallback for the worth.
      const rules = type === RED_PACKET ? [{ 满: data.满, 减: data.减 }, ...rows] : rows
      const until = data.券有效时间 || end
      const classes = [...bigClasses, ...smallClasses(Number(data.使用范围))]
      // A row without a range takes the small class of the form, or else its wider range. A range
      // with no known class is described as the whole shop. 满 100 and 减 10 give the name 满100减10.
      const coupons = rules.map(({ 满, 减, 使用范围 = data.商品品类 || data.使用范围 }) => ({
        notes: `${classes.find(({ id }) => id === Number(使用范围))?.text ?? '全店'}可用`,
        until,
        name: `满${满}减${减}`,
        amount: Number(减),
        threshold: Number(满),
        scope: Number(使用范围) || undefined,
      }))
      const worth = Number(data.单个金额 || data.最高金额) || coupons[0]!.amount
      const text = coupons.map(({ name }) => name).join('，')
      // All rules together make one campaign, and the Set names a class once even if several rules
      // share it. Without a number of packets there is one for each buyer.
      const [campaign] = campaigns.publish({
        ...shared,
        price: 0,
        worth,
        rules: text,
        scope: [...new Set(coupons.map(({ notes }) => notes))].join('，'),
        until,
        coupons: Number(data.券红包个数) || shop.buyers.length,
      })
      // Must follow publish, because the coupons hold on to the published campaign and are later
      // found by that very object.
      offerCoupons(campaign!, coupons, type === RED_PACKET ? packetOf(data) : undefined)
      return
    }
    // Without goods a discount is for all that the merchant sells.
    const everything = () =>
      sells(shid)
        .filter(({ bigClass }) => !data.使用范围 || bigClass === Number(data.使用范围))
        .filter(({ smallClass }) => !data.商品品类 || smallClass === Number(data.商品品类))
        .flatMap(({ specs }) => specs.map(({ cphtid }): Sent => ({ cphtid })))
    const promoted = rows.length ? rows : everything()
    if (!promoted.length) refuse('店内还没有商品')
    // All rows are checked while the arguments are built, before publish runs. One refused row
    // therefore leaves none of the others published.
    const published = campaigns.publish(
      ...promoted.map(row => {
        const found = findSpec(shop, Number(row.cphtid))
        // The spec must exist, belong to this merchant and be on offer; this also keeps merchants
        // from promoting goods of others.
        if (!found || found.goods.shid !== shid || !isOffered(found.spec)) refuse('商品已下架')
        const { spec } = found!
        const member = yuan(spec.prices.member * spec.units)
        const discount = type === 30027 ? Number(data.打折) : undefined
        // For 30027 the price follows from the member price: 40 yuan at 8.5 tenths make 34, stored
        // as 34000. Other types take the price from the row, or its total price, or 0.
        const price = discount ? (member * discount) / 10 : Number(row.价格 || row.活动总价 || 0)
        // Limits that are empty, zero or not a number become undefined, which stands for no limit.
        // The limit for each buyer also needs its switch to be on.
        return {
          ...shared,
          cphtid: spec.cphtid,
          price: round(price) * 1000,
          discount,
          most: row.开启限购 ? Number(row.每人限购) : undefined,
          total: Number(row.商品总量) || undefined,
          slot: Number(data.秒抢时间段) || undefined,
          people: Number(row.拼团人数) || undefined,
          ships: row.发货时间?.slice(0, 10),
          rules: type === GIFT ? `满${row.满}送` : undefined,
          coupons: Number(row.赠品总量) || undefined,
        }
      }),
    )
    if (type !== GIFT) return
    // Campaigns and rows are matched by place, so the published list has to keep the order in
    // which the rows were passed.
    for (const [place, campaign] of published.entries()) {
      const { 满, 过期时间: until } = rows[place]!
      const { cphtid } = campaign
      const { img, name } = findSpec(shop, cphtid!)!.goods
      // A gift takes nothing off the price, hence the amount of 0; its coupon carries the spec to
      // give away and the sum from which it is given.
      const gift = {
        name: `满${满}送${name}`,
        amount: 0,
        threshold: Number(满),
        img,
        cphtid,
        until,
      }
      offerCoupons(campaign, [gift])
    }
  })

  const goodsOf = ({ cphtid, rules }: Campaign) => {
    // Reductions and red packets have no spec. The empty object lets their goods fields come out
    // undefined instead of failing.
    const { goods, spec } = (cphtid && findSpec(shop, cphtid)) || {}
    return {
      cphtid,
      cpname: goods?.name,
      img: goods?.img,
      guige: spec && `${spec.smsl}${spec.smdw}`,
      usageRules: rules,
      yuanjia: spec && yuan(priceOf(spec, 'original')),
    }
  }
  const now = () => timeText(Date.now())
  // Compares times as text: the start belongs to the period, the end doesn't. A pack without an
  // end passes "9", which sorts behind a time starting with a year such as 2030 and so keeps the
  // pack running.
  const stateBetween = (start: string, end: string) => {
    if (now() < start) return '未开始'
    return now() < end ? '进行中' : '已结束'
  }
  platform.on('activity/eventDetails/selectHdList', call => {
    const { state } = call.data
    const own = merchantOf(shop, call.member, call.data.merchantId)
    // The rows come from three stores, so hd_type is needed to tell which of them an hdid belongs
    // to. A bundle shows the picture of its first part.
    const rows = [
      ...campaigns.all
        .filter(({ shid }) => shid === own)
        .map(campaign => ({
          ...goodsOf(campaign),
          hdid: campaign.hdid,
          hd_name: campaignTypes[campaign.type] as string,
          hd_type: campaign.type as number,
          startTime: campaign.start,
          endTime: campaign.end,
          huodonjia: yuan(campaign.price),
          state: stateOf(campaign),
        })),
      ...bundles.offers
        .filter(({ merchantId }) => merchantId === own)
        .map(offer => ({
          hdid: offer.activityId,
          activityId: offer.activityId,
          hd_type: 30033,
          hd_name: '套餐专区',
          startTime: offer.startTime,
          endTime: offer.endTime,
          cpname: offer.name,
          img: findSpec(shop, offer.parts[0]!.cphtid)!.goods.img,
          yuanjia: offer.original,
          huodonjia: offer.price,
          state: stateBetween(offer.startTime, offer.endTime),
        })),
      ...packs.packs
        .filter(({ shid }) => shid === own)
        .map(pack => ({
          hdid: pack.packId,
          hd_name: '会员礼包',
          hd_type: GIFT_PACK,
          startTime: pack.startTime,
          endTime: pack.endTime,
          cpname: `礼包·${pack.packName}`,
          img: pack.activityPhoto.split(',')[0],
          yuanjia: pack.noPrice,
          huodonjia: pack.vipPrice,
          state: stateBetween(pack.startTime, pack.endTime || '9'),
        })),
    ]
    // The state is filtered before paging so that pages are full. Latest starts come first, and
    // equal starts fall back to the higher id.
    return paged(
      rows
        .filter(row => !state || row.state === state)
        .sort(
          (one, other) => other.startTime.localeCompare(one.startTime) || other.hdid - one.hdid,
        ),
      call.data,
    )
  })
  /** The sales are asked by the goods alone: they are those of the campaign that the member looks at. */
  const looksAt = new Map<number, Campaign>()
  platform.on('activity/eventDetails/selectHdById', ({ data, member }) => {
    const campaign = campaigns.find(data.hdId)
    // Each member has one entry, and opening another campaign replaces it. The sales record below
    // then uses the new period.
    looksAt.set(member.memberId, campaign)
    return {
      ...goodsOf(campaign),
      hdlxId: campaign.type,
      hdlxName: campaignTypes[campaign.type],
      huodonjia: yuan(campaign.price),
      restrictNum: campaign.most,
    }
  })
  platform.on('activity/eventDetails/selectHdSjById', ({ data }) => {
    const campaign = campaigns.find(data.hdId)
    const { start, end } = campaign
    const facts = { startTime: start, endTime: end, duration: runs(start, end) }
    return { ...facts, state: stateOf(campaign) }
  })
  platform.on('activity/eventDetails/selectActivityRecord', ({ data, member }) => {
    const { start = '', end = '' } = looksAt.get(member.memberId) ?? {}
    // Counts what was sold of the spec within the period, both ends included, whether or not the
    // campaign price was paid. Orders that are unpaid, cancelled or refunded are left out, and an
    // order with several matching lines gives several rows.
    return shop.orders
      .filter(({ state }) => !['unpaid', 'cancelled', 'refunded'].includes(state))
      .filter(({ placed }) => start <= placed && placed <= end)
      .flatMap(order =>
        order.lines
          .filter(({ cphtid }) => cphtid === Number(data.cpId))
          .map(line => ({
            time: order.placed,
            buyer: platform.members.find(({ memberId }) => memberId === order.memberId)?.uname,
            num: line.shuliang,
            amount: paidFor(line),
          })),
      )
  })
  platform.on('events/jieshuhuodon', call => {
    const campaign = campaigns.find(call.data.hdids)
    if (campaign.type !== Number(call.data.hd_types)) refuse('没有这类活动')
    // Ownership is checked on the stored campaign, not on a merchant named in the call. The state
    // comes after it, so others don't learn whether the campaign has ended.
    if (!mayActFor(shop, call.member, campaign.shid)) refuse('这不是您的活动')
    if (stateOf(campaign) === '已结束') refuse('活动早已结束')
    campaigns.end(campaign)
  })

  platform.on('activity/eventDetails/redEnvelopeRecord', ({ data }) => {
    const campaign = campaigns.find(data.hdId)
    // Compared by identity, so a campaign must be changed in place; replacing it with a copy would
    // cut it off from its coupons.
    const coupons = shop.coupons.filter(coupon => coupon.campaign === campaign)
    // Whoever has a packet may use it several times.
    const owners = (some: Coupon[]) => new Set(some.map(({ memberId }) => memberId)).size
    const received = owners(coupons.filter(({ claimed }) => claimed))
    const used = owners(coupons.filter(({ usedFor }) => usedFor))
    // Counts people, not coupons: of 50 packets, 12 received and 5 used leave 38 unclaimed and 7
    // not used. More receivers than packets show 0 unclaimed instead of a negative number.
    return {
      individualAmount: campaign.worth,
      redEnvelopeTotalAmount: campaign.coupons,
      received,
      used,
      unclaimed: Math.max(0, (campaign.coupons ?? 0) - received),
      notUsed: received - used,
      expired: 0,
    }
  })
  platform.on('activity/eventDetails/selectRedEnvelopeVo', ({ data }) => {
    const campaign = campaigns.find(data.hdId)
    // The end shown is that of the coupons when they have their own, while the duration is that of
    // the campaign, so the two can differ.
    return {
      activityType: '普通红包',
      usageRules: spaced(campaign.rules, campaign.scope),
      claimRules: '每人一张',
      creationTime: campaign.created,
      duration: `${runs(campaign.start, campaign.end)}天`,
      endTime: campaign.until ?? campaign.end,
      startTime: campaign.start,
      founder: campaign.founder,
    }
  })

  // Saving and updating share these conversions. An update sets all of these fields, so one that
  // is left out falls back to its default instead of keeping its value. The owner and the packId
  // aren't among them and can't be changed this way.
  const packFields = (data: Sent) => ({
    packName: String(data.packName),
    activityPhoto: String(data.activityPhoto ?? ''),
    vipPrice: Number(data.vipPrice),
    noPrice: Number(data.noPrice),
    day: Number(data.day) || ('' as const),
    startTime: String(data.startTime ?? `${dateText(new Date())} 00:00:00`),
    endTime: String(data.endTime ?? ''),
  })
  const packOf = (id: unknown) =>
    packs.packs.find(({ packId }) => packId === Number(id)) ?? refuse('没有这个礼包')
  platform.on('saveVipPack', call => {
    needs(call.data, 'activityId')
    const packId = 1 + Math.max(...packs.packs.map(pack => pack.packId))
    // The merchant is looked up before unshift runs, so a refused call adds nothing. New packs go
    // to the front.
    packs.packs.unshift({ ...packFields(call.data), packId, shid: merchantIn(call) })
  })
  platform.on('UpdateGetVipPack', call => {
    needs(call.data, 'state')
    const pack = packOf(call.data.packId)
    if (!mayActFor(shop, call.member, pack.shid)) refuse('这不是您的礼包')
    Object.assign(pack, packFields(call.data))
  })
  platform.on('GetVipPackDetail', ({ data }) => packOf(data.packId))
}

// biome-ignore lint/suspicious/noExplicitAny: what the form of each campaign type sends.
type Sent = Record<string, any>
