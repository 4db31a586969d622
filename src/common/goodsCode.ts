/** A goods code as the scan-to-buy page takes it. */
export interface ScanMessage {
  /** The goods, or what a scale has weighed. */
  bianma: string
  /** Grams of weighed goods; 1 for everything else. */
  weight: number | string
  /** The one item that carries this code. */
  number: string
  isweight: boolean
}

/** Who reads: customers, a till with the camera, or a till's handheld scanner. */
type Reader = 'customer' | 'till' | 'handheld'

const noZeros = (digits: string) => digits.replace(/^0+/, '')

export function goodsCode(code: string, reader: Reader = 'customer'): ScanMessage {
  const counted = { weight: 1, isweight: false }
  const weighed = { isweight: true }
  const byHand = reader === 'handheld'
  const [goods, item] = code.split(',') as [string, string?]
  // Labels of the scales are short; whatever else the handheld reads names goods.
  if (byHand ? code.length > 14 : item)
    return { bianma: goods, number: reader === 'customer' ? code : (item ?? ''), ...counted }
  if (code.length === 12)
    return { bianma: code.slice(0, 6), weight: noZeros(code.slice(6, 11)), number: '', ...weighed }
  if (code.length === 13)
    return byHand
      ? { bianma: code.slice(1, 7), weight: noZeros(code.slice(7, 12)), number: '', ...weighed }
      : { bianma: code, number: code, ...counted }
  if (code.length <= 8 && !byHand) return { bianma: code, number: '', ...counted }
  const plu = code.slice(0, 4)
  const weight = noZeros(code.slice(4, 10))
  return { bianma: byHand ? plu : noZeros(plu), weight, number: code, ...weighed }
}
