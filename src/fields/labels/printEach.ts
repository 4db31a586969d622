import { computed } from 'vue'
import { confirm } from '@/common/feedback'
import type { Label } from '@/common/labels/label'
import { type PrintPacing, printLabels, printRefusal } from '@/common/labels/printer'
import { dateText, today } from '@/common/period'
import { CallError } from '@/common/requests'
import { useAction } from '@/components/useAction'
import { useDay } from '@/components/useDay'

/**
 * From noon on, labels are for the next day. A screen that is open by then keeps its day, since somebody
 * may be printing, and goes on overnight.
 */
export function useLabelDay() {
  const day = useDay(today)
  return computed(() => day.value && dateText(Date.now() + 12 * 3_600_000))
}

interface Settings<Row, Job> {
  /** Fetches the labels of one row, or nothing if the reply has none. The service counts them as printed. */
  ask: (row: Row) => Promise<readonly Job[] | null>
  layout: (job: Job) => Label
  nameOf: (row: Row) => string | number
  pacing?: PrintPacing
  /** The service counts other rows as printed now. */
  done(): unknown
}

/** What the service leaves out stays blank; a layout would print the word "null". */
const filled = <Job extends object>(job: Job) =>
  Object.fromEntries(Object.entries(job).map(([name, value]) => [name, value ?? ''])) as Job

/**
 * Prints the labels of ticked rows: nothing is fetched before a printer is there, and rows are asked
 * for one after the other. What has come is printed, and what has not is named.
 */
export function usePrintEach<Row, Job extends object>({
  ask,
  layout,
  nameOf,
  pacing,
  done,
}: Settings<Row, Job>) {
  async function fetchAll(rows: readonly Row[]) {
    const jobs: Job[] = []
    const missing: Row[] = []
    for (const row of rows) {
      try {
        const labels = await ask(row)
        if (labels) jobs.push(...labels.map(filled))
        else missing.push(row)
      } catch (reason) {
        if (!(reason instanceof CallError)) throw reason
        missing.push(row)
      }
    }
    return { jobs, missing }
  }
  return useAction({
    checks: [printRefusal, (rows: readonly Row[]) => !rows.length && '请至少选择一种商品'],
    question: '确认打印吗?',
    mask: '请稍等',
    call: fetchAll,
    message: false,
    done({ jobs, missing }) {
      if (missing.length) {
        const names = missing.map(nameOf).join('、')
        const advice = '请稍后再打印这些，它们可能已列在“已打印”里。'
        confirm(`没有取到标签：${names}。${advice}`, { cancel: '', confirm: '知道了' })
        if (!jobs.length) return
      }
      printLabels(jobs, layout, pacing)
      done()
    },
  })
}
