/** Opens the dialler with a number in it. */
export function callPhone(number: string | number | null | undefined) {
  const digits = String(number ?? '').replace(/[^\d+]/g, '')
  if (digits) location.href = `tel:${digits}`
}
