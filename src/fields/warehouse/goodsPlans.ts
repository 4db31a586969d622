/** Goods that can be brought into the warehouse or taken back out of it. */
export interface Candidate {
  mcid: number
  cpName: string
  specifications?: string
  unit?: string
  checked: boolean
  /** How many, as typed. */
  thNum: string
}

/** Goods that were chosen elsewhere come ticked, above all others. */
export function chosenFirst(goods: readonly Candidate[], ids: readonly string[]) {
  const rows = goods.map(one => ({
    ...one,
    checked: Boolean(one.checked) || ids.includes(String(one.mcid)),
    thNum: String(one.thNum ?? ''),
  }))
  return [
    ...rows.filter(({ checked }) => checked).reverse(),
    ...rows.filter(({ checked }) => !checked),
  ]
}

/** Why the chosen goods can't be planned like this; quantities may still be missing. */
export function planRefusal(chosen: readonly Pick<Candidate, 'thNum'>[], quantity: string) {
  const typed = chosen.filter(({ thNum }) => thNum !== '').map(({ thNum }) => Number(thNum))
  if (typed.some(number => !Number.isInteger(number))) return `${quantity}不能为小数`
  if (typed.some(number => number < 1)) return `${quantity}不能小于1`
  return !chosen.length && '请至少勾选一条数据'
}
