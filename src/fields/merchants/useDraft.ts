import { watch } from 'vue'
import { confirm } from '@/common/feedback'
import { keptRecords } from '@/common/keptRecords'
import type { MerchantForm } from './record'

/** Forms that were filled in and not sent; they go when somebody else signs in on this device. */
const drafts = keptRecords<{ form: MerchantForm; from: string }>('merchantDrafts')

/**
 * What was typed outlives the page: the camera may cost the app its place in the phone's memory. A
 * record that has changed meanwhile is shown as it is now.
 */
export function useDraft(form: MerchantForm, name: string, isNew: boolean) {
  /** Industry and people fill themselves in. */
  const typed = () => JSON.stringify({ ...form, industry: 0, members: 0, recruiters: 0 })
  let start: string | undefined
  watch(form, () => {
    if (start === undefined) return
    if (typed() === start) drafts.forget(name)
    else drafts.keep(name, { form, from: isNew ? '' : start })
  })
  return {
    /** Once the form holds what it starts with. */
    async offer() {
      start = undefined
      const original = typed()
      const draft = drafts.of(name)
      const goesOn =
        draft?.from === (isNew ? '' : original) &&
        (await confirm('上次填写的内容还没有提交，继续填写吗？', {
          confirm: '继续填写',
          cancel: '重新填写',
        }))
      if (goesOn) Object.assign(form, draft!.form)
      else drafts.forget(name)
      start = original
    },
    forget() {
      start = undefined
      drafts.forget(name)
    },
  }
}
