/*
 * Manages delivery routes: their name, order, driver, customers and stops. Every handler works on
 * the shared delivery areas, where a route holds just the ids of its customers and stops. Names
 * and positions are looked up when a list is asked for, from the customer shops and the areas.
 * Changes go through routeOf, which refuses an unknown route before anything is touched.
 */
import { type Platform, refuse } from '../../platform'
import { type CustomerShop, customerShopsOf } from '../../records/customerShops'
import { makeDeliveries } from '../../records/deliveries'
import { deliveryAreasOf, type Route } from '../../records/deliveryAreas'

/** Which customers a vehicle serves, and where it stops. */
export default function routes(platform: Platform) {
  const areas = deliveryAreasOf(platform)
  const deliveries = platform.keep(makeDeliveries)
  const { find, shops } = customerShopsOf(platform)
  const routeOf = (id: unknown) =>
    areas.routes.find(({ xlid }) => xlid === Number(id)) ?? refuse('没有这条线路')
  // Puts the common path in front, so the handlers below name just their last part.
  const on = (path: string, handler: Parameters<Platform['on']>[1]) =>
    platform.on(`IncreaseInventory/LineManagement/${path}`, handler)

  on('SelectCustomInformation', () =>
    areas.counties.map(({ xid, xmc }) => ({
      id: xid,
      name: xmc,
      js: areas.routes.filter(({ qy }) => qy === xid).length,
    })),
  )
  // filter makes a new array, so sorting it leaves the shared order of routes alone. The customer
  // ids are replaced by their number, khs.
  on('SelectLine', ({ data }) =>
    areas.routes
      .filter(({ qy, xlname }) => qy === Number(data.qy) && xlname.includes(data.xlName))
      .sort((a, b) => a.sx - b.sx)
      .map(({ stops: _, customers, sjid, ...route }) => ({
        ...route,
        sjname: deliveries.drivers.find(driver => driver.sjid === sjid)?.name ?? '',
        khs: customers.length,
      })),
  )
  on('InsertLineInformation', ({ data }) => {
    // A new route goes to the end of its county: with three there already, sx becomes 4. Its
    // driver id 0 stands for none, and sjname stays empty until one is set.
    const mates = areas.routes.filter(({ qy }) => qy === Number(data.qy))
    areas.routes.push({
      xlid: areas.nextId(),
      xlname: data.xlName,
      xlzj: data.zj,
      qy: Number(data.qy),
      sx: mates.length + 1,
      sjid: 0,
      tiji: 0,
      min: 0,
      max: 0,
      stops: [],
      customers: [],
    })
  })
  on('UpdateLine', ({ data }) => {
    Object.assign(routeOf(data.xlId), { xlname: data.xlName, xlzj: data.zj })
  })
  on('UpdateLineSort', ({ data }) => {
    routeOf(data.xlId).sx = Number(data.sx)
  })
  on('UpdateLineDriver', ({ data }) => {
    routeOf(data.xlId).sjid = Number(data.sjId)
  })
  on('DeleteLine', ({ data }) => {
    // routeOf refuses an unknown id first, so indexOf cannot give -1, with which splice would
    // remove the last route.
    areas.routes.splice(areas.routes.indexOf(routeOf(data.xlId)), 1)
  })

  const staff = (shop: CustomerShop) => platform.members.find(({ ccno }) => ccno === shop.ryId)
  const card = (shop: CustomerShop) => ({
    bm: `KH${shop.htid}`,
    address: shop.shdz,
    lxr: shop.lxr,
    tel: shop.lxdh,
    gjr: staff(shop)?.uname ?? '',
  })
  // The lookup is taken to succeed for each stored id; DelectCustom below upholds this by storing
  // the htid of a shop it has found.
  on('SelectCustomByXlId', ({ data }) =>
    routeOf(data.xlId)
      .customers.map(htid => find(htid)!)
      .map(shop => ({
        ...card(shop),
        dpid: shop.dprid,
        name: shop.dpmc,
        jd: shop.jd,
        wd: shop.wd,
        gjrtel: staff(shop)?.phone ?? '',
      })),
  )
  on('SelectCustomByBm', ({ data }) => {
    // Takes the number with or without its prefix and in either case: kh12, KH12 and 12 find the
    // same shop. No match answers null, not a refusal.
    const shop = shops.find(({ htid }) => [`KH${htid}`, `${htid}`].includes(data.bm.toUpperCase()))
    if (!shop) return null
    const xian = areas.counties.find(({ xid }) => xid === shop.xid)?.xmc ?? ''
    return { ...card(shop), khname: shop.dpmc, xian, htid: shop.htid }
  })
  // Changes the route's own array in place, and keeps an id from being listed twice.
  const add = (list: number[], id: number) =>
    list.includes(id) ? refuse('已经在这条线路上') : list.push(id)
  // Puts a new array on the route, so a reference to the old one would miss the change. An id that
  // is not there changes nothing.
  const drop = (route: Route, key: 'stops' | 'customers', id: number) => {
    route[key] = route[key].filter(one => one !== id)
  }
  on('DelectCustom', ({ data }) => {
    // Despite its path, this adds a customer to the route.
    add(routeOf(data.xlId).customers, (find(data.htId) ?? refuse('没有这个客户')).htid)
  })
  on('RemoveCustom', ({ data }) => {
    // The request names the shop by dprid while the route stores htid, so it has to be translated
    // first.
    const shop = shops.find(({ dprid }) => dprid === Number(data.dpId))
    drop(routeOf(data.xlId), 'customers', shop?.htid ?? 0)
  })
  on('SelectStopByXlId', ({ data }) => {
    const { stops } = routeOf(data.xlId)
    // The result follows the order of the areas, not the order in which stops were added to the
    // route.
    return areas
      .stops()
      .filter(({ stop }) => stops.includes(stop.dqid))
      .map(({ stop, area }) => ({
        tkdId: stop.dqid,
        tkdname: stop.dqmc,
        dqname: area.dqmc,
        jd: stop.jd,
        wd: stop.wd,
      }))
  })
  on('InsertStop', ({ data }) => {
    add(routeOf(data.xlId).stops, Number(data.tkdId))
  })
  on('RemoveStop', ({ data }) => drop(routeOf(data.xlId), 'stops', Number(data.tkdId)))
}
