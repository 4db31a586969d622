import { reactive, ref } from 'vue'
import { confirm } from '@/common/feedback'
import { addressOfPoint } from '@/common/mapService'
import { storeService, tellBelow } from '@/common/requests'
import { spaced } from '@/common/spaced'
import { textOf } from '@/common/textOf'
import { useDraft } from '@/components/forms/useDraft'
import { useLoad } from '@/components/useLoad'
import { useScreen } from '@/components/useScreen'
import type { MerchantApplication } from './applications'
import {
  asTyped,
  formOf,
  type MerchantDetail,
  type MerchantForm,
  merchantDetail,
  newForm,
  type Person,
} from './record'
import { useCategories } from './useCategories'
import { useOthersWord } from './useOthersWord'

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
  const isSection = Number(section ?? -1) >= 0
  const draft = useDraft(['merchant', application?.merchantId, typeId, section].join(), form)
  let self: Person | undefined
  /** A record that is not here can't be saved: what is missing would be wiped. */
  const load = useLoad(async (_, isAsked) => {
    if (!application) {
      await draft.offer()
      return true
    }
    const found = await merchantDetail(application.merchantId)
    if (!found) return false
    // Who was shown as the recruiter stays so, also if a later answer is lost.
    if (!found.peopleId)
      try {
        self = (await recruiter?.()) ?? self
      } catch (problem) {
        if (isAsked) tellBelow(problem)
      }
    const chosen = await categories.chosenIn(found)
    // Nothing comes between this and the draft: what was typed while the answers were coming stays.
    detail.value = found
    Object.assign(form, asTyped(formOf(found, isSection), form), chosen)
    if (self && !found.peopleId) form.recruiters = [self]
    // While it is under review it can only be read.
    if (Number(zero) !== 101) await draft.offer()
    return true
  }, false)

  const othersAgree = useOthersWord(() => detail.value)
  /** All fields go back: those that nobody has changed here as they are by then. */
  async function catchUp() {
    if (!application) return true
    if (!(await draft.staysOnMap('address', 'point'))) return false
    const isGone = () => !load.value && '没有找到这份资料，可能已被删除'
    const special = {
      yhzh: '银行卡号',
      hzfsz: '推广费',
      discount: '会员折扣',
      members: ({ ccno }: MerchantForm['members'][number]) => ccno,
      locations: textOf,
      htfj: String,
      qt: String,
    }
    return (await draft.catchUp(load, special, isGone)) && (isSection || othersAgree())
  }
  /** The category is still that of the record. */
  const keepsCategory = () =>
    (form.category?.ids ?? '') === String(detail.value?.bigCategoryId ?? '')
  /** Files a new application, or changes the one that is there. */
  async function send(fields: Record<string, unknown>) {
    const { address = '', longitude = '', latitude = '' } = form.point ?? {}
    const sent = {
      ...fields,
      // A category that is no longer offered has no small classes to list: those of the record stay.
      ...(application && !form.smallTypes && keepsCategory() && { small_type_ids: undefined }),
      // Whoever reviews it finds no place without a name.
      locationAddress: await addressOfPoint(address, longitude, latitude),
      ...(application
        ? { merchantId: application.merchantId }
        : { operateType: 2, merchantId: '' }),
    }
    const reply = await storeService.post<{ status?: string } | null>(
      application ? '/merchant/modifyMerchant' : '/merchant/submitMerchant',
      sent,
      // The branches of a company share its full name.
      application ? {} : { once: spaced(form.gysmc, form.shjc) },
    )
    draft.sent()
    return reply
  }

  return { form, draft, categories, load, detail, keepsCategory, catchUp, send }
}

/** Stands until it has been read. */
export const tellSent = (data: { status?: string } | null | undefined, text: string) =>
  confirm(data?.status || text, { title: '提交成功', confirm: '知道了', cancel: '' })
