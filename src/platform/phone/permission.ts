import { xitong } from '@/common/config'
import type { PermissionAnswer } from '../permission'
import { phone } from './ownPlugins'

export type { PermissionAnswer } from '../permission'

/** The dialler, the system's file chooser and the app's own album need nobody's leave. */
const FREE = ['CALL_PHONE', 'WRITE_EXTERNAL_STORAGE', 'READ_EXTERNAL_STORAGE', 'READ_MEDIA_IMAGES']

interface Question {
  /** The system really asks from then on. */
  begun: Promise<unknown>
  answer: Promise<PermissionAnswer>
}
const open = new Map<string, Question>()
let last: Promise<unknown> = Promise.resolve()

/** The system puts one question at a time: the next waits, and who wants the same shares the answer. */
function ask(name: string) {
  const begun = last
  const answer = begun
    .then(() => phone.permission({ name }))
    .then(({ answer }) => answer)
    .finally(() => open.delete(name))
  last = answer.catch(() => {})
  const question = { begun, answer }
  open.set(name, question)
  return question
}

/** iPhones ask by themselves, once a capability is used. */
export async function permission(name: string, asks = () => {}): Promise<PermissionAnswer> {
  if (xitong === 'IOS' || FREE.includes(name)) return 1
  const { begun, answer } = open.get(name) ?? ask(name)
  begun.then(asks)
  return answer
}
