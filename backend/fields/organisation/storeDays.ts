/*
 * Runs a store's daily checklist: starting and closing the day, counting finished tasks, asking
 * for approval, deciding on requests and reporting per store. Most calls first go through dayOf,
 * which checks the operator, picks the store and fetches the day for a role. A day must be started
 * before it can be closed, and each happens once. Requests wait in the shared approvals until a
 * decision sets their status and the person who decided. Progress is matched to tasks by position,
 * so day.done and tasksOf must keep the same order.
 */
import type { Call } from '../../calls'
import { needs, type Platform, refuse } from '../../platform'
import { idsOf } from '../../records/cart'
import { timeText } from '../../records/orders'
import {
  type Approval,
  dayRoles,
  doneOf,
  storeDaysOf,
  tasksOf,
  totalOf,
} from '../../records/storeDays'
import { offlineStores } from '../../records/stores'

/** Each store has a checklist of its own, and so has each role. */
const TEMPLATE = 3000
/**
 * Leaves room for the store part below it: store 6001 in role 2 gives 3000 + 6001 + 200000 =
 * 209001. The role can be read back only while 3000 plus the store id stays below this value.
 */
const OF_ROLE = 100_000
const templateOf = ({ storeId, roleId }: { storeId: number; roleId: number }) =>
  TEMPLATE + storeId + roleId * OF_ROLE

