import { spaced } from '@/common/spaced'
/** One state of the requests, as the service counts them. */
export interface CooperationTab {
  typeName: string
  number: number
  typeID: string
}

/** Somebody who wants to work with the platform. */
export interface CooperationRequest {
  id: number
  name: string
  phone: string
  type: string
  time: string
  beizhu: string
  ischuli: number
  chuliren?: string | null
  chuliTime?: string | null
  chuli?: string | null
}

const PENDING = '待处理'
const PENDING_STATE = 101

export const firstTabs: CooperationTab[] = [
  { typeName: '全部', number: 0, typeID: '' },
  { typeName: PENDING, number: 0, typeID: '101' },
  { typeName: '已处理', number: 0, typeID: '100' },
]

/** What waits for somebody comes second, wherever the service puts it. */
export function arranged(tabs: readonly CooperationTab[]) {
  const pending = tabs.filter(({ typeName }) => typeName === PENDING)
  const others = tabs.filter(({ typeName }) => typeName !== PENDING)
  return [...others.slice(0, 1), ...pending, ...others.slice(1)]
}

export const isPending = ({ ischuli }: CooperationRequest) => Number(ischuli) === PENDING_STATE
export const moment = (time?: string | null) => (time ?? '').replaceAll('-', '/')
/** Who has handled it and when; nothing while nobody has. */
export const handledBy = ({ chuliren, chuliTime }: CooperationRequest) =>
  spaced(chuliren, moment(chuliTime))
