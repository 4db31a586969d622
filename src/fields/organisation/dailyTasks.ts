import { getuserinfo } from '@/app/member'
import { memberService, reportCalls } from '@/common/requests'
import { toldAtStart } from '@/common/startAnswers'
import type { MemberInfo } from '@/state/session'

type Id = string | number

/** A store's working day, as its staff, a role or the leader sees it. */
export interface DailyTaskState {
  startTime?: string | null
  storeId: Id
  storeTemplateId: Id
  roleId?: Id | null
  taskData?: TaskPool[] | null
  /** 2: closed, 3: can't be started. */
  ableOpenStore?: Id
}
/** Tasks that are done on one page. */
export interface TaskPool {
  taskPoolId: Id
  taskPoolName?: string
  taskName?: string
  route: string
}
export interface TaskCounts {
  totalTask: Id
  completedTask: Id
  uncompletedTask: Id
}

const CLOSED = 2
const BLOCKED = 3

/** What can be done with the day, and what is said of it. */
export function stageOf({ startTime, ableOpenStore }: DailyTaskState, closedText: string) {
  const able = Number(ableOpenStore)
  if (able === CLOSED) return { text: closedText, starts: false, runs: false }
  if (!startTime) return { text: '未开工', starts: able !== BLOCKED, runs: false }
  return { text: '已开工', starts: false, runs: true }
}

/** "66.67%"; a store without tasks has done them all. What isn't known sorts below the least done. */
export function completion(completed?: Id | null, total?: Id | null) {
  if ((total ?? '') === '') return { share: -1, text: '—' }
  const [done, all] = [Number(completed) || 0, Number(total) || 0]
  if (!all) return { share: 100, text: '100%' }
  const share = (100 * done) / all
  return { share, text: done ? `${share.toFixed(2)}%` : '0.00 %' }
}

export const dayCalls = {
  /** The member number by which the service knows its users. */
  async operator() {
    const ask = async () => (await memberService.post<MemberInfo | null>('member/info')).data
    return (await toldAtStart(getuserinfo, ask))?.ccno ?? ''
  },
  form: <Answer>(path: string, data: Record<string, unknown>, settings = {}) =>
    reportCalls.form<Answer>(`/storemanager/${path}`, data, settings),
}
