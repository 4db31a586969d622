import type { Amount } from '@/common/amount'
import { reportCalls } from '@/common/requests'

type Id = string | number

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
  dw: string
  /** Received, ordered, and what may come beyond that. */
  shNums: Amount
  bhNums: Amount
  duo?: Amount
  /** 100: not without a picture. */
  isYaoPaizhao?: Id
  picture?: string[] | string | null
  sfDy?: Id
  zt?: Id
  children?: { picture?: string; restocker: string; shRq: string; shishouNum: Amount }[] | null
}

/** Names come as a list, or joined by ",". */
export const pictureNames = (pictures?: string[] | string | null) =>
  [pictures ?? []].flat().flatMap(text => text.split(',').filter(Boolean))

/** The calls of a whole field: a text about repeated taps is nobody's business. */
export const receivingCalls = reportCalls.with({ unsaid: ['请勿重复操作'] })

export const savePhotos = (mxids: Id, pictures: readonly string[]) =>
  receivingCalls.post('/experienceStoreReceiving/receivingPhoto', {
    ...{ mxids, pictures: pictures.join() },
  })
export const markLine = (mxId: Id, state: typeof MISSING | typeof REFUSED) =>
  receivingCalls.post('/experienceStoreReceiving/refusalToReturn', { mxId, state })
