import { reportCalls, SILENT } from '@/common/assumedServices'
import { isYes } from '@/common/flags'
import { inPassing } from '@/common/requests'

/** Calls and values that no service has named yet: to be replaced here, and only here. */

export interface CashierType {
  cashierTypeId: string | number
  name: string
  /** 1 while it is switched on. */
  status: number | string
  options?: { cashId: string | number; name: string; status: number | string }[] | null
}
export const cashierTypes = async () =>
  (await reportCalls.get<CashierType[] | null>('/offline/param/cashierTypeList', {}, SILENT))
    .data ?? []

/** In what way a receipt may differ from the order. */
export const receivingKinds = [
  { value: 1, text: '按数量' },
  { value: 2, text: '按比例' },
]
/** Which of them holds for a class of receipts; both can be chosen without an answer, too. */
export const receivingKind = async (lx: number) => {
  const path = '/experienceshopreceivingset/getszlx'
  const settings = { ...inPassing, needsData: true }
  return Number((await reportCalls.post<number | string>(path, { lx }, settings)).data)
}

/** The small classes of what a store sells in a big one. */
export const smallClassesAt = async (shopid: string | number, dlid: string | number) =>
  (
    await reportCalls.post<{ xlid: number; name: string }[] | null>('/shopprice/listTotalxiaolei', {
      shopid,
      dlid,
    })
  ).data ?? []

/** What has become of a discount that a store has asked for. */
export const PENDING = 30346
export const APPROVED = 30347
export const REJECTED = 30348
export interface DiscountRequest {
  id: number
  state: number
  tydProductName: string
  guige?: string
  mdjg: number
  ghPrice: number
  sdate: string
  edate: string
}
export const discountRequests = async (xqId: string | number) =>
  (await reportCalls.post<DiscountRequest[] | null>('/business/dazheShopTijiaoList', { xqId })).data

/** Whether somebody is not to change the terms of store goods. */
export const termsAreClosed = async () =>
  isYes(
    (await reportCalls.get<number | string>('/experienceshopset/caiwurenyuan', {}, SILENT)).data,
  )

interface Clerk {
  ccno: string
  name: string
  phone?: string
}
/** Who works in a store; people join it by their member number. */
export const clerkCalls = {
  list: async (offlineStoreId: string) =>
    (await reportCalls.get<Clerk[] | null>('/offline/param/clerkList', { offlineStoreId })).data ??
    [],
  add: (offlineStoreId: string, ccno: string) =>
    reportCalls.post('/offline/param/addClerk', { offlineStoreId, ccno }),
}

/**
 * Whether the merchant of a goods lets its price change with all others: 100 or 101, and 102 until this is known. A
 * refusal isn't told: the answer counts on the screen all the same.
 */
export const recordPriceAnswer = (cphtId: string | number, tytj: string) =>
  reportCalls.post('/experiencestoreaddproduct/tongyitiaojia', { cphtId, tytj }, { refused: false })

/** What goods of a supplier are sorted by; what has been sold has no known name yet. */
export interface Sales {
  kc?: number
  xiaoliang?: number
}
const by = (field: keyof Sales, way: 1 | -1) => (a: Sales, b: Sales) =>
  way * (Number(a[field] ?? 0) - Number(b[field] ?? 0))
export const sorts = [
  { value: '', text: '默认' },
  { value: 1, text: '库存从多到少', order: by('kc', -1) },
  { value: 2, text: '库存从少到多', order: by('kc', 1) },
  { value: 3, text: '销量从高到低', order: by('xiaoliang', -1) },
  { value: 4, text: '销量从低到高', order: by('xiaoliang', 1) },
]
