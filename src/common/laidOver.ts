/** Two records of the same thing in one: what the newer one lacks, or leaves `null`, is as `known`. */
export const laidOver = <Known extends object, Newer extends object>(
  known: Known | null | undefined,
  newer: Newer | null | undefined,
) => {
  const told = Object.entries(newer ?? {}).filter(([, value]) => (value ?? undefined) !== undefined)
  return { ...known, ...Object.fromEntries(told) } as Known & Newer
}
