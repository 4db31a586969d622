import { toast } from '@/common/feedback'

/**
 * What was ticked under another word would stay behind: before a list is submitted all of it comes into
 * sight. Tells whether it had to.
 */
export function showTicked(
  ticks: { hidden: number },
  word: { value: string | number },
  search: () => unknown,
) {
  if (!word.value || ticks.hidden <= 0) return false
  word.value = ''
  search()
  toast('已列出全部商品，请核对勾选后再提交')
  return true
}
