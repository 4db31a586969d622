import { computed, onBeforeUnmount, reactive, ref, watch } from 'vue'
import { openPage } from '@/common/navigation'
import type { Period } from '@/common/period'
import { today } from '@/common/period'
import { type FeeList, feeDraft, feeLists, keepFeeDraft } from './feeDrafts'

/** A goods whose fee is changed, as both services take it. */
export interface FeeChange {
  cphtid: string | number
  tydProductId: string | number
  shid: string | number
  feiyongJine: string
}
type Goods = Omit<FeeChange, 'feiyongJine'>

/** When changes begin to hold. */
export function useEffect() {
  const later = ref(0)
  const day = ref<Period>()
  return reactive({
    later,
    day,
    problem: () =>
      later.value
        ? (!day.value && '请选择生效日期') || (day.value![0] < today() && '不能小于今天')
        : '',
    date: computed(() => (later.value ? (day.value?.[0] ?? '') : '')),
    reset() {
      later.value = 0
      day.value = undefined
    },
  })
}
export type Effect = ReturnType<typeof useEffect>

/** Asks about what was not saved when the screen is left. */
export function askWhenLeft(list: FeeList, unsaved: () => boolean) {
  onBeforeUnmount(() => {
    if (unsaved())
      openPage('/pages/tiyandiantanchuang/tiyandiantanchuang', { shid: feeLists[list].number })
  })
}

/**
 * Fees that are typed goods by goods, over all classes, and saved together for one store. They outlast
 * the screen.
 */
export function useFeeChanges(
  list: FeeList,
  store: () => string | number | undefined,
  effect: Effect,
) {
  const changes = ref<FeeChange[]>([])
  watch(
    store,
    now => {
      changes.value = (now !== undefined && feeDraft<FeeChange>(list, now)) || []
    },
    { immediate: true },
  )
  function set(rows: FeeChange[]) {
    changes.value = rows
    if (store() !== undefined) keepFeeDraft(list, store()!, rows.length ? rows : undefined)
  }
  const isOther = (id: Goods['tydProductId']) => (row: FeeChange) => row.tydProductId !== id

  return reactive({
    rows: changes,
    typed: ({ tydProductId }: Goods) =>
      changes.value.find(row => row.tydProductId === tydProductId)?.feiyongJine ?? '',
    type({ cphtid, tydProductId, shid }: Goods, feiyongJine: string) {
      const others = changes.value.filter(isOther(tydProductId))
      set(feiyongJine === '' ? others : [...others, { cphtid, tydProductId, shid, feiyongJine }])
    },
    problem: () =>
      (!changes.value.length && '请输入费用') ||
      (changes.value.some(({ feiyongJine }) => !(Number(feiyongJine) >= 0)) &&
        '费用请输入不小于0的数字') ||
      effect.problem(),
    /** Mode and date count for every row, whenever it was typed. */
    sent: () =>
      changes.value.map(row => ({
        ...row,
        shengxiaoFangshi: effect.later,
        shengxiaoShijian: effect.date,
        shengxiaoState: effect.later ? 0 : 1,
        xiaoquId: store(),
      })),
    clear: () => set([]),
  })
}
