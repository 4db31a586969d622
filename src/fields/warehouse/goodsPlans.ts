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

/**
 * Goods that were chosen elsewhere come ticked, above all others. What the user has done with the rows that
 * are shown already stays.
 */
export function chosenFirst(
  goods: readonly Candidate[],
  ids: readonly string[],
  shown: readonly Candidate[] = [],
) {
  const held = new Map(shown.map(row => [row.mcid, row]))
  const rows = goods.map(one => {
    const { checked, thNum } = held.get(one.mcid) ?? one
    return {
      ...one,
      checked: Boolean(checked) || (!held.has(one.mcid) && ids.includes(String(one.mcid))),
      thNum: String(thNum ?? ''),
    }
  })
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
