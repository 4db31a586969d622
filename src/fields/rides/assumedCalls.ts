import { assumed, SILENT } from '@/common/assumedServices'
import { taxi as rides } from './records'

const taxi = assumed(rides)

/** Calls and texts that no service has named yet: to be replaced here, and only here. */

export interface Passenger {
  passengerId: string | number
  userName: string
  mobilePhone: string
}
export const savedPassengers = async () =>
  (await taxi.get<Passenger[] | null>('taketaxi/getpassengers', {}, SILENT)).data ?? []

/** With the code that the service takes. */
export const cancelReasons = [
  { code: 1, text: '有变化' },
  { code: 2, text: '等待时间太长' },
  { code: 3, text: '司机让我取消' },
  { code: 4, text: '叫错了车' },
  { code: 5, text: '其他原因' },
]
