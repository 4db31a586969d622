import type { Amount } from '@/common/amount'
import { baseUrl_dev } from '@/common/config'
import { Service } from '@/common/requests'
import { commit } from '@/state'
import { quietCalls } from './stops'

/** The drivers who stand at the same point of their day. */
interface DepartureGroup {
  type: string
  /** By which the service knows the group. */
  state: string | number
  /** Customers, and drivers. */
  sjkefushu: number
  sjshuLiang: number
  list: DepartureDriver[] | null
}

interface DepartureDriver {
  sjid: number
  sjname: string
  chehao: string | null
  sjkefushu: number
  /** Jin. */
  zhongliang: Amount
  /** Customers on the way to, and delivered. */
  psz: number
  ysd: number
  riqi: string
}

export const departureGroups = async () =>
  (await quietCalls.form<DepartureGroup[] | null>('/driver/facheindex', { riqi: '' })).data ?? []

/** Short goods are sent again through a deployment that the build may name. */
export const resendCalls = new Service(baseUrl_dev, { expired: 'refusal' })

export const SHORT = '少货'
const MAY_DEPART = 101
const VIEW_ONLY = 100

export const LOADED = '未发车'
const waits = ({ type }: DepartureGroup) => [LOADED, SHORT].includes(type)

/** Where a car still stands; nowhere once it has left, by another phone or without an answer. */
export async function waitingGroup(sjid: number) {
  const groups = await departureGroups()
  const isThere = ({ list }: DepartureGroup) => list?.some(one => Number(one.sjid) === sjid)
  return groups.filter(group => waits(group) && isThere(group)).at(-1)?.type ?? ''
}

/** Hands a driver over to the panel with their stops, which leads back to `from`; answers its name. */
export function chooseDriver(
  group: DepartureGroup,
  { sjid, sjname, chehao }: DepartureDriver,
  from: 'facheindex' | 'shaohuo',
) {
  commit('smfhpanel', from)
  commit('getsmfhid', sjid)
  commit('smfhname', `${chehao ?? ''} ${sjname ?? ''}`)
  commit('getshzt', waits(group) ? MAY_DEPART : VIEW_ONLY)
  commit('psState', group.state)
  return 'saomapeisongxiangqing'
}

export const mayDepart = (shzt: string | number) => Number(shzt) !== VIEW_ONLY

/** What is said of a driver depends on the group they stand in. */
export function driverNote({ type }: DepartureGroup, driver: DepartureDriver) {
  if (['已报名', '未报名'].includes(type))
    return `${driver.zhongliang ?? '—'}斤 ${driver.sjkefushu ?? '—'}家`
  if (type === '配送中') return `${driver.psz ?? '—'}家`
  return type === '已送达' ? `${driver.ysd ?? '—'}家` : `${driver.sjkefushu ?? '—'}家`
}
