import type { Amount } from '@/common/amount'
import { confirm } from '@/common/feedback'
import { isYes } from '@/common/flags'
import { daysBack, type Period, periodText } from '@/common/period'
import { REPEATED, reportCalls } from '@/common/requests'
import { readCorrections } from '@/components/readCorrections'
import type { Readable } from '@/components/useLoad'

type Id = string | number

/** What lists show until somebody chooses other days; what comes in the morning belongs to it, too. */
export const recentDays = () => daysBack(2)
/** The days of a list in short, if they aren't the usual ones. */
export const otherDays = (period?: Period, usual: Period | undefined = recentDays()) =>
  period && String(period) !== String(usual) && periodText(period)

/** What stands in place of a list: other states and days may well have some. */
export function nothingText(what: string, word: string, days?: Period) {
  if (word.trim()) return `没有找到，看看其他状态${days ? '和时间' : ''}`
  return days ? `${periodText(days)} 没有${what}` : `没有${what}`
}

export const TO_RECEIVE = 30261
export const RECEIVED = 30262
export const MISSING = 30335
export const REFUSED = 30336

/** One delivery to a store, or all of a day. */
export interface ReceivingRecord {
  receivingId: Id
  rq: string
  documenter?: string
  restocker?: string
  type?: string
  nums?: Amount
  driver?: string
  driverTel?: string
}
export interface ReceivingLine {
  mxId: Id
  cphtid: Id
  cpName: string
  mdj: Amount
  yj: Amount
  /** The size that was ordered. */
  dw: string
  /** Received, ordered, and what may come beyond that. */
  shNums: Amount
  bhNums: Amount
  duo?: Amount
  /** 100: not without a picture. */
  isYaoPaizhao?: Id
  picture?: string[] | string | null
  sfDy?: Id
  /** It was listed by day: its figure has a call of its own. */
  isOfDay?: boolean
  /** How it is marked. */
  zt?: Id
  children?: { picture?: string; restocker: string; shRq: string; shishouNum: Amount }[] | null
}

/** What a line is marked as, where its tab doesn't say so. */
export const markText = ({ zt }: ReceivingLine, tab: number) =>
  Number(zt) === tab ? undefined : { [MISSING]: '没来', [REFUSED]: '拒收' }[Number(zt)]

/** Names come as a list, or joined by ",". */
export const pictureNames = (pictures?: string[] | string | null) =>
  [pictures ?? []].flat().flatMap(text => text.split(',').filter(Boolean))

/** Of a line and all of its receipts. */
export const allPictures = ({ picture, children }: Pick<ReceivingLine, 'picture' | 'children'>) => [
  ...new Set([picture, ...(children ?? []).map(child => child.picture)].flatMap(pictureNames)),
]
/** Received goods whose pictures are looked at. */
export interface Photographed {
  id: Id
  name: string
  names: readonly string[]
  /** So many are needed. */
  least?: number
}

/** What keeps lines from being received: some goods are not taken in without a picture. */
export function photoProblem(
  lines: readonly (Pick<ReceivingLine, 'isYaoPaizhao' | 'picture'> & {
    cphtid?: Id
    cpName?: string
    productName?: string
  })[],
) {
  const bare = lines.find(
    ({ isYaoPaizhao, picture }) => isYes(isYaoPaizhao) && !pictureNames(picture).length,
  )
  return bare && `${bare.cphtid ?? ''}${bare.cpName ?? bare.productName}请选择照片`
}

/** Reads that somebody's quick taps repeat. */
export const quietReads = reportCalls.with({ unsaid: REPEATED })

export const savePhotos = (mxids: Id, pictures: readonly string[]) =>
  reportCalls.post('/experienceStoreReceiving/receivingPhoto', { mxids, pictures: pictures.join() })
export const markLine = (mxId: Id, state: typeof MISSING | typeof REFUSED) =>
  reportCalls.post('/experienceStoreReceiving/refusalToReturn', { mxId, state })

/** Whether a line is marked, which drops its count: a colleague may have counted it or taken it in meanwhile. */
export async function mayMark<Line>(
  line: Line,
  state: typeof MISSING | typeof REFUSED,
  lines: Readable & { value: readonly Line[] },
  keyOf: (line: Line) => Id,
  textOf: (line: Line) => readonly [name: string, quantity: string],
) {
  const listed = {
    get value() {
      return lines.value.filter(one => keyOf(one) === keyOf(line))
    },
    get state() {
      return lines.state
    },
    reload: lines.reload,
    tellWhy: lines.tellWhy,
  }
  const news = await readCorrections(listed, keyOf, textOf)
  if (news === undefined || !listed.value.length) return false
  return confirm(`${state === MISSING ? '确定没来吗' : '确定拒收吗'}\n${textOf(line)[0]}${news}`)
}
