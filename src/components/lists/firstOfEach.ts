/** By what they have in common, the first of the rows; rows without it are left out. */
export function firstOfEach<Row>(rows: readonly Row[], keyOf: (row: Row) => string | undefined) {
  const first = new Map<string, Row>()
  for (const row of rows) {
    const key = keyOf(row)
    if (key && !first.has(key)) first.set(key, row)
  }
  return first
}
