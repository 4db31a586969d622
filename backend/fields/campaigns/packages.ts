/*
 * Answers the calls by which merchants run package offers and invite other merchants' goods into
 * them. The handlers share the offers in `held`: owners change theirs through `own`, and an
 * invited merchant's answer is written onto the very parts that the details and lists read.
 * Whether goods count as invited is worked out from the merchant ids each time, not stored. A part
 * waits as ASKED until it is answered, and may end as TAKEN_OUT.
 */
import { sum } from '@/common/amount'
import { type Call, needs, type Platform, paged, refuse } from '../../platform'
import { runs } from '../../records/campaigns'
import { findSpec, priceOf, yuan } from '../../records/cart'
import { mayActFor, merchantOf, timeText } from '../../records/orders'
import {
  AGREED,
  ASKED,
  type PackageGoods,
  type PackageOffer,
  packages,
  TAKEN_OUT,
} from '../../records/packages'

/**
 * Object.entries lists integer keys in ascending order, so the choices in inviteStatusList follow
 * the values of the constants, not the order written here.
 */
const statusNames: Record<number, string> = {
  [ASKED]: '待确认',
  [AGREED]: '已同意',
  [TAKEN_OUT]: '已取消',
}

/** Packages as their merchants manage them, and the invitations to take part in one. */
export default function campaignPackages(platform: Platform) {
  const { shop } = platform
  const held = platform.keep(packages)
  const shopName = (shid: number) => shop.shops.find(one => one.shid === shid)?.name ?? ''

  /** Of several goods: as long as one waits for its answer, all do. */
  const statusOf = (parts: PackageGoods[]) => {
    // The array sets the precedence: one ASKED among several AGREED parts gives ASKED, and
    // TAKEN_OUT shows only when nothing else is left. An empty list gives undefined, which
    // inviteList uses to drop an offer.
    const statuses = parts.map(({ status }) => status)
    return [ASKED, AGREED, TAKEN_OUT].find(status => statuses.includes(status as never))
  }
  const invitedParts = ({ parts, merchantId }: PackageOffer) =>
    parts.filter(({ shid }) => shid !== merchantId)

  // `findSpec` has to find the goods, as its result is used unchecked. The member price is held
  // per unit, so 2.5 with 4 units is 10 before `yuan`.
  const goodsFields = (part: PackageGoods) => {
    const { goods, spec } = findSpec(shop, part.cphtid)!
    return {
      cphtid: part.cphtid,
      img: goods.img,
      name: goods.name,
      specifications: `${spec.smsl}${spec.smdw}`,
      logisticsExpenses: 0,
      activityPrice: part.price,
      originalPrice: yuan(priceOf(spec, 'original')),
      memberPrice: yuan(spec.prices.member * spec.units),
      merchantName: shopName(part.shid),
      inviteStatus: part.status,
      inviteProductStatus: part.answer,
    }
  }
  platform.on('activity/packageSection/details', ({ data, member }) => {
    const offer = held.find(data.activityId)
    // The state comes from comparing texts, so offers must hold times in the format of `timeText`,
    // and that has to sort by time. The end itself is outside: once now equals endTime, the
    // package is over.
    const now = timeText(Date.now())
    const invited = invitedParts(offer)
    const merchant = merchantOf(shop, member, data.merchantId)
    // The Set names each invited merchant once, in order of first appearance, and inviteStatus
    // covers only the goods of the merchant who asks.
    return {
      activityId: offer.activityId,
      name: offer.name,
      startTime: offer.startTime,
      endTime: offer.endTime,
      state: now < offer.startTime ? '未开始' : now < offer.endTime ? '进行中' : '已结束',
      inviteStatus: statusOf(invited.filter(({ shid }) => shid === merchant)),
      productMasterList: offer.parts.filter(part => !invited.includes(part)).map(goodsFields),
      invitedList: [...new Set(invited.map(({ shid }) => shid))].map(shid => ({
        slaveMerchantId: shid,
        slaveMerchantName: shopName(shid),
        productSlaveList: invited.filter(part => part.shid === shid).map(goodsFields),
      })),
    }
  })
  platform.on('activity/packageSection/details/summary', ({ data }) => {
    const offer = held.find(data.activityId)
    // Only the first goods are counted, as they stand for the whole package: an order with 2 each
    // of three goods adds 2, not 6.
    const soldNum = sum(
      shop.orders.flatMap(({ lines, state }) =>
        (['unpaid', 'cancelled', 'refunded'].includes(state) ? [] : lines)
          .filter(
            ({ activityId, cphtid }) =>
              activityId === offer.activityId && cphtid === offer.goods[0],
          )
          .map(({ shuliang }) => shuliang),
      ),
    )
    return { price: offer.price, originalPrice: offer.original, soldNum }
  })

  // Every change by an owner goes through here first. The callers use the result at once, so
  // `refuse` must not return.
  const own = ({ data, member }: Call) => {
    const offer = held.find(data.activityId)
    return mayActFor(shop, member, offer.merchantId) ? offer : refuse('这不是您的套餐')
  }
  platform.on('activity/packageSection/end', call => {
    own(call).endTime = timeText(Date.now())
  })
  platform.on('activity/packageSection/deleteProduct', call => {
    const offer = own(call)
    const part = offer.parts.find(({ cphtid }) => cphtid === Number(call.data.cphtid))
    if (!part) refuse('商品已删除')
    // This has to come before both branches below, since marking and removing would each take away
    // the last goods.
    if (offer.goods.length === 1 && offer.goods[0] === part!.cphtid) refuse('套餐至少要有一种商品')
    // Type 2 keeps the part, so invitation lists can still show it as cancelled. Otherwise it
    // leaves the offer entirely.
    if (Number(call.data.type) === 2) part!.status = TAKEN_OUT
    else offer.parts = offer.parts.filter(one => one !== part)
  })
  platform.on('activity/packageSection/updateProduct', call => {
    const offer = own(call)
    // Prices of invited goods are skipped without an error, because those are settled in
    // inviteAnswer. The ids are compared unconverted, so the list must carry numbers.
    for (const { cphtid, price } of call.data.list as PackageGoods[]) {
      const part = offer.parts.find(one => one.cphtid === cphtid)
      if (part && part.shid === offer.merchantId) part.price = Number(price)
    }
  })

  const ME = 1
  platform.on('activity/packageSection/inviteStatusList', ({ data }) => {
    needs(data, 'inviteType')
    return [
      { inviteStatus: '', inviteStatusName: '全部' },
      ...Object.entries(statusNames).map(([id, name]) => ({
        inviteStatus: Number(id),
        inviteStatusName: name,
      })),
    ]
  })
  platform.on('activity/packageSection/inviteList', ({ data, member }) => {
    const toMe = Number(data.inviteType) === ME
    const merchant = merchantOf(shop, member, data.merchantId)
    const rows = held.offers.flatMap(offer => {
      if (!toMe && offer.merchantId !== merchant) return []
      const parts = invitedParts(offer).filter(({ shid }) => !toMe || shid === merchant)
      const inviteStatus = statusOf(parts)
      if (!inviteStatus) return []
      const { startTime, endTime } = offer
      return {
        activityId: offer.activityId,
        inviteMerchantId: parts.map(({ shid }) => shid).join(','),
        inviteMerchantName: parts.map(({ shid }) => shopName(shid)).join(','),
        masterMerchantName: shopName(offer.merchantId),
        inviteStatus,
        inviteStatusName: statusNames[inviteStatus],
        startTime,
        endTime,
        activityDuration: runs(startTime, endTime),
        inviteProductNum: parts.length,
      }
    })
    // Filtering comes before paging, so that pages are cut from matching rows only. The empty
    // status of the '全部' choice lets all rows through.
    return paged(
      rows.filter(row => !data.inviteStatus || row.inviteStatus === Number(data.inviteStatus)),
      data,
    )
  })
  platform.on('activity/packageSection/inviteAnswer', ({ data, member }) => {
    const offer = held.find(data.activityId)
    const merchant = merchantOf(shop, member, data.merchantId)
    for (const { cphtid, inviteProductStatus, price } of data.list) {
      const part = offer.parts.find(one => one.cphtid === cphtid && one.shid === merchant)
      // A part that is not found gives undefined here, so goods of another merchant are refused
      // just like an invitation already answered.
      if (part?.status !== ASKED) refuse('邀约已经答复')
      const { spec } = findSpec(shop, cphtid)!
      // The answer picks the price: 30143 takes the original one, 30144 the one sent, so '12.5' is
      // stored as 12.5. Other answers leave the price as it was.
      const prices: Record<number, number> = {
        30143: yuan(priceOf(spec, 'original')),
        30144: Number(price),
      }
      Object.assign(part!, {
        status: AGREED,
        answer: inviteProductStatus,
        price: prices[inviteProductStatus] ?? part!.price,
      })
    }
  })
}
