/*
 * Loads the choices for narrowing down a store's goods: its shelves, and the grades with the
 * filter made of them.
 */
import { computed, ref } from 'vue'
import { reportCalls } from '@/common/requests'
import { useLoad } from '@/components/useLoad'
import { ALL } from './useClasses'

type Id = string | number

/** The shelves of a store. */
export const useShelves = (tydId: Id) =>
  useLoad(async () => {
    const path = '/experienceshopreplenishment/shelvesSelect'
    // A null answer becomes an empty list.
    return (
      (await reportCalls.get<{ shelfId: Id; shelfName?: string }[] | null>(path, { tydId })).data ??
      []
    )
  }, [])

/** The grades of goods, as a filter. */
export function useGrades() {
  const grades = useLoad(async () => {
    const path = '/experienceshopreplenishment/pjSelect'
    return (await reportCalls.get<{ pjId: Id; pjName: string }[] | null>(path)).data
  }, [])
  // Starts at the value of the first option below, so no grade is singled out at first. The
  // options are computed, so grades that load later appear by themselves.
  const filter = ref<Record<string, Id>>({ pjId: ALL })
  const filters = computed(() => [
    {
      name: 'pjId',
      options: [
        { text: '全部品级', value: ALL },
        ...grades.value.map(({ pjId, pjName }) => ({ text: pjName, value: pjId })),
      ],
    },
  ])
  return { grades, filter, filters }
}
