import type { Amount } from '@/common/amount'
import { remark } from '@/common/feedback'
import { patiently } from '@/common/patiently'
import { CallError, isUnanswered, type Reply, storeService, tellBelow } from '@/common/requests'
import { orderBy, type ShelfSource, sorts, UNLIMITED } from '@/fields/goods'
import { session } from '@/state/session'

/** A service that a housekeeping merchant sells. */
export interface HousekeepingItem {
  homemarkingId: string
  homemakingTitle: string
  mainCategory: string | number
  mainCategoryName: string
  subCategory: string | number
  subCategoryName: string
  serviceContent?: string
  serviceExplain?: string
  specifications?: string
  unit?: string | number
  unitName?: string
  originalPrice?: Amount
  membershipPrice?: Amount
  repertoryProperties?: string | number
  repertoryPropertiesName?: string
  repertoryNum?: Amount
  listPictures?: string[] | null
  mainPictures?: string[] | null
  pictureTextDetail?: string[] | null
  upAndDownId?: string | number
  createDate?: string
  todaySales?: Amount
}
export const isUnlimited = ({
  repertoryProperties,
}: Pick<HousekeepingItem, 'repertoryProperties'>) => Number(repertoryProperties) === UNLIMITED

/** A room that a hotel sells. */
export interface HotelRoom {
  hotelId: string
  hotelTitle: string
  mainCategory: string | number
  mainCategoryName: string
  subCategory: string | number
  subCategoryName: string
  housingTypeId: string | number
  housingTypeName: string
  startTime: string
  closingTime: string
  units: string
  originalPrice: string
  membershipPrice: string
  pointsCertificate: string
  listPictures?: string[] | null
  pictureTextDetail?: string[] | null
  upAndDownId?: string | number
  createDate?: string
  n15146?: string | number
  merchantId?: string | number
}

/** Several may share a title: what is sold under it tells them apart. */
const fullName = (title?: string | null, kind?: string | null) =>
  `${title ?? ''}${kind && !title?.includes(kind) ? `(${kind})` : ''}`
export const serviceName = ({ homemakingTitle, specifications }: HousekeepingItem) =>
  fullName(homemakingTitle, specifications)
export const roomName = ({ hotelTitle, housingTypeName }: HotelRoom) =>
  fullName(hotelTitle, housingTypeName)

/** Records that have been here before: they don't go for want of an answer, and their ticks with them. */
const seen = new Set<string>()

/**
 * Every record of a page has a call of its own; one that is refused is left out, and whoever has asked reads why.
 * Where none came, the page has failed.
 */
export async function recordsOf<Row>(
  ids: (string | number)[],
  read: (id: string) => Promise<Row>,
  isAsked = false,
) {
  const answers = await Promise.allSettled(
    ids.map(id => patiently(() => read(encodeURIComponent(id)))),
  )
  const rows: Row[] = []
  let failure: unknown
  for (const [place, answer] of answers.entries()) {
    const id = String(ids[place])
    if (answer.status === 'fulfilled') {
      seen.add(id)
      rows.push(answer.value)
      continue
    }
    const { reason } = answer
    if (!(reason instanceof CallError) || (isUnanswered(reason) && seen.has(id))) throw reason
    if (isAsked) tellBelow(reason)
    failure ??= reason
  }
  if (failure && !rows.length) throw failure
  return rows
}
const ofMerchant = (path: string) => `${path}/${encodeURIComponent(session.shid || 0)}`
/** The list goes on until a page of ids is short, however many records came. */
const paged = <Row>(rows: Row[], ids: unknown[], page: number, size: number) => ({
  rows,
  total: ids.length < size ? 0 : (page + 1) * size,
})

/** What is read before a save must not be taken for unchanged, nor stand in a list without a name. */
function recordIn<Row>(record: Row | null | undefined, reply: Reply) {
  if (record) return record
  const text = '服务没有给出结果，请稍后再试'
  throw new CallError('refused', text, reply, () => remark(text))
}

