import { computed, reactive, ref, watch } from 'vue'
import { currentStore, type OfflineStore, offlineStoreList } from '@/common/offlineStores'
import { patiently } from '@/common/patiently'
import { CallError, tellBelow } from '@/common/requests'
import { useLoad } from '@/components/useLoad'
import {
  type DailyTaskState,
  dayCalls,
  stageOf,
  type TaskCounts,
  type TaskPool,
} from './dailyTasks'
import { toldByType } from './roles'

type Id = string | number
interface Role {
  roleId: Id
  roleName?: string
}

interface Whose {
  /** The day of one of the user's roles, in place of a store's. */
  byRole?: boolean
  /** What a leader was handed: the store, and their own member number. */
  store?: Id
  operator?: string
}

const FILTERS = ['全部', '未完成', '已完成']

/** A working day with its tasks, and what was done of them. */
export function useDailyTasks({ byRole = false, store, operator = '' }: Whose) {
  const startTab = store === undefined ? 1 : 0
  const tab = ref(startTab)
  /** The store that the user works for. */
  const current = ref<OfflineStore>()
  const role = ref<Id>('')
  const roles = ref<Role[]>([])
  const choosing = ref(false)
  let who = operator

  const where = ({ storeId, storeTemplateId }: DailyTaskState) => ({
    storeId,
    operatoruserid: who,
    storeTemplateId,
  })
  const withRole = (state: DailyTaskState) => ({
    ...where(state),
    ...(byRole && { roleId: role.value }),
  })

  /** Whoever has several roles is asked for one; why somebody has none is told. */
  const isAnswer = ({ code, data }: { code: number; data: unknown }) =>
    Number(code) === 200 || (byRole && Array.isArray(data) && data.length > 0)

  /** A store is known only after the list of stores has come. */
  let ready = byRole || store !== undefined
  const day = useLoad<DailyTaskState | undefined>(async (_, isAsked) => {
    if (!ready) return
    who ||= await dayCalls.operator()
    const { code, data } = await dayCalls.form<DailyTaskState | Role[] | null>(
      'getstopproofingstarted',
      {
        operatoruserid: who,
        target: tab.value + 1,
        ...(byRole
          ? { roleId: role.value }
          : { storeId: store ?? current.value?.offlineStoreId ?? '' }),
      },
      { success: isAnswer },
    )
    if (Number(code) !== 200) {
      roles.value = await toldByType(data as Role[])
      // Whoever has closed the sheet finds its button.
      if (isAsked) choosing.value = true
      return
    }
    return data as DailyTaskState | null
  }, undefined)
  function start() {
    ready = true
    return day.restart()
  }
  watch(current, start)
  watch(tab, day.restart)

  /** The service itself knows a store for whoever has chosen none. */
  async function startWithoutStore() {
    const stores = await offlineStoreList()
    if (currentStore(stores) || current.value) return
    await start()
    // Nobody must start or close a day without seeing whose it is.
    const own = String(day.value?.storeId)
    current.value ??= stores.find(({ offlineStoreId }) => String(offlineStoreId) === own)
  }
  if (!ready) startWithoutStore()

  const totals = useLoad(
    async () => {
      if (!day.value) return
      // A role's counts may come under any code.
      const success = ({ code, data }: { code: number; data: unknown }) =>
        Number(code) === 200 || (byRole && Boolean(data))
      const asked = withRole(day.value)
      return (await dayCalls.form<TaskCounts>('getalltaskdatastatis', asked, { success })).data
    },
    undefined as TaskCounts | undefined,
  )
  /** By task pool: they change while the day's own answer stays the same. */
  const counts = useLoad<Map<Id, TaskCounts>>(async (_, isAsked) => {
    const state = day.value
    const found = new Map<Id, TaskCounts>()
    async function count({ taskPoolId }: TaskPool) {
      try {
        const asked = { ...withRole(state!), taskPoolId }
        const ask = () => dayCalls.form<TaskCounts>('getsingledatatask', asked)
        const { data } = await patiently(ask)
        if (data) found.set(taskPoolId, data)
      } catch (problem) {
        // The other pools have their own counts, and this one keeps what it had.
        if (!(problem instanceof CallError)) throw problem
        if (isAsked) tellBelow(problem)
        const before = counts.value.get(taskPoolId)
        if (before) found.set(taskPoolId, before)
      }
    }
    await Promise.all((state?.taskData ?? []).map(count))
    return found
  }, new Map<Id, TaskCounts>())
  watch(
    () => day.value,
    state => {
      if (byRole && state?.roleId) role.value = state.roleId
      totals.restart()
      counts.restart()
    },
  )

  return reactive({
    tab,
    current,
    role,
    roles,
    choosing,
    day,
    totals,
    counts: computed(() => counts.value),
    where,
    withRole,
    stage: computed(() => day.value && stageOf(day.value, byRole ? '已结束' : '已打烊')),
    tabs: computed(() => {
      const { totalTask, uncompletedTask, completedTask } = totals.value ?? {}
      const numbers = [totalTask, uncompletedTask, completedTask]
      return FILTERS.map((text, place) => ({ text, count: numbers[place] }))
    }),
    /** Percent. */
    done: computed(() => {
      const { completedTask, totalTask } = totals.value ?? {}
      return Number(totalTask) ? Math.round((100 * Number(completedTask)) / Number(totalTask)) : 0
    }),
    chooseRole(chosen: Role) {
      role.value = chosen.roleId
      return day.restart()
    },
    /** A store's staff start again with what is left to do. */
    refresh() {
      if (byRole || tab.value === startTab) return day.restart()
      tab.value = startTab
    },
  })
}
