import { computed, reactive, ref } from 'vue'
import { useLoad } from '@/components/useLoad'

type Id = string | number
export interface GoodsClass {
  id: Id
  name: string
}
/** Of every class. */
export const ALL = -1

/** Which class of goods a list is narrowed down to: a big one, and perhaps a small one below it. */
export function useClasses(
  big: () => Promise<GoodsClass[]>,
  small: (above: Id) => Promise<GoodsClass[]>,
) {
  const chosenBig = ref<Id>(ALL)
  const chosenSmall = ref<Id>(ALL)
  const open = ref(true)
  const bigs = useLoad(big, [])
  const smalls = useLoad(
    async () => (chosenBig.value === ALL ? [] : small(chosenBig.value)),
    [] as GoodsClass[],
  )

  return reactive({
    big: chosenBig,
    small: chosenSmall,
    /** The small classes can be folded away. */
    open,
    bigs,
    smalls,
    bigName: computed(() => nameIn(bigs.value, chosenBig.value)),
    smallName: computed(() => nameIn(smalls.value, chosenSmall.value)),
    /** Choosing the same one again folds its small classes, and widens the list to all of it. */
    choose(id: Id) {
      chosenSmall.value = ALL
      open.value = id !== chosenBig.value || !open.value
      if (id === chosenBig.value) return
      chosenBig.value = id
      smalls.restart()
    },
    chooseSmall(id: Id) {
      chosenSmall.value = id
    },
    /** Back to everything; the classes are read again. */
    reset() {
      chosenBig.value = ALL
      chosenSmall.value = ALL
      smalls.restart()
      return bigs.reload()
    },
  })
}
const nameIn = (classes: readonly GoodsClass[], chosen: Id) =>
  classes.find(({ id }) => id === chosen)?.name ?? ''
export type Classes = ReturnType<typeof useClasses>

/** Services call a class by these names. */
export interface CategoryRow {
  categoryId: Id
  categoryName: string
}
export const classesOf = (rows: readonly CategoryRow[] | null) =>
  (rows ?? []).map(({ categoryId, categoryName }) => ({ id: categoryId, name: categoryName }))
