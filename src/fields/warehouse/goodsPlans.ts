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
 * Goods that were chosen elsewhere come ticked, above all others. What the user has done with those that were
 * listed before stays, and what is ticked stays in sight, whatever is searched for.
 */
export function chosenFirst(
  goods: readonly Candidate[],
  ids: readonly string[],
  known: ReadonlyMap<number, Candidate> = new Map(),
) {
  const rows = goods.map(one => {
    const { checked, thNum } = known.get(one.mcid) ?? one
    return {
      ...one,
      checked: Boolean(checked) || (!known.has(one.mcid) && ids.includes(String(one.mcid))),
      thNum: String(thNum ?? ''),
    }
  })
  const found = new Set(goods.map(({ mcid }) => mcid))
  return [
    ...[...known.values()].filter(({ mcid, checked }) => checked && !found.has(mcid)),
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
