import type { Amount } from '@/common/amount'
import { storeCalls, storeService } from '@/common/assumedServices'
import { session } from '@/state/session'
import type { Draft } from './checks'
import { type CampaignRow, formOf, type packageTotals } from './creation'
import type { CampaignCardItem, CampaignListRow } from './records'
import type { BigType } from './useSection'

/*
 * Calls that the services' own documents do not name. Their paths follow those of the family they
 * belong to; the real ones replace them here.
 */

export const priceCutCategories = async () =>
  (await storeCalls.post<BigType[] | null>('/activity/priceCut/selectActivityPriceCutDl')).data

interface PriceCutGoods {
  cpid: number
  cphtid: number
  tupian: string
  yuanjia: number
  tehuiPrice: number
  pinji?: string
  cpName: string
  shuxing?: string
  shoumaiGuige: string
  shanghuJiancheng: string
  zxdj: number
  zxdw: string
  shid: number
  shoppingCarNum: number
  buhuo: number
}
export const priceCutGoods = async (dlId: string | number, pageNum: number, pageSize: number) =>
  (
    await storeCalls.post<PriceCutGoods[] | null>('/activity/priceCut/selectActivityPriceCutList', {
      dlId,
      pageNum,
      pageSize,
    })
  ).data

interface PanelCoupon {
  优惠券id: number
  优惠金额: number | string
  活动类型名称?: string | number
  活动名称: string
  有效期: string
  /** 101 can be claimed, 100 is claimed. */
  是否领取: number | string
}

/** What runs now, of one type or of all: coupons to claim, and goods by type. */
export const campaignPanel = async (activityTypeId: string | number) =>
  (
    await storeCalls.post<{
      coupons: PanelCoupon[] | null
      goods: { title: string; list: CampaignCardItem[] }[] | null
    } | null>('/activity/common/activityPanel', { activityTypeId })
  ).data

export const claimCoupon = ({ 优惠券id: id }: PanelCoupon) =>
  storeCalls.post('/activity/common/receiveCoupon', { id })

/** Rows travel with the number of their spec in place of the whole record. */
const sentRow = ({ 商品, ...row }: CampaignRow) => ({
  ...row,
  cphtid: 商品?.item2.cphtid,
  shid: 商品?.item.shid,
})
/** Publishes a new campaign. */
export const post_add = (
  activityTypeId: string | number,
  { type, form, rows, invited }: Draft,
  duration: number | '',
  totals: ReturnType<typeof packageTotals>,
) => {
  const sent = formOf(type, form)
  return storeService.post(
    '/activity/common/addActivity',
    {
      merchantId: session.shid,
      activityTypeId,
      activityTypeName: type,
      ...sent,
      活动时长: duration,
      list: rows.map(sentRow),
      invited: invited.map(({ shanghu, list }) => ({
        merchantId: shanghu?.merchantId,
        list: list.map(sentRow),
      })),
      ...totals,
    },
    { once: sent.套餐名称 || type },
  )
}

/** A member gift pack as its form sends it. */
export interface StoredGiftPack {
  packName?: string
  noPrice?: Amount
  vipPrice?: Amount
  startTime?: string | null
  endTime?: string | null
  day?: number | string
  /** Pictures joined by ",". */
  activityPhoto?: string
}
export const storedGiftPack = async (packId: number) =>
  (await storeService.post<StoredGiftPack>('/GetVipPackDetail', { packId }, { needsData: true }))
    .data

/** The merchant's own campaigns; `state` is one of the service's words, or nothing for all. */
export const ownCampaigns = async (state: string, pageNum: number, pageSize: number) =>
  (
    await storeService.post<CampaignListRow[] | null>('/activity/eventDetails/selectHdList', {
      merchantId: session.shid,
      state,
      pageNum,
      pageSize,
    })
  ).data

/** Takes a goods out of a package: kind 1 an own one, 2 that of an invited merchant. */
export const removeFromPackage = (activityId: string, kind: 1 | 2, cphtid: number) =>
  storeService.post('/activity/packageSection/deleteProduct', { activityId, type: kind, cphtid })

export const savePackage = (activityId: string, list: { cphtid: number; price: number }[]) =>
  storeService.post('/activity/packageSection/updateProduct', { activityId, list })

interface InvitationAnswer {
  cphtid: number
  /** 30142 the asked price, 30143 the usual one, 30144 a price of one's own. */
  inviteProductStatus: number
  price?: number
}
export const answerInvitation = (activityId: string, list: InvitationAnswer[]) =>
  storeService.post('/activity/packageSection/inviteAnswer', {
    merchantId: session.shid,
    activityId,
    list,
  })
