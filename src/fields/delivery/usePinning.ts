import { round } from '@/common/amount'
import { masked, toast } from '@/common/feedback'
import { mayReplace } from '@/common/mayReplace'
import { useAction } from '@/components/useAction'
import { choosePlace } from '@/platform/place'
import type { Position } from '@/platform/position'

/** The middle of the city. */
export const CENTRE: Position = { lon: 112.976441, lat: 28.1947654 }

interface Pinned {
  jd?: number | string
  wd?: number | string
}

/** `find` tells where it is by now: a colleague's place is replaced only after a question. */
export async function mayMove<Row extends Pinned>(
  row: Row,
  { lon: jd, lat: wd }: Position,
  find: (row: Row) => Promise<Pinned | undefined>,
) {
  const now = await masked('加载中', () => find(row))
  if (!now) return true
  // The service may store fewer decimals than the map gives: five are a step.
  const [typed, stored, seen] = [{ jd, wd }, now, row].map((at: Pinned) => ({
    jd: round(at.jd, 5),
    wd: round(at.wd, 5),
  }))
  const moves = await mayReplace({ name: '定位', typed: typed!, now: stored!, known: [seen] })
  if (!moves) Object.assign(row, { jd: now.jd, wd: now.wd })
  return moves
}

/**
 * Lets the user point at where something is, and stores it. The map opens at the place known so far;
 * without one, where the last place was.
 */
export function usePinning<Row extends Pinned>(
  save: (row: Row, jd: number, wd: number) => Promise<unknown>,
  find: (row: Row) => Promise<Pinned | undefined>,
) {
  let view = CENTRE
  return useAction({
    mask: '',
    async call(row: Row) {
      const known = Number(row.wd) ? { lon: Number(row.jd), lat: Number(row.wd) } : undefined
      const chosen = await choosePlace(known, view)
      view = chosen ?? known ?? view
      if (!chosen || !(await mayMove(row, chosen, find))) return undefined
      await masked('加载中', () => save(row, chosen.lon, chosen.lat), true)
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
