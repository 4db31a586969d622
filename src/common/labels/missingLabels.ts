import { confirm } from '../feedback'
import { mayBeDone } from '../requests'

/** Labels that didn't come may count as printed: names their goods, and the `list` that has them for sure. */
export const tellMissing = (names: readonly (string | number)[], list = '', rest = '') =>
  confirm(
    `没有取到标签：${names.join('、')}。请稍后再打印${list && `这些，这里没有的可以在“${list}”里找到`}。${rest}`,
    { cancel: '', confirm: '知道了' },
  )

/** For labels that are fetched all at once. */
export const namesMissing = (names: readonly string[], list?: string) => (problem: unknown) => {
  if (mayBeDone(problem)) tellMissing(names, list)
  throw problem
}
