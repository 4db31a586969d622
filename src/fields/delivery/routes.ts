import { areaCalls } from './areas'

/** Customers whom one vehicle serves, in the order of `sx` within their area. */
export interface DeliveryRoute {
  xlid: number
  xlname: string
  /** The streets it follows. */
  xlzj: string
  sx: number | string
  sjname: string
  /** Cubic metres. */
  tiji: number | string
  min: number
  max: number
  /** Customers. */
  khs: number
}

export interface RouteArea {
  id: number
  name: string
  /** Routes in it. */
  js?: number
}

interface RouteCustomer {
  dpid: number
  jd: number | string
  wd: number | string
  bm: string
  name: string
  address: string
  lxr: string
  tel: string
  /** Who looks after the customer. */
  gjr: string
  gjrtel: string
}

/** A customer as the search by code finds it. */
export interface FoundCustomer {
  bm: string
  khname: string
  xian: string
  address: string
  gjr: string
  lxr: string
  tel: string
  htid: number
}

export interface RouteStop {
  tkdId: number
  tkdname: string
  dqname: string
  jd: number | string
  wd: number | string
}

export const ROUTES = '/IncreaseInventory/LineManagement/'

export const routeAreas = async () =>
  (await areaCalls.post<RouteArea[]>(`${ROUTES}SelectCustomInformation`)).data

export const routeCustomers = async (xlId: number) =>
  (await areaCalls.post<RouteCustomer[]>(`${ROUTES}SelectCustomByXlId`, { xlId })).data
