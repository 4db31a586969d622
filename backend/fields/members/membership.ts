/*
 * Registers the handlers through which members see their membership, buy a card, pick the merchant
 * their code shows and get bound to a promoter. The handlers keep no state of their own: they read
 * and change records obtained from the platform. What one stores another reads, as with the
 * merchant chosen in GetMerchantZhong, which createVipCode then shows. Requests that fail a check
 * end in refuse, before anything is changed.
 */
import { money } from '@/common/amount'
import { shiftDays, today } from '@/common/period'
import { needs, type Platform, refuse } from '../../platform'
import { buyerOf } from '../../records/buyers'
import { cardOf, membershipCards, membershipsOf } from '../../records/memberships'
import { paymentsOf } from '../../records/payments'
import { promotionOf } from '../../records/promotion'
import { ridesOf } from '../../records/rides'
import { offlineStores } from '../../records/stores'

/** Memberships of the self-service stores, the codes that show them, and the cards that open them. */
export default function membership(platform: Platform) {
  const { shop, members } = platform
  const memberships = membershipsOf(platform)
  const promotion = promotionOf(platform)
  const payments = paymentsOf(platform)
  // Ids may arrive as text, hence the conversion. A missing id becomes NaN, which equals no store,
  // so the result is undefined and the caller picks the fallback.
  const storeOf = (id: unknown) =>
    offlineStores.find(({ offlineStoreId }) => offlineStoreId === Number(id))

  // Answers people without a membership too, with blanks in place of the dates. The expiry is
  // worked out afresh from the days left: 30 days give the date 30 days from today.
  platform.on('experienceshovip/memberinfo', ({ member }) => {
    const own = memberships.of(member)
    const referrer = promotion.promoterOf(member.memberId)
    const store = storeOf(own?.storeId)
    const { vipFlag, days } = buyerOf(shop, member.memberId)
    return {
      memberId: own ? member.memberId : '',
      dpVipId: member.dpVipId || '',
      memberFlag: vipFlag,
      expirationTime: own ? shiftDays(today(), days) : '',
      memberRemainingDays: own ? days : '',
      telePhone: member.phone,
      takeTaxiOrderId: ridesOf(platform).unpaid(member.memberId)?.orderNo ?? '',
      dpId: store?.offlineStoreId ?? '',
      dpName: store?.offlineStoreName ?? '',
      communityId: store?.communityId ?? '',
      communityName: store?.communityName ?? '',
      openAccountStoreId: store?.offlineStoreId ?? '',
      openAccountStoreName: store?.offlineStoreName ?? '',
      fjvipCode: referrer?.code ?? '',
      fjname: referrer?.name ?? '',
    }
  })

  const merchantOf = (shid: unknown) => shop.shops.find(one => one.shid === Number(shid))
  // The number is tenths of the price: 8 gives "会员8折", so 80% is paid. Zero or no discount gives
  // an empty text.
  const discountOf = (tenths = 0) => (tenths ? `会员${tenths}折` : '')
  platform.on('experienceshovip/createVipCode', ({ data }) => {
    // It need not be that of the caller.
    const member = members.find(({ memberId }) => memberId === Number(data.memberId))
    // Both ids must belong to one member. An unknown memberId leaves undefined, which differs from
    // any number, so this line refuses that case too.
    if (member?.dpVipId !== Number(data.dpVipId)) return refuse('没有这个会员')
    const merchant = merchantOf(memberships.of(member)?.shid)
    return {
      qrcodeId: memberships.codeOf(member),
      merchantId: merchant?.shid ?? -1,
      merchantName: merchant?.name ?? '',
      zhekou: discountOf(merchant?.discount),
      hyid: merchant?.hyid ?? 1,
    }
  })
  platform.on('promotion/GetMerchant', ({ data }) => {
    needs(data, 'vipId')
    return shop.shops
      .filter(({ discount }) => discount)
      .map(({ shid, name }) => ({ shid, shName: name }))
  })
  platform.on('promotion/GetMerchantZhong', ({ data, member }) => {
    const own = memberships.of(member) ?? refuse('您还没有开通会员')
    // The shop is looked up before the assignment happens, so an unknown shid leaves the earlier
    // choice in place.
    own.shid = merchantOf(data.shid)?.shid ?? refuse('没有这个商户')
  })

  platform.on('offline/updateVipPid', ({ data, member }) => {
    needs(data, 'qrcodeId', 'merchantId')
    if (Number(data.dpVipId) !== member.dpVipId) refuse('没有这个会员')
    const referrer = memberships.read(data.vipcode) ?? refuse('没有找到推广人')
    if (referrer === member) refuse('不能绑定自己')
    // A promoter is bound once: whoever has one already is refused, so a later code can't replace
    // the first.
    if (promotion.promoterOf(member.memberId)) refuse('已绑定推广人')
    promotion.bring(member.memberId, promotion.find(referrer.memberId)!)
  })

  platform.on('experienceshovip/membershipcard', ({ member: { memberId } }) => {
    const store = platform.chosenStores.get(memberId) ?? buyerOf(shop, memberId).storeId
    // Without a known store all cards are offered; a store that sells none gives an empty list.
    return !store || memberships.stores.has(store) ? membershipCards : []
  })
  platform.on('experienceshovip/memberships1', ({ data, member }) => {
    needs(data, 'dpId', 'reference', 'money', 'payType', 'telePhone')
    const card = cardOf(data.cardId) ?? refuse('没有这张会员卡')
    if (!data.communityId) refuse('请选择小区')
    // An unknown or missing tydId falls back to store 6001, which must still pass the next check.
    const store = storeOf(data.tydId)?.offlineStoreId ?? 6001
    if (!memberships.stores.has(store)) refuse('这家自助店不出售会员卡')
    // The price comes from the card's record, not from the money sent along.
    const { orderNo, amount } = payments.take('card', card.cardId, card.price, () =>
      memberships.open(member, store, card),
    )
    return { orderNo, orderMoney: money(amount) }
  })

  platform.on('experienceshovip/generateinviteqrcode', () => '🎫')
}
