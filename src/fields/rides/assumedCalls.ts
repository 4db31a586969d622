import { taxi } from './records'

/** Calls and texts that no service has named yet: to be replaced here, and only here. */

export interface Passenger {
  passengerId: string | number
  userName: string
  mobilePhone: string
}
export const savedPassengers = async () =>
  (await taxi.get<Passenger[] | null>('taketaxi/getpassengers', {}, { refused: false })).data ?? []

/** By the code that the service takes. */
export const cancelReasons = ['有变化', '等待时间太长', '司机让我取消', '叫错了车', '其他原因']
