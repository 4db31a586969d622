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

const noZeros = (digits: string) => digits.replace(/^0+/, '')

export function goodsCode(code: string): ScanMessage {
  const counted = { weight: 1, isweight: false }
  if (code.includes(',')) return { bianma: code.split(',')[0]!, number: code, ...counted }
  if (code.length === 12) {
    const weight = noZeros(code.slice(6, 11))
    return { bianma: code.slice(0, 6), weight, number: '', isweight: true }
  }
  if (code.length === 13) return { bianma: code, number: code, ...counted }
  if (code.length <= 8) return { bianma: code, number: '', ...counted }
  const weight = noZeros(code.slice(4, 10))
  return { bianma: noZeros(code.slice(0, 4)), weight, number: code, isweight: true }
}
