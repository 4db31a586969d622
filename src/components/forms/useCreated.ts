import { keptRecords } from '@/common/keptRecords'
import { session } from '@/state/session'

/** A correction that was typed after the first one is offered as a draft again, even by another run. */
const created = keptRecords<object>('created')

/**
 * A form for something new stays filled once it is saved: who corrects a price there and saves again would create a
 * second one. Its action asks `question` first and calls `add` when it is done.
 */
export function useCreated(
  nameOf: () => string,
  words = (name: string) =>
    `“${name}”最近已经新建好了，再保存会多出一个同名的。要更正，请到列表里修改。仍要再建一个吗？`,
) {
  const name = () => nameOf().trim()
  /** Who has proposed a goods may well create it: other words, other things. */
  const id = () => `${session.shid},${words(name())}`
  return {
    add: () => created.keep(id(), {}),
    question: () => (created.of(id()) ? words(name()) : ''),
  }
}
