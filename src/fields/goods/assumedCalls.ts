import { storeCalls } from '@/common/requests'

/** No document names these paths; they follow their families and stand here to be replaced. */

const ON = 100
/** Whether applications and listings are approved without anybody. */
export const automaticApproval = async () =>
  Number((await storeCalls.get<number>('merchant/automaticCheck')).data) === ON
export const setAutomaticApproval = (on: boolean) =>
  storeCalls.get('merchant/modifyAutomaticCheck', { type: on ? ON : 101 })
