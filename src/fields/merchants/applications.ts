import type { TagType } from 'vant'
import { toast } from '@/common/feedback'
import { firstNames } from '@/common/firstNames'
import { dateText } from '@/common/period'
import { askReason } from '@/common/reasons'
import { type CallSettings, reportCalls, storeCalls } from '@/common/requests'
import { spaced } from '@/common/spaced'

/** A row of every list of applications and merchants. */
export interface MerchantApplication {
  merchantId: number
  merchantName: string
  status: string
  types?: string
  tradeName?: string
  address?: string
  cityName?: string
  driverAge?: number
  driverId?: number
  discount?: string
  submitTime?: string
  submitter?: string
  notes?: string
  type?: string
  num?: number
  enableFlag?: number
}

export interface ApplicationStatusCount {
  status: string
  /** Unknown until the service has answered. */
  statusId?: string | number
  num?: number
}

export interface Industry {
  name: string
  tradeId: string | number
}

export async function industries(): Promise<Industry[]> {
  const { data } = await reportCalls.get<Industry[] | null>('/allOrder/allTradeList')
  return [{ name: '全部', tradeId: '' }, ...(data ?? [])]
}

export const OWN_SHOPS = 1
export const DRIVERS = 3
/** What the user has applied for: 1 own shops, 3 as a driver. */
export async function ownApplications(
  type: number,
  page: { pageNum: number; pageSize: number; submitTimeSort?: number },
  settings?: CallSettings,
) {
  const everything = { area: '', beginTime: '', ccno: '', city: '', endTime: '', keyword: '' }
  const { data } = await storeCalls.get<MerchantApplication[] | null>(
    '/merchant/merchantList',
    {
      ...everything,
      province: '',
      statusId: '',
      tradeId: '',
      type,
      submitTimeSort: 1,
      ...page,
    },
    settings,
  )
  return data ?? []
}

const states = {
  待确认: { text: '待确认', look: 'danger' },
  待处理: { text: '审核中', look: 'primary' },
  通过: { text: '已通过', look: 'success' },
  拒绝: { text: '审核未通过', look: 'danger' },
} as const
/** What applicants read of their application. */
export const stateOf = ({ status }: MerchantApplication) =>
  states[status as keyof typeof states] ?? { text: status, look: 'success' }

/** How an application stands by now: the list that led to it may be old. */
export async function statusNow({ merchantId, merchantName, status }: MerchantApplication) {
  const anywhere = { area: '', city: '', province: '', beginTime: '', endTime: '' }
  const everything = { submitPeo: '', type: '', tradeId: '', statusId: '', submitTimeSort: '' }
  const asked = { ...anywhere, ...everything, keyword: merchantName, pageNum: 1, pageSize: 20 }
  const { data } = await storeCalls
    .get<MerchantApplication[] | null>('/merchant/merchantCheckList', asked)
    .catch(() => ({ data: null }))
  return data?.find(one => one.merchantId === merchantId)?.status ?? status
}

export const newest = { pageNum: 1, pageSize: 100, submitTimeSort: 2 }
/**
 * The answer to a correction may have been lost, or the list that led here be old: another correction would replace
 * what staff have completed since. Says so.
 */
export async function mayCorrect(type: number, merchantId: unknown) {
  const filed = await ownApplications(type, newest)
  const now = filed.find(row => String(row.merchantId) === String(merchantId))
  if (!now || !['待处理', '通过'].includes(now.status)) return true
  toast(`这份申请已提交，${stateOf(now).text}`)
  return false
}

/** Branches are called like their company, and the next one may stand under the same finger. */
export const whose = ({ merchantName, address }: MerchantApplication) =>
  spaced(merchantName, address)

export const isDriver = ({ tradeName }: MerchantApplication) => tradeName === '打车'

/** The tag colour of a state: under way, done, or back with the applicant. */
export function statusLook(status: string): TagType {
  if (['待处理', '待确认'].includes(status)) return 'warning'
  return status === '通过' ? 'success' : status === '草稿箱' ? 'default' : 'danger'
}

/** When and by whom an application was sent in, and which way it came. */
export const filedBy = ({ submitTime, submitter, types }: MerchantApplication) =>
  [
    submitTime && `提交时间:${dateText(submitTime, 'yyyy-MM-dd HH:mm')}`,
    submitter && `提交人:${submitter}`,
    types && `来源:${types}`,
  ]
    .filter(Boolean)
    .join('  ')

export const APPROVE = 1
export const REJECT = 2
type Verdict = typeof APPROVE | typeof REJECT
export const notesOn = (rows: readonly MerchantApplication[], verdict: Verdict) =>
  `application,${verdict},${rows.map(({ merchantId }) => merchantId)}`
/** What the reviewer has to say, which a rejection can't do without; null for backing out. */
export function askNotes(rows: readonly MerchantApplication[], verdict: Verdict) {
  const about = notesOn(rows, verdict)
  const applications = `${firstNames(rows.map(whose), 2, '个商户')}的申请`
  return verdict === APPROVE
    ? askReason(about, `通过${applications}`, { placeholder: '备注（可不填）' })
    : askReason(about, `驳回${applications}`, { placeholder: '驳回原因' }, '请填写驳回原因')
}
