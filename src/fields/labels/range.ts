interface Numbered {
  xuhao: number | string
}

/** The rows from one number to another, and the last number there is; or why there are none. */
export function rowsInRange<Row extends Numbered>(rows: readonly Row[], from: string, to: string) {
  if (Number(from) > Number(to)) return '结束序号必须大于等于开始序号'
  if (!to) return '结束序号不能为空'
  if (!from) return '开始序号不能为空'
  const last = rows.at(-1)
  const end = last ? Math.min(Number(to), Number(last.xuhao)) : Number(to)
  const within = ({ xuhao }: Row) => Number(xuhao) >= Number(from) && Number(xuhao) <= end
  return { end: String(end), rows: rows.filter(within) }
}
