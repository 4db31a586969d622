/** Hides the fourth to seventh digit of a phone number; shorter numbers stay whole. */
export const maskedPhone = (phone: string | number | null | undefined) =>
  String(phone ?? '').replace(/(\d{3})\d{4}(?=\d{3})/, '$1****')
