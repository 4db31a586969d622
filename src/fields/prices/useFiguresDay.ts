import { computed, shallowRef, watch } from 'vue'
import { confirm } from '@/common/feedback'
import type { Period } from '@/common/period'
import { useDay } from '@/components/useDay'

/**
 * The day for which figures are typed. It goes on with the clock while there are none, and choosing
 * another one asks first: they don't belong there.
 */
export function useFiguresDay(
  now: () => Period,
  { count, clear }: { count: () => number; clear: () => void },
) {
  const clock = useDay(now)
  const day = shallowRef(clock.value)
  function go(next: Period) {
    clear()
    day.value = next
  }
  watch([clock, count], ([next, typed]) => {
    if (!typed && String(next) !== String(day.value)) go(next)
  })
  return computed({
    get: () => day.value,
    async set(next) {
      if (String(next) === String(day.value)) return
      const question = `${day.value[0]}的${count()}项修改还没有保存，换日期后要重新输入。继续吗？`
      if (count() && !(await confirm(question))) return
      go(next)
      clock.value = next
    },
  })
}
