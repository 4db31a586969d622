import { round, sum } from '@/common/amount'
import { dateText, shiftDays, today } from '@/common/period'
import type { Platform } from '../platform'
import { timeText } from './orders'
import { couponUse } from './till'

export const RUNNING = 30171

/** A package that was handed to the shops of a region, or to those that ordered in a certain way. */
export interface PackageGroup {
  id: number
  couponPackageId: number
  /** Contracts of the customers' shops. */
  htids: number[]
  下单时间条件: string
  区域: string
  /** What was issued of it, and used. */
  faquanqk: Record<string, number>[]
  建立时间: string
  建立人: string
  套餐状态: number
}

const issued = {
  发券金额: 540,
  发券数: 18,
  发券人数: 6,
  金额: 130,
  使用人数: 4,
  数量: 6,
  下单总额: 1820.5,
}
const nothing = Object.fromEntries(Object.keys(issued).map(name => [name, 0]))

function makeCouponPackages(platform: Platform) {
  const { shop } = platform
  const packages = [
    {
      couponPackageId: 9501,
      packageName: '新客三连券',
      status: RUNNING,
      /** The traffic coupons in it. */
      coupons: [10_201, 10_202, 10_203],
    },
  ]
  let groups: PackageGroup[] = [
    [4001, 4002, 4003, 4021, 4022, 4023],
    [4004, 4024, 4025],
  ].map((htids, place) => ({
    id: 9601 + place,
    couponPackageId: 9501,
    htids,
    下单时间条件: place ? '60 天以上没有下单' : '30 天内没有下单',
    区域: place ? '全部区域' : '岳麓区',
    faquanqk: [place ? nothing : issued],
    建立时间: dateText(shiftDays(today(), -5)),
    建立人: '彭宇',
    套餐状态: 100,
  }))

  return {
    packages,
    groups: () => groups,
    find: (id: unknown) => packages.find(one => one.couponPackageId === Number(id)),
    /** Neither the group nor its package is paused. */
    isRunning: ({ couponPackageId, 套餐状态 }: PackageGroup) =>
      套餐状态 === 100 &&
      packages.some(one => one.couponPackageId === couponPackageId && one.status === RUNNING),
    /** Each time a package is handed out, it makes a group of its own. */
    hand(couponPackageId: number, htids: number[], condition: string, region: string, by: string) {
      groups.unshift({
        id: 1 + Math.max(9600, ...groups.map(({ id }) => id)),
        couponPackageId,
        htids,
        下单时间条件: condition || '未设条件',
        区域: region,
        faquanqk: [nothing],
        建立时间: timeText(Date.now()),
        建立人: by,
        套餐状态: 100,
      })
    },
    /** What a group has got and used, together with what it had at the start. */
    issuedOf({ id, htids, faquanqk }: PackageGroup) {
      const given = shop.coupons.filter(({ issued }) => issued?.groupId === id)
      const used = given.filter(({ usedFor }) => usedFor)
      // One order may take several of them.
      const orders = new Map(used.map(one => [one.usedFor, couponUse(platform, one)?.paid]))
      const worth = (coupons: typeof given) => round(sum(coupons.map(({ amount }) => amount)))
      const buyers = (coupons: typeof given) => new Set(coupons.map(one => one.memberId)).size
      const figures: Record<string, number> = {
        发券金额: worth(given),
        发券数: given.length,
        发券人数: buyers(given),
        金额: worth(used),
        使用人数: buyers(used),
        数量: used.length,
        下单总额: round(sum([...orders.values()])),
      }
      const together = ([name, before]: [string, number]) => {
        const all = round(before + figures[name]!)
        // Whoever had some at the start may have got more.
        return [name, name.endsWith('人数') ? Math.min(all, htids.length) : all] as const
      }
      return faquanqk.map(before => Object.fromEntries(Object.entries(before).map(together)))
    },
    remove(group: PackageGroup) {
      groups = groups.filter(one => one !== group)
    },
  }
}

/** Coupons that go out together, and the customers that they are for. */
export const couponPackagesOf = (platform: Platform) => platform.keep(makeCouponPackages)
