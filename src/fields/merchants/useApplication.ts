import { reactive, ref } from 'vue'
import { confirm } from '@/common/feedback'
import { storeCalls } from '@/common/requests'
import { useLoad } from '@/components/useLoad'
import type { MerchantApplication } from './applications'
import { formOf, type MerchantDetail, merchantDetail, newForm } from './record'
import { useCategories } from './useCategories'

/** The form of an application: a new one, or one that is read back first. */
export function useApplication(
  application: Pick<MerchantApplication, 'merchantId'> | undefined,
  offered?: Parameters<typeof useCategories>[1],
) {
  const form = reactive(newForm())
  const categories = useCategories(form, offered)
  const detail = ref<MerchantDetail>()
  /** A record that is not here can't be saved: what is missing would be wiped. */
  const load = useLoad(async () => {
    if (!application) return true
    const found = await merchantDetail(application.merchantId)
    if (!found) return false
    detail.value = found
    Object.assign(form, formOf(found))
    await categories.restore(found)
    return true
  }, false)

  /** Files a new application, or changes the one that is there. */
  const send = (fields: Record<string, unknown>) =>
    application
      ? storeCalls.post<{ status?: string } | null>('/merchant/modifyMerchant', {
          ...fields,
          merchantId: application.merchantId,
        })
      : storeCalls.post<{ status?: string } | null>('/merchant/submitMerchant', {
          ...fields,
          operateType: 2,
          merchantId: '',
        })

  return { form, categories, load, detail, send }
}

/** Stands until it has been read. */
export const tellSent = (data: { status?: string } | null | undefined, text: string) =>
  confirm(data?.status || text, { title: '提交成功', confirm: '知道了', cancel: '' })
