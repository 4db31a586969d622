import { reactive, ref } from 'vue'
import { confirm } from '@/common/feedback'
import { storeService } from '@/common/requests'
import { useDraft } from '@/components/useDraft'
import { useLoad } from '@/components/useLoad'
import { useScreen } from '@/components/useScreen'
import type { MerchantApplication } from './applications'
import { formOf, type MerchantDetail, merchantDetail, newForm, type Person } from './record'
import { useCategories } from './useCategories'

/**
 * The form of an application: a new one, or one that is read back first. `recruiter` tells who has brought
 * in a merchant whose record names nobody.
 */
export function useApplication(
  application: Pick<MerchantApplication, 'merchantId'> | undefined,
  offered?: Parameters<typeof useCategories>[1],
  recruiter?: () => Promise<Person | undefined>,
) {
  const form = reactive(newForm())
  const categories = useCategories(form, offered)
  const detail = ref<MerchantDetail>()
  const { typeId, categories: section, zero } = useScreen().query.value
  const draft = useDraft(['merchant', application?.merchantId, typeId, section].join(), form)
  /** A record that is not here can't be saved: what is missing would be wiped. */
  const load = useLoad(async () => {
    if (!application) {
      await draft.offer()
      return true
    }
    const found = await merchantDetail(application.merchantId)
    if (!found) return false
    detail.value = found
    const self = found.peopleId ? undefined : await recruiter?.().catch(() => undefined)
    Object.assign(form, formOf(found, Number(section ?? -1) >= 0))
    if (self) form.recruiters = [self]
    await categories.restore(found)
    // While it is under review it can only be read.
    if (Number(zero) !== 101) await draft.offer()
    return true
  }, false)

  /** All fields go back: those that nobody has changed here as they are by then. */
  const catchUp = async () => !application || draft.catchUp(load)
  /** Files a new application, or changes the one that is there. */
  async function send(fields: Record<string, unknown>) {
    const sent = application
      ? { ...fields, merchantId: application.merchantId }
      : { ...fields, operateType: 2, merchantId: '' }
    const reply = await storeService.post<{ status?: string } | null>(
      application ? '/merchant/modifyMerchant' : '/merchant/submitMerchant',
      sent,
      application ? {} : { once: form.gysmc },
    )
    draft.sent()
    return reply
  }

  return { form, draft, categories, load, detail, catchUp, send }
}

/** Stands until it has been read. */
export const tellSent = (data: { status?: string } | null | undefined, text: string) =>
  confirm(data?.status || text, { title: '提交成功', confirm: '知道了', cancel: '' })