/** The stores' daily tasks, from the start to the leader's word. */
export default function storeDays(platform: Platform) {
  const records = storeDaysOf(platform)
  const on: Platform['on'] = (path, handler) => platform.on(`storemanager/${path}`, handler)
  // A store named in the request wins over the one the member has chosen, and 6001 is the last
  // resort.
  const chosen = ({ member, data }: Call) =>
    data.storeId || platform.chosenStores.get(member.memberId) || 6001
  // Gives true or refuses, so it can also stand in front of && in a handler.
  const isOwn = ({ data, member }: Call) =>
    data.operatoruserid === member.ccno || refuse('没有这个员工')
  function dayOf(call: Call) {
    isOwn(call)
    const { storeTemplateId, roleId } = call.data
    const day = records.dayOf(chosen(call), roleId)
    // The checklist id is optional, but one that belongs to another store or role is refused.
    if (storeTemplateId && Number(storeTemplateId) !== templateOf(day)) refuse('没有这份清单')
    return day
  }

  on('getstopproofingstarted', call => {
    const { data, member } = call
    const roles = dayRoles.filter(({ accounts }) => accounts.includes(member.account))
    // An empty role asks for the role to be found from the account. With several, the refusal
    // carries them along so that the caller can choose and ask again.
    if (data.roleId === '') {
      if (!roles.length) refuse('您没有日清任务')
      if (roles.length > 1) refuse('请选择角色', 500, roles)
      // Written into the request itself, because dayOf reads the role from there.
      data.roleId = roles[0]!.roleId
    }
    const day = dayOf(call)
    const tasks = tasksOf(day)
    const counts = day.done.map((done, place) => ({ done, total: tasks[place]!.total }))
    return {
      startTime: day.startTime,
      storeId: day.storeId,
      storeTemplateId: templateOf(day),
      roleId: day.roleId,
      ableOpenStore: day.closed ? 2 : 1,
      taskData: tasks
        .filter((_, place) => {
          // What is half done has tasks of both kinds.
          const { done, total } = counts[place]!
          // Target 1 or none shows all tasks, 2 those with work left and 3 those with work done. A
          // task at 2 of 5 appears under both 2 and 3; a target beyond these shows nothing.
          return [true, done < total, done > 0][Number(data.target ?? 1) - 1]
        })
        .map(({ taskPoolId, taskPoolName, route }) => ({ taskPoolId, taskPoolName, route })),
    }
  })
  const counted = (completedTask: number, totalTask: number) => ({
    completedTask,
    totalTask,
    uncompletedTask: totalTask - completedTask,
  })
  on('getalltaskdatastatis', call => {
    const day = dayOf(call)
    return counted(doneOf(day), totalOf(day))
  })
  on('getsingledatatask', call => {
    const day = dayOf(call)
    const tasks = tasksOf(day)
    // The position found here also picks the matching count from day.done.
    const place = tasks.findIndex(({ taskPoolId }) => taskPoolId === Number(call.data.taskPoolId))
    return counted(day.done[place]!, tasks[place]!.total)
  })
  on('startworking', call => {
    const day = dayOf(call)
    // The start time doubles as the mark that the day has begun, so a second start is refused
    // instead of overwriting it.
    if (day.startTime) refuse('今天已经开工')
    day.startTime = timeText(Date.now())
  })
  on('initiateapproval', call => {
    isOwn(call)
    const { storeTemplateId, remark = '' } = call.data
    // This call gets its role from the checklist id: 209001 divided by 100000 and rounded down is
    // 2. A missing or unreadable id gives role 0.
    const roleId = Math.floor((Number(storeTemplateId) || 0) / OF_ROLE)
    records.ask(records.dayOf(chosen(call), roleId), remark)
  })
  on('closeworking', call => {
    const day = dayOf(call)
    if (!day.startTime) refuse('还没有开工')
    if (day.closed) refuse('今天已经结束')
    day.closed = true
  })

  // Flattens a request for the reply: the day is replaced by its store and checklist id, and the
  // person who decided is left out.
  const row = ({ day, asked, decidedBy: _, ...approval }: Approval) => ({
    ...approval,
    createtime: asked,
    storeId: day.storeId,
    storeName: records.storeOf(day.storeId).offlineStoreName,
    storeTemplateId: templateOf(day),
  })
  const waiting = () => records.approvals.filter(({ approveStat }) => approveStat === '申请审批')
  // The first test matters when no operator is sent: undecided requests have no decidedBy either
  // and would otherwise match.
  const decided = ({ data }: Call) =>
    records.approvals.filter(({ decidedBy }) => decidedBy && decidedBy === data.operatoruserid)
  /** Stores only see what has become of their own requests. */
  const toDecide = ({ member }: Call) => (member.account === 'store' ? [] : waiting())
  on('getauditederecordnum', call => ({
    approvedTotal: decided(call).length,
    unapprovedTotal: toDecide(call).length,
  }))
  on('getapprovablerecord', call => isOwn(call) && toDecide(call).map(row))
  on('geauditederecord', call => decided(call).map(row))
  // The store is required, while checklist and request id narrow the result only when they are
  // given.
  on('approvalflow', call => {
    isOwn(call)
    const { data } = call
    return records.approvals
      .filter(({ day }) => day.storeId === Number(data.storeId))
      .filter(
        ({ day }) => !data.storeTemplateId || templateOf(day) === Number(data.storeTemplateId),
      )
      .filter(
        one => !data.storeStaskFlowId || one.storeStaskFlowId === Number(data.storeStaskFlowId),
      )
      .map(row)
  })
  on('handlerapprovablerecord', ({ data }) => {
    const ids = idsOf(data.storeStaskFlowIds)
    const chosenOnes = waiting().filter(one => ids.includes(one.storeStaskFlowId))
    // All or nothing: if even one request is no longer waiting, the call is refused before any of
    // them changes.
    if (!ids.length || chosenOnes.length < ids.length) refuse('该申请已处理')
    // Status 1 approves and every other value rejects. The new status takes a request out of
    // waiting, decidedBy puts it among the decided ones, and an empty remark keeps the earlier
    // notes.
    for (const approval of chosenOnes)
      Object.assign(approval, {
        approveStat: Number(data.status) === 1 ? '审批通过' : '审批驳回',
        notes: data.remark || approval.notes,
        decidedBy: data.operatoruserid,
      })
  })

  on('getstoretaskreport', ({ data }) =>
    offlineStores.map(({ offlineStoreId, offlineStoreName }) => {
      // The report reads each store's day under role 0.
      const day = records.dayOf(offlineStoreId, 0, data.reportDate)
      // The id joins the store with month and day, so store 6001 on a date ending in 05-17 gives
      // 60010517. A day that wasn't started reports midnight, so createtime still carries the
      // date.
      return {
        storeFinishTaskId: Number(
          `${offlineStoreId}${data.reportDate.replaceAll('-', '').slice(4)}`,
        ),
        storeId: offlineStoreId,
        storeName: offlineStoreName,
        createtime: day.startTime || `${data.reportDate} 00:00:00`,
        completedTaskNum: doneOf(day),
        totalTaskNum: totalOf(day),
      }
    }),
  )
  on('getstorefinishtask', ({ data }) => {
    needs(data, 'storeFinishTaskId')
    // Gets the day back from the first ten characters of createtime, not from the task id, which
    // lacks the year.
    const day = records.dayOf(data.storeId, 0, String(data.createtime).slice(0, 10))
    return tasksOf(day).map(({ taskPoolId, taskPoolName, total }, place) => ({
      taskPoolId,
      taskPoolName,
      ...counted(day.done[place]!, total),
    }))
  })
}
