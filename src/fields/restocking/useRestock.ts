import { computed, reactive, ref, watch } from 'vue'
import { type Amount, money, times } from '@/common/amount'
import { confirm, toast } from '@/common/feedback'
import { reportCalls } from '@/common/requests'
import { spaced } from '@/common/spaced'
import { useRowSaves } from '@/components/forms/useRowSaves'
import { useAction } from '@/components/useAction'
import { useDay } from '@/components/useDay'
import { readAgain, useLoad } from '@/components/useLoad'
import {
  dayNumber,
  dayText,
  hasTwoUnits,
  type Quota,
  quantityProblem,
  type RestockLine,
  type Step,
  steps,
} from './restock'
import { ALL, type CategoryRow, classesOf, useClasses } from './useClasses'

export interface RestockDay {
  storeId: string | number
  /** Eight digits. */
  date: string
}
const TODAY = '今天'
type Sort = 'purchasingSort' | 'salesSort' | 'inventorySort' | 'pickSort'

interface Settings {
  /** The older family: one unit for each goods, and the quota is tested here. */
  older?: boolean
  /** Completes the restock in another way than the family's own. */
  complete?: (day: RestockDay) => Promise<unknown>
}

/** The restock of one store and day: its step, its goods, what is typed into them. */
export function useRestock(day: RestockDay, { older, complete }: Settings = {}) {
  const now = useDay(dayNumber)
  const dayName = computed(() => (day.date === now.value ? TODAY : dayText(day.date)))
  const family = older ? 'experienceshopreplenishmentv3' : 'experienceshopreplenishmentv4'
  const ask = <T>(path: string, more = {}) =>
    reportCalls.get<T>(`${family}/${path}`, { ...day, ...more })

  // A day that nobody has begun has no step yet.
  const step = useLoad<Step | undefined>(
    async () => steps[String((await ask('getcurrentstate')).data)] ?? 'before',
    undefined,
  )
  const isListed = computed(() => step.value === 'open' || step.value === 'closed')

  const counts = useLoad(async () => {
    if (!isListed.value) return undefined
    const { data } = await ask<{ statusId: string; num: number }[] | null>(
      'querytypesandquantities',
    )
    const count = (id: number) =>
      Number(data?.find(({ statusId }) => Number(statusId) === id)?.num ?? 0)
    return { all: count(-1), done: count(100), waiting: count(101) }
  }, undefined)
  /** In percent; nothing while it is unknown. */
  const progress = computed(() => {
    if (step.value === 'done') return '100'
    if (step.value === 'before') return '0'
    if (!counts.value) return undefined
    const { all, done } = counts.value
    return all ? money((100 * done) / all) : '0'
  })

  const ownQuota = useLoad<Quota>(async () => {
    const { data } = await reportCalls.form<{ residue: string; taday: string } | null>(
      'N146Parameters/GetDinQuota',
      { tydid: day.storeId },
    )
    return { left: data?.residue, whole: data?.taday }
  }, {})
  /** The older family has a word of its own on the whole. */
  const storeQuota = useLoad(async () => {
    if (!older) return undefined
    const asked = { storeId: day.storeId }
    return (await reportCalls.get<number>('experienceshopreplenishmentv2/getstorequota', asked))
      .data
  }, undefined)
  const shown = (figure?: Amount) => (older && (figure ?? '') !== '' ? money(figure) : figure)
  const quota = computed<Quota>(() => ({
    left: shown(ownQuota.value.left),
    whole: shown(storeQuota.value ?? ownQuota.value.whole),
  }))

  const status = ref(ALL)
  const word = ref('')
  const unfiltered = { supplierId: ALL, types: ALL }
  const filter = ref<Record<string, string | number>>(unfiltered)
  const sort = ref<{ by: Sort; way: 1 | 2 }>()
  const classes = useClasses(
    async () =>
      isListed.value ? classesOf((await ask<CategoryRow[]>('getLeftCategory')).data) : [],
    async categoryId =>
      classesOf((await ask<CategoryRow[]>('searchSmallCategory', { categoryId })).data),
  )

  const goods = useLoad(
    async keyWord => {
      if (!isListed.value) return []
      const { supplierId, types } = filter.value
      const { data } = await ask<RestockLine[] | null>('getreplenishmentproducts', {
        status: status.value,
        keyWord,
        bigCategoryId: classes.big,
        smallCategoryId: older && classes.small === ALL ? '' : classes.small,
        supplierId,
        ...(!older && {
          purchasingSort: 0,
          salesSort: 0,
          inventorySort: 0,
          pickSort: 0,
          types,
          ...(sort.value && { [sort.value.by]: sort.value.way }),
        }),
      })
      if (!older) return data
      return (data ?? []).map(line => ({
        ...line,
        largeUnit: line.smallUnit,
        smallQuantity: line.quantity ?? '',
      }))
    },
    [] as RestockLine[],
    () => word.value.trim(),
  )
  watch([status, filter, sort, () => classes.big, () => classes.small], goods.restart)

  const isNarrowed = computed(() =>
    [status.value, classes.big, ...Object.values(filter.value)].some(chosen => chosen !== ALL),
  )
  const saves = useRowSaves({
    list: goods,
    keyOf: ({ id }) => id,
    nameOf: ({ productName, unit }) => spaced(productName, unit),
    fields: ['largeQuantity', 'smallQuantity'],
    check({ largeQuantity, smallQuantity }, row) {
      const typed = hasTwoUnits(row) ? [largeQuantity, smallQuantity] : [smallQuantity]
      const problem = quantityProblem(typed)
      if (problem || !older) return problem
      // What is left is today's, and this may be another day: the service knows what the other lines take of it.
      const { whole } = quota.value
      const isBeyond = whole != null && times(row.price, smallQuantity) > Number(whole)
      return isBeyond && '您的补货额度不足'
    },
    save({ largeQuantity, smallQuantity }, { id, ...row }) {
      if (older)
        return reportCalls.get('experienceshopreplenishmentv3/updatereplenishmentquantity', {
          id,
          quantity: smallQuantity || 0,
        })
      return reportCalls.get('experienceshopreplenishmentv4/updatereplenishmentquantity', {
        id,
        largeQuantity: (hasTwoUnits(row) && largeQuantity) || 0,
        smallQuantity: smallQuantity || 0,
      })
    },
    confirms: true,
    closed: () => step.value !== 'open',
    // The whole restock is completed, whatever is listed.
    goesAlong: () => isNarrowed.value || Boolean(word.value.trim()),
    done() {
      toast('修改成功')
      ownQuota.reload()
      counts.reload()
    },
    failed: followColleague,
  })

  function showTab(chosen: number) {
    status.value = chosen
    classes.reset()
  }
  function showAll() {
    filter.value = unfiltered
    showTab(ALL)
  }
  // Each answer about the step brings the goods that belong to it.
  watch([() => step.state, () => step.value], ([state]) => {
    if (state !== 'here' || !isListed.value) return
    counts.reload()
    showTab(ALL)
    goods.restart()
  })
  const readAll = () => {
    ownQuota.reload()
    storeQuota.reload()
    return step.reload()
  }

  /** Once somebody else has completed the restock, nothing typed here can count any more. Answers whether it is so. */
  async function followColleague() {
    if ((await step.peek()) === step.value) return false
    saves.clear()
    readAll()
    return true
  }

  /** To begin anew, or to order nothing, could take away what a colleague is filling in. */
  async function isBefore() {
    if (!(await readAgain(step))) return false
    if (step.value !== 'before') toast('同事已经处理了补货，请核对')
    return step.value === 'before'
  }
  const begin = useAction({
    question: isBefore,
    call: () => ask('beginRestocking'),
    message: false,
    reread: readAll,
  })
  const decline = useAction({
    question: async () => (await confirm(`确定${dayName.value}不补货吗？`)) && isBefore(),
    call: () => ask('norestocking'),
    message: false,
    reread: readAll,
  })
  const refresh = useAction({
    checks: [() => step.value === 'closed' && '补货已提交，不能再刷新'],
    call: () => ask('refresh'),
    message: false,
    reread: readAll,
  })
  const finish = useAction({
    async question() {
      if (!(await saves.settled())) return false
      if (!(await readAgain(counts))) return false
      const waiting = counts.value?.waiting
      const left = waiting ? `还有${waiting}种商品没有填写，` : ''
      const which = dayName.value === TODAY ? '' : `${dayName.value}的`
      if (!(await confirm(`${left}完成后不能再修改数量。确定完成${which}补货吗？`))) return false
      // Completed by a colleague, or by a try without an answer, all of it would be ordered twice.
      const isOver = (await followColleague()) || step.value !== 'open'
      if (isOver) toast('补货已经完成，请核对')
      return !isOver
    },
    call: () => (complete ? complete(day) : ask('completereplenishment')),
    message: '完成补货提交成功',
    reread: readAll,
  })

  return reactive({
    dayName,
    step,
    isListed,
    counts,
    progress,
    quota,
    status,
    word,
    filter,
    sort,
    classes,
    goods,
    saves,
    isNarrowed,
    showTab,
    showAll,
    begin,
    decline,
    refresh,
    finish,
    /** Most first, then least first, then the service's own order. */
    sortBy(by: Sort) {
      const way = sort.value?.by === by ? sort.value.way : undefined
      sort.value = way === 2 ? undefined : { by, way: way ? 2 : 1 }
    },
  })
}
