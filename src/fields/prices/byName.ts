import { confirm } from '@/common/feedback'
import { firstNames } from '@/common/firstNames'
import { patiently } from '@/common/patiently'
import { spaced } from '@/common/spaced'

/** A name may be part of many others: 牛肉 of 牛肉丸, each in several sizes. */
export const MOST_ALIKE = 1000

/**
 * What was typed for goods outlasts a search, another tab and a filter that they no longer pass. Before it
 * is saved, those that the list lacks are read by their names.
 */
export async function readByName<Row>(
  missing: readonly { name: string }[],
  read: (name: string) => Promise<Row[]>,
) {
  const names = [...new Set(missing.map(({ name }) => name))]
  return (await Promise.all(names.map(name => patiently(() => read(name))))).flat()
}

/**
 * What isn't found by its name either was mostly deleted by a colleague: the service would refuse all the others
 * with it. Answers whether they may go without it.
 */
export async function leaveOut<Row extends { name: string; mfname?: string }>(
  gone: readonly Row[],
  forget: (row: Row) => unknown,
) {
  const names = gone.map(({ name, mfname }) => spaced(name, mfname))
  const question = `没有找到 ${firstNames(names, 2, '个')}，可能已被删除，不再保存吗？`
  if (gone.length && !(await confirm(question))) return false
  gone.forEach(forget)
  return true
}
