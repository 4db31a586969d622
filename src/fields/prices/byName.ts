/** A name may be part of others. */
export const MOST_ALIKE = 50

/**
 * What was typed for goods outlasts a search, another tab and a filter that they no longer pass. Before it
 * is saved, those that the list lacks are read by their names.
 */
export async function readByName<Row>(
  missing: readonly { name: string }[],
  read: (name: string) => Promise<Row[]>,
) {
  const names = [...new Set(missing.map(({ name }) => name))]
  return (await Promise.all(names.map(read))).flat()
}
