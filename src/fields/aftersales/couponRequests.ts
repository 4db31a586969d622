import type { Amount } from '@/common/amount'
import type { Restaurant } from './restaurants'

type Id = string | number

export const WAITING = 1041
export const PASSED = 1042
export const REJECTED = 1043

/** What customer service has asked for to make up with a restaurant. */
export interface CouponRequest extends Partial<Restaurant> {
  /** Lists name the request in their own ways. */
  htqsqid?: Id
  sqid?: Id
  id?: Id
  quanmc?: string
  jine?: Amount
  beizhu?: string
  sqsj?: string
  applicant?: string
  shenheshuoming?: string
}
export const idOf = ({ htqsqid, sqid, id }: CouponRequest) => htqsqid ?? sqid ?? id
