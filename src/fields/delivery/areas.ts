import { sid } from '@/common/config'
import { LOGIN_OR_REPEAT, storeService } from '@/common/requests'

/** The calls of the screens on which the city is divided for deliveries. */
export const areaCalls = storeService.with({ unsaid: LOGIN_OR_REPEAT })

export interface DeliveryCounty {
  xid: number
  xmc: string
}

/** A part of the city with one supplying warehouse. One family of calls knows its county, another its place. */
export interface DeliveryRegion {
  dqid: number
  dqmc: string
  xid?: number
  sid?: string
  /** Communities in it. */
  xqsl?: number
  jd?: number | string
  wd?: number | string
}

interface DeliveryCommunity {
  xqid: number
  xqmc: string
}

/** Where vehicles stop in a region, to serve the restaurants around. */
export interface DockingPoint {
  dqid: number
  dqmc: string
  jd: number | string
  wd: number | string
}

export interface DockingPointPosition {
  id: number
  jd: number | string
  wd: number | string
}

/** A stop point as those see it who bind restaurants and routes to it. */
export interface BindingPoint {
  tkdid: number
  tkdname: string
  /** The region that it lies in. */
  dqname: string
  dpjd: number | string
  dpwd: number | string
}

const REGIONS = '/address_lock/delivery_region/'

export const counties = async () =>
  (await areaCalls.post<DeliveryCounty[]>(`${REGIONS}county/list`, { sid })).data

/** Regions by a part of their name, or those of one county. */
export const regions = async (asked: { keyword: string } | { xid: number | string }) =>
  (await areaCalls.post<DeliveryRegion[]>(`${REGIONS}region/list`, asked)).data

export const addRegion = (dqmc: string, xid: number) =>
  areaCalls.post(`${REGIONS}region/add`, { dqmc, sid, xid }, { once: dqmc })

export const communitiesOf = async (dqid: number, keyword: string) =>
  (await areaCalls.post<DeliveryCommunity[]>(`${REGIONS}community/list`, { keyword, dqid })).data

export const addCommunity = ({ dqid, dqmc, sid, xid }: DeliveryRegion, xqmc: string) =>
  areaCalls.post(
    `${REGIONS}community/add`,
    { dqid, sid, xid, xqmc },
    { once: `${dqmc ?? ''} ${xqmc}` },
  )

export const moveCommunities = (dqid: number, xqids: string) =>
  areaCalls.post(`${REGIONS}community/move`, { dqid, xqids })

export const findCommunities = async (keyword: string) =>
  (await areaCalls.post<DeliveryCommunity[]>(`${REGIONS}community/search`, { keyword })).data

/** Regions and stop points have their ids from one set, and share these calls. */
export const rename = (dqid: number, name: string) =>
  areaCalls.get('/statement/updateRegionname', { dqid, name })

export const place = (dqid: number, jd: number | string, wd: number | string) =>
  areaCalls.get('/statement/localRegion', { dqid, jd, wd })

export const bindingPoints = async () =>
  (await areaCalls.post<BindingPoint[]>('/address_lock/restaurant_location/tkd/list')).data
