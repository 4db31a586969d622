import type { Amount } from '@/common/amount'
import { storeCalls } from '@/common/assumedServices'
import { toldApart } from '@/common/toldApart'
import { session } from '@/state/session'

/*
 * Calls that the services' own documents do not name. Their paths follow those of the family they
 * belong to; the real ones replace them here.
 */

type Id = string | number
interface Tier {
  startMoney: Amount
  money: Amount
}

/** What customers scan to pay at a merchant's. A merchant without a code may have a record all the same. */
export async function collectionCode() {
  const { data } = await storeCalls.get<{ shname?: string; bianma?: string | null } | null>(
    '/business/collectionCode',
    { shid: session.shid },
  )
  return data?.bianma ? { ...data, bianma: data.bianma } : null
}

/** Coupons that sales staff hand out together, and how the customers of each pool took them. */
export interface CouponPackage {
  couponPackageId: Id
  packageName: string
  totalNum: Amount
  /** 30171 runs, 30172 pauses. */
  status: Id
  customerPoolVo?: Record<string, Amount>[] | null
}
export const RUNNING = 30171
export const PAUSED = 30172

export async function couponPackages() {
  const { data } = await storeCalls.post<CouponPackage[] | null>('/store/couponPackageList')
  return toldApart(data ?? [], 'packageName', 'couponPackageId')
}
export const setPackageState = ({ couponPackageId }: CouponPackage, status: number) =>
  storeCalls.post('/store/couponPackageState', { couponPackageId, status })

/** A coupon within a package. */
export interface PackagedCoupon {
  code: Id
  couponRulesVoList?: Tier[] | null
  endTime: string
  productNum: Amount
}
export const packagedCoupons = async ({ couponPackageId }: CouponPackage) =>
  (
    await storeCalls.post<PackagedCoupon[] | null>('/store/couponPackageDetail', {
      couponPackageId,
    })
  ).data
export const addPackage = (packageName: string, coupons: readonly Id[]) =>
  storeCalls.post(
    '/store/couponPackageAdd',
    { packageName, n15246ids: coupons.join() },
    { once: packageName },
  )

/** A package for the shops of a region that ordered in a certain way. */
export interface PackageGroup {
  id: Id
  下单时间条件: string
  套餐名称: string
  券张数: Amount
  人数: Amount
  区域: string
  未抢人数: Amount
  faquanqk?: Record<string, Amount>[] | null
  建立时间: string
  建立人: string
  /** 100 runs, 101 pauses. */
  套餐状态: Id
}
export const packageGroups = async () =>
  (await storeCalls.post<PackageGroup[] | null>('/store/couponPackageGroupList')).data
export const setGroupState = ({ id }: PackageGroup, state: number) =>
  storeCalls.post('/store/couponPackageGroupState', { id, state })
export const deleteGroup = ({ id }: PackageGroup) =>
  storeCalls.post('/store/couponPackageGroupDelete', { id })
