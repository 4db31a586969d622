/*
 * Loads what a goods form offers to choose from and tells whether it can be relied on yet. The
 * grades hang on the first class of the draft's path and are loaded again when that changes;
 * without a class there are none. Classes are loaded level by level on request.
 */
import { reactive, watch } from 'vue'
import { type GoodsClass, goodsClasses, orNothing } from '@/common/goodsClasses'
import { storeCalls } from '@/common/requests'
import { type Loaded, useLoad } from '@/components/useLoad'
import { session } from '@/state/session'
import { anyCode, brandsOf } from './calls'
import type { GoodsDraft, Grade, Id, SpecModel } from './goodsRecord'

/** What can be chosen for a goods: brands, spec models, and what its classes offer. */
export function useGoodsChoices(draft: () => GoodsDraft) {
  const brands = useLoad(brandsOf, [])
  const models = useLoad(async () => {
    const { list } = await storeCalls.post('/goods/guige')
    return (list ?? []) as SpecModel[]
  }, [])
  const bigClass = () => draft().path[0]?.rid
  const grades = useLoad(async () => {
    if (!bigClass()) return []
    const { list } = await storeCalls.form('goods/pinji', { dlid: bigClass() }, orNothing)
    return (list || []) as Grade[]
  }, [])
  watch(bigClass, grades.restart)
  const keepsStock = useLoad<Id>(
    async () => (await storeCalls.form('/goods/isHaveKucun', { shid: session.shid }, anyCode)).list,
    '',
  )

  // Gives nothing once the load is there, otherwise the text to show. A failed load is also
  // started again, so a later try can succeed.
  function missing(load: Pick<Loaded<unknown>, 'state' | 'reload'>, name: string) {
    if (load.state === 'here') return
    if (load.state === 'failed') load.reload()
    return `${name}还没有加载，请稍后再试`
  }

  const withTags = new Set<string>()
  async function loadClasses(above?: GoodsClass) {
    const classes = await goodsClasses(above)
    // Remembered as text, so 12 and "12" are the same class. Until its children have been loaded,
    // a class counts as having none.
    if (above && classes.length) withTags.add(String(above.rid))
    return classes
  }

  return reactive({
    brands,
    models,
    grades,
    keepsStock,
    loadClasses,
    hasTags: ({ rid }: GoodsClass) => withTags.has(String(rid)),
    get terms() {
      return { grades: grades.value, keepsStock: keepsStock.value }
    },
    /** Nobody knows yet whether the goods needs a grade. */
    gradesMissing: () => missing(grades, '品级'),
    /** Nor whether it needs a least stock. */
    stockMissing: () => missing(keepsStock, '库存设置'),
  })
}
export type GoodsChoices = ReturnType<typeof useGoodsChoices>
