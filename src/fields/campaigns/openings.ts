import { openTaxi, TAXI } from '@/common/industries'
import { openPage } from '@/common/navigation'

export const openFreshGoods = (mcid: string | number) =>
  openPage('/pages/index/shangpinxiangqing', { mcid })

/** The front of a merchant, as its industry has it; fresh produce unless given. */
export function openFront(shid: string | number, hyid?: string | number) {
  if (Number(hyid) === TAXI) return openTaxi()
  const fresh = Number(hyid ?? 1) === 1
  return openPage(`/pages/${fresh ? 'jinhuodan' : 'dinedianpuIndex'}/dianpuIndex`, { shid, hyid })
}
