import { computed } from 'vue'
import type { Label } from '@/common/labels/label'
import { tellMissing } from '@/common/labels/missingLabels'
import {
  keepLabels,
  type PrintPacing,
  printCounted,
  printer,
  printerNeededNext,
  printKept,
} from '@/common/labels/printer'
import { patiently } from '@/common/patiently'
import { deliveryDay, today } from '@/common/period'
import { CallError, isUnanswered, tell } from '@/common/requests'
import { useAction } from '@/components/useAction'
import { useDay } from '@/components/useDay'
import { refreshed } from '@/components/useLoad'

/**
 * From noon on, labels are for the next day. A screen that is open by then keeps its day, since somebody
 * may be printing, and goes on overnight unless somebody is `busy` with ticked rows.
 */
export function useLabelDay(busy: () => boolean) {
  const day = useDay(today, busy)
  return computed(() => day.value && deliveryDay())
}

/**
 * Prints what is ticked as it is by now: while somebody packs, orders come in and colleagues print, too. A list that
 * can't be read again holds nobody up.
 */
export async function printAsListed<Row>(
  list: Parameters<typeof refreshed>[0],
  ticks: { chosen: readonly Row[] },
  print: (rows: readonly Row[]) => unknown,
) {
  if (ticks.chosen.length) await refreshed(list)
  return print(ticks.chosen)
}

interface Settings<Row, Job> {
  /** Fetches the labels of one row, or nothing if the reply has none. The service counts them as printed. */
  ask: (row: Row) => Promise<readonly Job[] | null>
  layout: (job: Job) => Label
  nameOf: (row: Row) => string | number
  /** What is said while no row is ticked. */
  nothing?: string
  /** What the rows are, and how many labels they get: "3 种，共 12 张". */
  runOf?: (rows: readonly Row[]) => string
  pacing?: PrintPacing
  /** The service counts other rows as printed now. */
  done(): unknown
  /** What was not asked for after a lost answer is ticked again once that is `done`. */
  ticks: { toggle(row: Row): void }
}

/**
 * Prints the labels of ticked rows: nothing is fetched before a printer is there, and rows are asked
 * for one after the other. What has come is printed, and what has not is named. Nobody waits for the last run: its
 * printer goes on with these.
 */
export function usePrintEach<Row, Job extends object>({
  ask,
  layout,
  nameOf,
  nothing = '请至少选择一种商品',
  runOf = ({ length }) => `共 ${length} 种商品`,
  pacing,
  done,
  ticks,
}: Settings<Row, Job>) {
  async function fetchAll(rows: readonly Row[]) {
    const labels: Label[] = []
    const missing: Row[] = []
    let follows = false
    for (const [place, row] of rows.entries()) {
      try {
        // Two sizes of one goods may ask the same.
        const jobs = await patiently(() => ask(row))
        if (!jobs) missing.push(row)
        else if (printer.run) {
          // It would overwrite what is kept.
          follows = true
          printCounted(jobs, layout)
        } else labels.push(...keepLabels(jobs, layout))
      } catch (reason) {
        if (!(reason instanceof CallError)) throw reason
        tell(reason)
        missing.push(row)
        // The next ones would wait as long, and might count as printed without their labels.
        if (isUnanswered(reason))
          return { labels, follows, missing, unasked: rows.slice(place + 1) }
      }
    }
    return { labels, follows, missing, unasked: [] }
  }
  return useAction({
    checks: [printerNeededNext, (rows: readonly Row[]) => !rows.length && nothing],
    question: rows => `确认打印吗?\n${runOf(rows)}`,
    mask: '请稍等',
    call: fetchAll,
    message: false,
    done({ labels, follows, missing, unasked }) {
      if (missing.length) {
        const rest = unasked.length ? `\n其余 ${unasked.length} 项还没有取，仍然勾选着。` : ''
        tellMissing(missing.map(nameOf), '已打印', rest)
        if (!labels.length && !follows) return
      }
      if (labels.length || !follows) printKept(labels, pacing)
      done()
      for (const row of unasked) ticks.toggle(row)
    },
  })
}
