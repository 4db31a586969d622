import { openTaxi, TAXI } from '@/common/industries'
import { openPage } from '@/common/navigation'

/** `cphtid` is the size that was tapped. */
export const openFreshGoods = (mcid: string | number, cphtid?: number) =>
  openPage('/pages/index/shangpinxiangqing', { mcid, cphtid })

/** The front of a merchant, as its industry has it; fresh produce unless given. */
export function openFront(shid: string | number, hyid?: string | number) {
  if (Number(hyid) === TAXI) return openTaxi()
  const fresh = Number(hyid ?? 1) === 1
  return openPage(`/pages/${fresh ? 'jinhuodan' : 'dinedianpuIndex'}/dianpuIndex`, { shid, hyid })
}
