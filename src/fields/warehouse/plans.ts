import type { Amount } from '@/common/amount'
import { storeCalls } from '@/common/requests'
import { session } from '@/state/session'

type Id = string | number

/** A plan as lists show it: goods that are to come into the warehouse, or to leave it again. */
export interface PlanRecord {
  planId: Id
  planTime: string
  city?: string
  shName?: string
  /** Who has sent it in. */
  planner?: string
  /** How many kinds of goods it holds. */
  kind?: Id
  /** Who has put the goods into stock, and when; empty until then. */
  rkname?: string | null
  rktime?: string | null
}

/** The provincial warehouse. */
export const PROVINCIAL = 6

/** One goods of a recall plan. */
export interface RecallLine {
  cpName: string
  specifications: string
  unit: string
  thuo: Amount
}

export const recallLines = async (recallPlanId: Id) =>
  (await storeCalls.post<RecallLine[]>('plan/findRecallPlanDetailed', { recallPlanId })).data

export const recallPlans = async ([stime, etime]: readonly [string, string]) => {
  const asked = { shId: session.shid, stime, etime }
  return (await storeCalls.post<PlanRecord[]>('plan/findRecallPlan', asked)).data
}

export const deletePlan = ({ planId }: PlanRecord) => storeCalls.form('plan/deletePlan', { planId })
