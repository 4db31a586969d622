import { ref, shallowRef } from 'vue'
import { useAction } from '@/components/useAction'
import type { GoodsSpec } from '../goods'
import { findGroupOf, type GroupRecord, groupOrders, tellGroup } from '../payment/groupOrders'

/** The group of a group buy, once its order is paid. */
export function useGroup(spec: () => GoodsSpec) {
  /** The group that was opened or joined; friends can be invited to it. */
  const group = ref<GroupRecord>()
  /** What the group buys, whatever is looked at by now. */
  const bought = shallowRef<GoodsSpec>()
  /** Friends can be invited at once. */
  const mask3 = ref(false)
  /** An order that is paid and has no group yet: the service has refused it, or not answered. */
  const ungrouped = shallowRef<{ ddid: string | number; goods: GoodsSpec }>()
  /** It may be so since an earlier visit, and the order list may have found its group meanwhile. */
  function recallUngrouped() {
    const goods = spec()
    const ddid = groupOrders.ids().find(id => {
      const { cphtid, paid } = groupOrders.of(id)!
      return paid && String(cphtid) === String(goods.cphtid)
    })
    ungrouped.value = ddid ? { ddid, goods } : undefined
  }
  async function findGroup(paid: { ddid: string | number; goods: GoodsSpec }) {
    ungrouped.value = paid
    group.value = await findGroupOf(paid.ddid)
    bought.value = paid.goods
    ungrouped.value = undefined
    await tellGroup()
    mask3.value = true
  }

  const groupAgain = useAction({
    call: () => findGroup(ungrouped.value!),
    mask: '',
    message: false,
  })

  return { group, bought, mask3, ungrouped, recallUngrouped, findGroup, groupAgain }
}
