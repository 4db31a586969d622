import { today } from '@/common/period'
import { type Platform, refuse } from '../platform'
import { timeText } from './orders'
import { offlineStores } from './stores'

/** The working day of a store, or of a role that works for one. */
interface StoreDay {
  storeId: number
  /** 0 for the store's own staff. */
  roleId: number
  day: string
  startTime: string
  closed: boolean
  done: number[]
}
/** A day's closing that the leader is asked to allow. */
export interface Approval {
  storeStaskFlowId: number
  day: StoreDay
  notes: string
  asked: string
  /** What was done of the day when its leader was asked. */
  completedTaskNum: number
  totalTaskNum: number
  phone: string
  approveStat: '申请审批' | '审批通过' | '审批驳回'
  /** The member number of whoever has decided. */
  decidedBy: string
}

const storeTasks = [
  {
    taskPoolId: 1,
    taskPoolName: '门店售后处理',
    total: 4,
    route: 'pages/mendianshouhou/mendianshouhou',
  },
  { taskPoolId: 2, taskPoolName: '库存盘点', total: 6, route: 'pages/Inventorypandian/pandiannew' },
  { taskPoolId: 3, taskPoolName: '标签打印', total: 3, route: 'pages/biaoqiandayin/biaoqiandayin' },
  { taskPoolId: 4, taskPoolName: '门店补货', total: 5, route: 'pages/dianbuhuo/dianbuhuo' },
  {
    taskPoolId: 5,
    taskPoolName: '商品陈列',
    total: 2,
    route: 'pages/shangpinchenlie/shangpinchenlie',
  },
]
/** Roles that have a checklist of their own; the manager has several. */
export const dayRoles = [
  { roleId: 901, roleName: '财务', accounts: ['manager'] },
  { roleId: 902, roleName: '工厂主管', accounts: ['manager', 'warehouse'] },
  { roleId: 903, roleName: '事业部', accounts: ['manager', 'sales'] },
]
const FINANCE = 901
const financeTasks = [
  ['财务付款', 3, 'caiwufukuan'],
  ['结算初审', 4, 'jiesuanchushen'],
  ['结算复审', 4, 'jiesuanfushen'],
  ['核对总数款', 1, 'heduizongshoukuan'],
  ['今日付款出账', 3, 'jinrifukuanchuzhang'],
  ['自营发票', 2, 'ziyingfapiao'],
].map(([taskPoolName, total, page], place) => ({
  taskPoolId: 11 + place,
  taskPoolName: String(taskPoolName),
  total: Number(total),
  route: `pages/caiwurishiriqing/${page}`,
}))
export const tasksOf = ({ roleId }: Pick<StoreDay, 'roleId'>) =>
  roleId === FINANCE ? financeTasks : storeTasks
export const totalOf = (day: StoreDay) => tasksOf(day).reduce((sum, { total }) => sum + total, 0)
export const doneOf = ({ done }: StoreDay) => done.reduce((sum, count) => sum + count, 0)

function makeStoreDays(platform: Platform) {
  const staff = platform.member('store')
  const days: StoreDay[] = []
  const approvals: Approval[] = []
  const storeOf = (id: unknown) =>
    offlineStores.find(({ offlineStoreId }) => offlineStoreId === Number(id)) ??
    refuse('没有这个门店')

  /** A day that nobody has begun yet exists as well. */
  function dayOf(id: unknown, roleId: unknown = 0, day = today()) {
    const { offlineStoreId: storeId } = storeOf(id)
    const role = Number(roleId) || 0
    const found = days.find(
      one => one.storeId === storeId && one.roleId === role && one.day === day,
    )
    if (found) return found
    const isPast = day < today()
    const place = storeId % 3
    const made: StoreDay = {
      storeId,
      roleId: role,
      day,
      startTime: isPast ? `${day} 07:${10 + place}:00` : '',
      closed: isPast,
      done: tasksOf({ roleId: role }).map(({ total }, row) =>
        isPast ? Math.max(0, total - place) : Math.min(total, [2, 1, place, 3, 0, 0][row]!),
      ),
    }
    days.push(made)
    return made
  }

  function ask(day: StoreDay, notes: string, asked = timeText(Date.now())) {
    if (!day.startTime) refuse('还没有开工')
    if (day.closed) refuse('今天已经结束')
    approvals.unshift({
      storeStaskFlowId: 1001 + approvals.length,
      day,
      notes,
      asked,
      completedTaskNum: doneOf(day),
      totalTaskNum: totalOf(day),
      phone: staff.phone,
      approveStat: '申请审批',
      decidedBy: '',
    })
  }
  // Two stores have asked already.
  for (const [place, storeId] of [6002, 6003].entries()) {
    const day = dayOf(storeId)
    day.startTime = `${today()} 07:0${place}:00`
    ask(day, ['盘点差两箱，明早补', '售后未处理完，申请先打烊'][place]!)
  }
  /** A store has done one more task of a kind. */
  function did(storeId: unknown, kind: string) {
    const { done } = dayOf(storeId)
    const place = storeTasks.findIndex(({ taskPoolName }) => taskPoolName === kind)
    done[place] = Math.min(done[place]! + 1, storeTasks[place]!.total)
  }
  return { approvals, storeOf, dayOf, ask, did }
}

/** What stores do each day, and what their leaders allow. */
export const storeDaysOf = (platform: Platform) => platform.keep(makeStoreDays)
