import { firstNumber } from '@/common/telephone'

/** Opens the dialler with a number in it. */
export function callPhone(number: string | number | null | undefined) {
  const digits = firstNumber(String(number ?? ''))
  if (digits) location.href = `tel:${digits}`
}
