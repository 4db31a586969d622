import { storeCalls } from '@/common/requests'
import type { CampaignCardItem } from './records'
import type { BigType } from './useSection'

/*
 * Calls that the services' own documents do not name. Their paths follow those of the family they
 * belong to; the real ones replace them here.
 */

export const priceCutCategories = async () =>
  (await storeCalls.post<BigType[] | null>('/activity/priceCut/selectActivityPriceCutDl')).data

export interface PriceCutGoods {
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

export interface PanelCoupon {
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
