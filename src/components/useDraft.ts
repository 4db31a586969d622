import { nextTick, watch } from 'vue'
import { confirm } from '@/common/feedback'
import { keptRecords } from '@/common/keptRecords'

/** Forms that were filled in and not sent; they go when somebody else signs in on this device. */
const drafts = keptRecords<{ form: unknown; from: string }>('drafts')

interface Settings<Form> {
  /** What is kept of the form. */
  read(): Form
  write(kept: Form): unknown
  /** What only a person fills in, where the form fills in the rest itself. */
  typed?(): unknown
  /** The form changes a record: one that has changed meanwhile is shown as it is now. */
  ofRecord?: boolean
}

/**
 * What was typed outlives the page: the camera alone may cost the app its place in the phone's memory.
 * The form calls `offer` once it holds what it starts with, and `forget` when it has been sent.
 */
export function useDraft<Form>(name: string, { read, write, ofRecord, ...more }: Settings<Form>) {
  const typed = () => JSON.stringify((more.typed ?? read)())
  let start: string | undefined
  watch(
    read,
    form => {
      if (start === undefined) return
      if (typed() === start) drafts.forget(name)
      else drafts.keep(name, { form, from: ofRecord ? start : '' })
    },
    { deep: true },
  )
  return {
    async offer() {
      start = undefined
      const original = typed()
      const draft = drafts.of(name)
      const goesOn =
        draft?.from === (ofRecord ? original : '') &&
        (await confirm('上次填写的内容还没有提交，继续填写吗？', {
          confirm: '继续填写',
          cancel: '重新填写',
        }))
      if (goesOn) await write(draft!.form as Form)
      else if (draft) drafts.forget(name)
      await nextTick()
      start = original
    },
    /** Until something is changed again. */
    forget() {
      start = typed()
      drafts.forget(name)
    },
  }
}
