import { masked, toast } from '@/common/feedback'
import { useAction } from '@/components/useAction'
import { choosePlace } from '@/platform/place'
import type { Position } from '@/platform/position'

/** The middle of the city. */
export const CENTRE: Position = { lon: 112.976441, lat: 28.1947654 }

interface Pinned {
  jd?: number | string
  wd?: number | string
}

/**
 * Lets the user point at where something is, and stores it. The map opens at the place known so far;
 * without one, where the last place was.
 */
export function usePinning<Row extends Pinned>(
  save: (row: Row, jd: number, wd: number) => Promise<unknown>,
) {
  let view = CENTRE
  return useAction({
    mask: '',
    async call(row: Row) {
      const known = Number(row.wd) ? { lon: Number(row.jd), lat: Number(row.wd) } : undefined
      const chosen = await choosePlace(known, view)
      view = chosen ?? known ?? view
      if (chosen) await masked('加载中', () => save(row, chosen.lon, chosen.lat), true)
      return chosen
    },
    message: false,
    done(chosen, row) {
      if (!chosen) return
      Object.assign(row, { jd: chosen.lon, wd: chosen.lat })
      toast('修改成功')
    },
  })
}
