import { type CallSettings, storeCalls } from '@/common/requests'
import { session } from '@/state/session'

/** A class of the merchant's goods: a big one, a small one below it, or a tag below that. */
export interface GoodsClass {
  rid: string | number
  TEXT: string
  /** 1 for a big class. */
  dengji?: string | number
}

/** What belongs to a class: 101 says that there is nothing. */
export const orNothing: CallSettings = {
  success: ({ code }) => [200, 101].includes(Number(code)),
}

/** The merchant's big classes, or what stands below a class. */
export async function goodsClasses(above?: GoodsClass): Promise<GoodsClass[]> {
  if (above) {
    const { list } = await storeCalls.post('goods/ziji', { fjid: above.rid }, orNothing)
    return (list || []) as GoodsClass[]
  }
  const { list } = await storeCalls.form('goods/pinlei', { shid: session.shid })
  return ((list ?? []) as GoodsClass[]).filter(({ dengji }) => Number(dengji) === 1)
}

/** The first big class with its first small one: what a new goods starts with. */
export async function firstClasses() {
  const [big] = await goodsClasses()
  const [small] = big ? await goodsClasses(big) : []
  return [big, small].filter(one => one !== undefined)
}