export async function serviceItem(id: string) {
  const reply = await storeService.get(`/homemarking/getsinglehomemakingdetail/${id}`)
  return recordIn<HousekeepingItem>(reply.homemakingDetail, reply)
}

export const serviceShelf: ShelfSource<HousekeepingItem> = {
  size: 10,
  sorts: sorts(5, 6),
  order: orderBy(row => [
    row.createDate,
    row.originalPrice,
    isUnlimited(row) ? Number.POSITIVE_INFINITY : row.repertoryNum,
  ]),
  countsByClass: true,
  async classes() {
    const { categorys } = await storeService.get(ofMerchant('/homemarking/getmerchantcategory'))
    const classes = (categorys ?? []) as { categoryId: string; categoryName?: string }[]
    return classes.map(one => ({
      subCategoryId: one.categoryId,
      subCategory: one.categoryName ?? '',
    }))
  },
  async states(categoryId) {
    const path = ofMerchant('/homemarking/getHomemakingListCount')
    const counts = await storeService.get(path, { categoryId })
    return [
      { text: '全部', count: counts.all ?? 0, id: '0' },
      { text: '已上架', count: counts.putOnTheShelf ?? 0, id: '1' },
      { text: '已下架', count: counts.takeDownFromTheShelf ?? 0, id: '2' },
    ]
  },
  async rows({ keyword, state, classId }, pageNum, pageSize, isAsked) {
    const { productids } = await storeService.get(ofMerchant('/homemarking/getHomemakingList'), {
      productName: keyword,
      tag: state || '0',
      pageNum,
      pageSize,
      categoryId: classId,
    })
    const ids = (productids ?? []) as string[]
    return paged(await recordsOf(ids, serviceItem, isAsked), ids, pageNum, pageSize)
  },
}

export async function hotelRoom(id: string) {
  const reply = await storeService.get<{ hotelDetail?: HotelRoom | null } | null>(
    `/hotelmanagement/getsinglehoteldetail/${id}`,
  )
  return recordIn(reply.data?.hotelDetail, reply)
}

export const roomShelf: ShelfSource<HotelRoom> = {
  everything: '全部类别',
  // Rooms have no stock to go by.
  sorts: sorts(5, 6).slice(0, 4),
  order: orderBy(row => [row.createDate, row.originalPrice]),
  async classes() {
    const { data } = await storeService.get<
      { subCategory: string; subCategoryId: string | number }[] | null
    >('/Department/Departmentxiaolei', { merchantId: session.shid })
    return data ?? []
  },
  async states() {
    const { data } = await storeService.post<
      { statusName: string; number: Amount; statusID: string | number }[] | null
    >(ofMerchant('hotelmanagement/gethotellistcount'))
    return (data ?? []).map(({ statusName, number, statusID }) => ({
      text: statusName,
      count: number,
      id: statusID,
    }))
  },
  async rows({ keyword, state, classId }, pageNum, pageSize, isAsked) {
    const { data } = await storeService.form<{ productids?: string[] | null } | null>(
      ofMerchant('/hotelmanagement/getHomemakingList'),
      { categoryId: classId, pageNum, pageSize, productName: keyword, tag: state || 0 },
    )
    const ids = data?.productids ?? []
    return paged(await recordsOf(ids, hotelRoom, isAsked), ids, pageNum, pageSize)
  },
}

/** 1 puts goods on the shelf, 2 takes them off; rooms are named in `cpid` one by one. */
export const shelve = (operation: 1 | 2, ids: { productIds: string; cpid?: string }) =>
  storeService.form('/goods/onoffshelvesoperation', { ...ids, operation })

export const setServiceStock = (ids: string[], repertoryNum: string) =>
  storeService.form('/homemarking/batchmodifyrepertory', {
    homemakingIds: ids.join(),
    repertoryNum,
  })
