import type { Platform } from '../../platform'

/** Uploads, and the pictures of the demonstration data: a name that starts with an emoji is drawn. */
export default function files(platform: Platform) {
  const stored = new Map<string, File>()
  const keep = (field: string, open = false) =>
    platform.on(
      `upload/${field}_file`,
      async ({ data }) => {
        const name = `${stored.size + 1}-${data.file.name}`
        stored.set(name, data.file)
        // Merchants' pictures are told from their videos by this.
        if (data.type === 'gys') {
          stored.set(`gys-${name}`, data.file)
          return [{ img_name: `/gys-${name}` }]
        }
        return [{ [`${field}_name`]: name, [`${field}_icon_name`]: name }]
      },
      { open },
    )
  keep('img')
  keep('voice')
  // Its own service knows no logins.
  keep('video', true)
  keep('word')

  platform.on(
    'Corvid/:name',
    ({ data, method }) => {
      // Measurements put bitmaps where phones would get photos: drawings take the page's time.
      if (method === 'PUT') stored.set(data.name, data.file)
      const file = stored.get(data.name)
      return file ? new Response(file) : drawing(data.name)
    },
    { open: true },
  )
}

/** An emoji alone is a square picture; with words behind it, a banner. */
function drawing(name: string) {
  const sign = [...new Intl.Segmenter().segment(name)][0]!.segment
  const words = name.slice(sign.length).replace(/[<&]/g, '').trim()
  const picture = words
    ? `<svg xmlns="http://www.w3.org/2000/svg" width="732" height="240" viewBox="0 0 366 120"><rect width="366" height="120" fill="#edf2e4"/><text x="24" y="78" font-size="48">${sign}</text><text x="96" y="66" font-size="14" fill="#17211c" font-family="sans-serif">${words}</text></svg>`
    : `<svg xmlns="http://www.w3.org/2000/svg" width="640" height="640" viewBox="0 0 80 80"><rect width="80" height="80" fill="#edf2e4"/><text x="40" y="56" font-size="44" text-anchor="middle">${sign}</text></svg>`
  return new Response(picture, { headers: { 'Content-Type': 'image/svg+xml' } })
}
