import { confirm } from '@/common/feedback'
import type { Label } from '@/common/labels/label'
import { type PrintPacing, printLabels, printRefusal } from '@/common/labels/printer'
import { dateText } from '@/common/period'
import { CallError } from '@/common/requests'
import { useAction } from '@/components/useAction'

/** From noon on, labels are for the next day. */
export const labelDay = () => dateText(Date.now() + 12 * 3_600_000)

interface Settings<Row, Job> {
  /** Fetches the labels of one row. The service counts them as printed. */
  ask: (row: Row) => Promise<readonly Job[]>
  layout: (job: Job) => Label
  nameOf: (row: Row) => string | number
  pacing?: PrintPacing
  /** After the last label. */
  done?(): unknown
}

/**
 * Prints the labels of ticked rows: nothing is fetched before a printer is there, and rows are asked
 * for one after the other. What has come is printed, and what has not is named.
 */
export function usePrintEach<Row, Job>({ ask, layout, nameOf, pacing, done }: Settings<Row, Job>) {
  async function fetchAll(rows: readonly Row[]) {
    const jobs: Job[] = []
    const missing: Row[] = []
    for (const row of rows) {
      try {
        jobs.push(...(await ask(row)))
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
        confirm(`没有取到标签：${names}。请稍后再打印这些。`, { cancel: '', confirm: '知道了' })
        if (!jobs.length) return
      }
      printLabels(jobs, layout, pacing).then(all => all && done?.())
    },
  })
}
