/**
 * All rows of a list that the service cuts into pages: what is sorted or picked out here would lack the later ones.
 * The pages of so many `known` rows are read at once; others, that have come since, one after the other.
 */
export async function everyPage<Row>(
  size: number,
  read: (page: number) => Promise<readonly Row[]>,
  known = 0,
) {
  const pages = await Promise.all(
    Array.from({ length: Math.floor(Math.max(0, known) / size) + 1 }, (_, place) =>
      read(place + 1),
    ),
  )
  while (pages.at(-1)!.length === size) pages.push(await read(pages.length + 1))
  return pages.flat()
}
