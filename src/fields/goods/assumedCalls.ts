import { storeCalls } from '@/common/assumedServices'
import { flagOf, isYes } from '@/common/flags'

/** No document names these paths; they follow their families and stand here to be replaced. */

/** Whether applications and listings are approved without anybody. */
export const automaticApproval = async () =>
  isYes((await storeCalls.get<number>('merchant/automaticCheck')).data)
export const setAutomaticApproval = (on: boolean) =>
  storeCalls.get('merchant/modifyAutomaticCheck', { type: flagOf(on) })

export interface GuaranteedGoods {
  cpid: string | number
  cpmc: string
}
interface GuaranteeClass {
  xlid: string | number
  xl: string
}
/** What suppliers promise with their goods: 1 those without a promise, 2 those with one. */
export const guarantees = {
  count: async (shid: unknown) =>
    (
      await storeCalls.get<{ wsztiaoshu: number; ysztiaoshu: number } | null>(
        'business/guarantee/count',
        { shid },
      )
    ).data,
  classes: async (shid: unknown) =>
    (await storeCalls.get<GuaranteeClass[] | null>('business/guarantee/classes', { shid })).data ??
    [],
  goods: async (asked: { shid: unknown; xlid: unknown; type: 1 | 2; ssval: string }) =>
    (await storeCalls.get<GuaranteedGoods[] | null>('business/guarantee/goods', asked)).data ?? [],
  save: (sent: { shid: unknown; cpids: string; fwbz: string; spjj: string }) =>
    storeCalls.form('business/guarantee/save', sent),
}
