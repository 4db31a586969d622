/*
 * Plans orders: they are scheduled, given a driver or a date, deleted, and listed beside the stops
 * already on a run. Orders live in an array made once per platform, and each change goes through
 * follow, which keeps an order and its stop in the shared deliveries in step. Handlers get their
 * orders from chosen, which refuses the request before any of them is changed. The list then joins
 * real stops with orders that have none yet.
 */
import { shiftDays, today } from '@/common/period'
import { needs, type Platform, refuse } from '../../platform'
import { idsOf } from '../../records/cart'
import { customerShopsOf } from '../../records/customerShops'
import { makeDeliveries, type Stop } from '../../records/deliveries'
import { parcelRow } from './stops'

const ORDER = 1
const MORE = 4

/** Who plans the day: orders get their place on a run, and a driver. */
export default function scheduling(platform: Platform) {
  const deliveries = platform.keep(makeDeliveries)
  const { shops } = customerShopsOf(platform)
  const nameOf = (id: number) => deliveries.drivers.find(({ sjid }) => sjid === id)
  // Every third shop gets a second order. At place 3 the ids are 66001 + 30 + 1 = 66032 and 66035;
  // steps of ten keep shops from sharing an id.
  const orders = shops
    .filter(({ kind }) => kind === '企业地址')
    .flatMap((shop, place) =>
      [ORDER, ...(place % 3 ? [] : [MORE])].map(kind => ({
        id: 66_001 + place * 10 + kind,
        kind,
        shop,
        day: shiftDays(today(), 1),
        scheduled: false,
        driver: 0,
        stop: undefined as Stop | undefined,
      })),
    )
  type Scheduled = (typeof orders)[number]

  /** What is scheduled for today and has a driver stands on that driver's run. */
  function follow(order: Scheduled, change: Partial<Scheduled>) {
    Object.assign(order, change)
    const { scheduled, driver, day, shop, stop } = order
    // Three things make an order due: scheduled, a driver other than 0, and today as its day.
    // Orders start out for tomorrow, so they first need a change of date.
    const due = scheduled && driver && day === today()
    // The old stop goes when the order is no longer due or has changed drivers. This must come
    // before planning, or the order would keep its place on the former driver's run.
    if (stop && (!due || stop.sjid !== driver)) {
      deliveries.drop(stop)
      order.stop = undefined
    }
    // An existing stop is kept, so scheduling the same order twice does not plan it twice.
    if (due) order.stop ??= deliveries.plan(driver, shop)
  }

  platform.on('other/scheduling/orders', ({ data }) =>
    orders
      .filter(({ kind, day }) => kind === Number(data.type) && day === data.psrq)
      .map(({ id, shop, day, scheduled, driver }) => ({
        id,
        shopName: shop.dpmc,
        time: '07:30',
        addr: shop.shdz,
        deliveryDate: day,
        state: [scheduled && '已排单', nameOf(driver)?.name].filter(Boolean).join(' '),
        sjid: driver,
      })),
  )
  const chosen = (ids: unknown) => {
    const found = orders.filter(({ id }) => idsOf(ids).includes(id))
    if (!found.length) refuse('请勾选订单')
    // One order whose stop has left the loaded state blocks the whole selection, so no request is
    // half carried out.
    if (found.some(({ stop }) => stop && stop.state !== 'loaded')) refuse('已经发车，不能再修改')
    return found
  }
  platform.on('other/scheduling/delete', ({ data }) => {
    for (const order of chosen(data.ids)) {
      // The stop has to be released while the order is still at hand; removing the order alone
      // would leave its stop on the run. The loop runs over chosen's own array, so the splice does
      // not make it skip any.
      follow(order, { scheduled: false })
      orders.splice(orders.indexOf(order), 1)
    }
  })
  platform.on('other/scheduling/schedule', ({ data }) => {
    for (const order of chosen(data.ids)) follow(order, { scheduled: true })
  })
  platform.on('other/scheduling/driver', ({ data }) => {
    for (const order of chosen(data.ids)) follow(order, { driver: Number(data.sjid) })
  })
  platform.on('other/scheduling/date', ({ data }) => {
    // Compared as text, which works for year-first dates; today itself is allowed.
    if (data.psrq < today()) refuse('配送日期不能早于今天')
    for (const order of chosen(data.id)) follow(order, { day: data.psrq })
  })

  platform.on('other/scheduling/list', ({ data }) => {
    needs(data, 'ssid')
    const underWay = deliveries.stops().map(stop => ({
      pdrid: stop.id,
      bh: stop.carNumber,
      dpmc: stop.name,
      address: stop.address,
      xrms: stop.remark,
      sjd: stop.latest,
      sdsj: stop.deliveredAt,
      tel: stop.phone,
      sijitel: nameOf(stop.sjid)?.phone,
      phone: platform.member('sales').phone,
      zjgs: stop.parcels.length,
      zjwcgs: stop.parcels.filter(({ ticked }) => ticked).length,
      data2: stop.parcels.map(parcel => parcelRow(stop, parcel)),
    }))
    // Orders with a stop are left out because underWay already lists that stop.
    const planned = orders
      .filter(({ scheduled, day, stop }) => scheduled && !stop && day === data.psrq)
      .map(({ id, shop, driver }) => ({
        pdrid: id,
        bh: '',
        dpmc: shop.dpmc,
        address: shop.shdz,
        xrms: shop.zdmj,
        sjd: '07:30',
        sdsj: '',
        tel: shop.lxdh,
        sijitel: nameOf(driver)?.phone,
        phone: platform.member('sales').phone,
        zjgs: 0,
        zjwcgs: 0,
        data2: [],
      }))
    const rows = [...(data.psrq === today() ? underWay : []), ...planned]
    // Pages count from 1: page 2 with a page_size of 10 takes rows 10 to 19 after the name filter.
    return rows
      .filter(({ dpmc }) => dpmc.includes(data.name))
      .slice((data.page - 1) * data.page_size, data.page * data.page_size)
  })
  platform.on('other/scheduling/location', ({ data }) => {
    // The id may be that of a stop or of an order, since the list above hands out both as pdrid.
    // If neither is found, both coordinates are empty strings.
    const stop = deliveries.stops().find(({ id }) => id === Number(data.pdrid))
    const shop = orders.find(({ id }) => id === Number(data.pdrid))?.shop
    return { dpjd: stop?.lon ?? shop?.jd ?? '', dpwd: stop?.lat ?? shop?.wd ?? '' }
  })

  platform.on('086i09', ({ data }) => {
    needs(data, 'c50631', 'ccno', 'companyid', 'suoid')
    // A c50629 of 100 asks for drivers with status 1; any other value gives the rest.
    return deliveries.drivers
      .filter(({ status }) => (status === 1) === (Number(data.c50629) === 100))
      .map(({ sjid, name, phone, wakeup }) => ({
        xm: name,
        num: phone,
        起床时间: wakeup,
        配送家数: deliveries.stops().filter(stop => stop.sjid === sjid).length,
      }))
  })
}
