import { computed, onBeforeUnmount, ref } from 'vue'
import { isOpen } from '@/common/openingHours'
import { dateText } from '@/common/period'

/** Whether a shop is open by now, in words; nothing without hours. */
export function useOpenState(hours: () => string) {
  const now = ref(Date.now())
  const clock = setInterval(() => {
    now.value = Date.now()
  }, 1000)
  onBeforeUnmount(() => clearInterval(clock))
  return computed(() => {
    if (!hours()) return ''
    const [hour, minute] = dateText(now.value, 'HH:mm').split(':').map(Number)
    return isOpen(hours(), hour! * 60 + minute!) ? '营业中' : '休息中'
  })
}
