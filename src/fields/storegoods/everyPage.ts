/** All rows of a list that the service cuts into pages: what is sorted or picked out here would lack the later ones. */
export async function everyPage<Row>(
  size: number,
  read: (page: number) => Promise<readonly Row[]>,
) {
  const all: Row[] = []
  for (let page = 1; all.length === (page - 1) * size; page++) all.push(...(await read(page)))
  return all
}
