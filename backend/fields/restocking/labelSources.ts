import { type Platform, refuse } from '../../platform'

/** What a label says of a line, and what happens to the line once it is printed. */
interface LabelSource {
  entry: object
  printed: () => void
}
type Find = (id: number) => LabelSource | undefined

function makeLabelSources() {
  const finders: Find[] = []
  return {
    add: (find: Find) => finders.push(find),
    find(id: unknown) {
      for (const find of finders) {
        const source = find(Number(id))
        if (source) return source
      }
      return refuse('没有这条收货明细')
    },
  }
}

/** Lines that labels are printed for: of deliveries, and of what other stores have sent. */
export const labelSourcesOf = (platform: Platform) => platform.keep(makeLabelSources)
