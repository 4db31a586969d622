import type { Amount } from '@/common/amount'
import { reportCalls } from '@/common/assumedServices'
import type { Recipient } from './gifts'

/*
 * Calls that the services' own documents do not name. Their paths follow those of the family they
 * belong to; the real ones replace them here.
 */

type Id = string | number

/** What members may have at a store today. */
export interface Benefit {
  n000101Id: Id
  name: string
  img?: string
  price?: Amount
  /** How many are left. */
  left?: Amount
}
export const benefitOfToday = async (offlineStoreId: Id) =>
  (await reportCalls.get<Benefit | null>('/offline/benefits/today', { offlineStoreId })).data

/** Who decides about the gifts of a store; nobody without a phone number. */
export const giftApprover = async (zzdId: Id) =>
  (await reportCalls.get<{ phone?: string } | null>('/giftOfGoods/approver', { zzdId })).data

/** Draws as many members of a store as there are gift packs; they replace those drawn before. */
export const drawRecipients = (zzdId: Id, number: string) =>
  reportCalls.post('/giftOfGoods/generateMembers', { zzdId, number })
export const setRecipientState = (zzdId: Id, { hyh }: Recipient, state: number) =>
  reportCalls.post('/giftOfGoods/memberState', { zzdId, hyh, state })
