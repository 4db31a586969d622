/*
 * Lists and edits how one city is divided for deliveries: areas, their stop points and
 * communities, and the warehouses that supply them. Two families of requests, one for the map
 * positions and one for the counties, work on the same shared area records, so a change through
 * either shows in both. An area points to its county through xid and to its warehouse through
 * warehouse, where 0 means none.
 */
import { type Platform, refuse } from '../../platform'
import { idsOf } from '../../records/cart'
import { type DeliveryArea, deliveryAreasOf, type StopPoint } from '../../records/deliveryAreas'

/**
 * Kept as text because inCity converts the incoming id to a string, so 430100 passes as a number
 * or as text.
 */
const CITY = '430100'

/** How the city is divided for deliveries: areas with their stop points and communities, and the warehouses. */
export default function areas(platform: Platform) {
  const records = deliveryAreasOf(platform)
  const areaOf = (id: unknown) =>
    records.areas.find(({ dqid }) => dqid === Number(id)) ?? refuse('没有这个大区')
  /** Areas and stop points alike. */
  const placeOf = (id: unknown): DeliveryArea | StopPoint =>
    records.stops().find(({ stop }) => stop.dqid === Number(id))?.stop ?? areaOf(id)
  // Works for areas and stop points, as both carry dqmc. A missing or empty word matches every
  // name.
  const named = <Row extends { dqmc: string }>(rows: Row[], word = '') =>
    rows.filter(({ dqmc }) => dqmc.includes(word))
  // A name of blanks trims to an empty string, which || refuses just like a missing one. What gets
  // stored is the trimmed name.
  const checked = (name: string) => name?.trim() || refuse('请填写名称')
  // Gives true or refuses, which lets the county list chain it with &&.
  const inCity = (sid: unknown) => String(sid) === CITY || refuse('这个城市还没有开通')

  // Areas and their stop points.
  platform.on('statement/getxdqqylist', ({ data }) =>
    named(records.areas, data.ssval).map(({ dqid, dqmc, communities, jd, wd }) => ({
      dqid,
      dqmc,
      xqsl: communities.length,
      jd,
      wd,
    })),
  )
  platform.on('statement/addRegion', ({ data }) => {
    inCity(data.sid)
    // This request names no county, so the area goes to the first one; the county list must not be
    // empty.
    records.areas.push(records.newArea(checked(data.ssval), records.counties[0]!.xid))
  })
  platform.on('statement/localRegion', ({ data }) => {
    // Missing, non-numeric and zero coordinates all count as no position chosen.
    if (!Number(data.jd) || !Number(data.wd)) refuse('请选择位置')
    // placeOf looks among the stop points before the areas, so this one request moves either kind.
    Object.assign(placeOf(data.dqid), { jd: Number(data.jd), wd: Number(data.wd) })
  })
  // positions is left out of each row; statement/Ev08vv04 delivers it for a single stop point.
  platform.on('statement/getxdqqyTkdlist', ({ data }) =>
    named(areaOf(data.dqid).stops, data.ssval).map(({ positions: _, ...stop }) => stop),
  )
  platform.on('statement/addRegionTkd', ({ data }) => {
    inCity(data.sid)
    areaOf(data.dqid).stops.push(records.newStop(checked(data.name)))
  })
  platform.on('statement/delTkdlist', ({ data }) => {
    for (const id of idsOf(data.dqids)) records.areas.splice(records.areas.indexOf(areaOf(id)), 1)
  })
  platform.on('statement/updateRegionname', ({ data }) => {
    placeOf(data.dqid).dqmc = checked(data.name)
  })
  // Flattened over all stop points, because an update names only the position and not the stop it
  // belongs to.
  const positions = () => records.stops().flatMap(({ stop }) => stop.positions)
  platform.on('statement/Ev08vv04', ({ data }) => {
    const found = records.stops().find(({ stop }) => stop.dqid === Number(data.c47516))
    return found?.stop.positions ?? refuse('没有这个停靠点')
  })
  platform.on('statement/Ev08vv07', ({ data }) => {
    const position =
      positions().find(({ id }) => id === Number(data.tkdid)) ?? refuse('没有这个点位')
    Object.assign(position, { jd: Number(data.jd), wd: Number(data.wd) })
  })

  // Areas by county, and their communities.
  const regionRow = ({ dqid, dqmc, xid }: DeliveryArea) => ({ dqid, dqmc, xid, sid: CITY })
  platform.on(
    'address_lock/delivery_region/county/list',
    ({ data }) => inCity(data.sid) && records.counties,
  )
  platform.on('address_lock/delivery_region/region/list', ({ data }) =>
    named(records.areas, data.keyword)
      .filter(({ xid }) => !data.xid || xid === Number(data.xid))
      .map(regionRow),
  )
  platform.on('address_lock/delivery_region/region/add', ({ data }) => {
    inCity(data.sid)
    records.areas.push(records.newArea(checked(data.dqmc), Number(data.xid)))
  })
  // The counterpart of named for communities, whose name is in xqmc.
  const withName = (list: DeliveryArea['communities'], word = '') =>
    list.filter(({ xqmc }) => xqmc.includes(word))
  platform.on('address_lock/delivery_region/community/list', ({ data }) =>
    withName(areaOf(data.dqid).communities, data.keyword),
  )
  platform.on('address_lock/delivery_region/community/search', ({ data }) =>
    withName(
      records.areas.flatMap(({ communities }) => communities),
      data.keyword,
    ),
  )
  platform.on('address_lock/delivery_region/community/add', ({ data }) => {
    inCity(data.sid)
    const area = areaOf(data.dqid)
    // The county sent along must be the one the area lies in, otherwise the community would be
    // filed under a different county than requested.
    if (area.xid !== Number(data.xid)) refuse('大区不在这个区县')
    area.communities.push({ xqid: records.nextId(), xqmc: checked(data.xqmc) })
  })
  platform.on('address_lock/delivery_region/community/move', ({ data }) => {
    // Looked up first, so an unknown target is refused before any community has left its area.
    const target = areaOf(data.dqid)
    const moved = idsOf(data.xqids)
    // Takes the chosen communities out of every area, the target included. If 5 is in another area
    // and 9 already in the target, both are removed here and then appended, so 9 isn't doubled.
    const taken = records.areas.flatMap(area => {
      const leaving = area.communities.filter(({ xqid }) => moved.includes(xqid))
      area.communities = area.communities.filter(({ xqid }) => !moved.includes(xqid))
      return leaving
    })
    // Appended only after the pass; otherwise a later step of it could pick up communities that
    // had just been moved.
    target.communities.push(...taken)
  })

  // The warehouses that supply them.
  const suppliedBy = (id: unknown) =>
    records.areas.filter(({ warehouse }) => warehouse === Number(id))
  const choice = ({ dqid, dqmc }: DeliveryArea) => ({ value: dqid, text: dqmc })
  platform.on('address_lock/warehouse/list', () =>
    records.warehouses.map(one => ({ ...one, count: suppliedBy(one.id).length })),
  )
  platform.on('address_lock/warehouse/add', ({ data }) => {
    if (!data.city_id) refuse('请选择地区')
    records.warehouses.push({ id: records.nextId(), text: checked(data.name) })
  })
  platform.on('address_lock/warehouse/region/list', ({ data }) => suppliedBy(data.id).map(choice))
  platform.on('address_lock/warehouse/region/remove', ({ data }) => {
    const area = areaOf(data.dqid)
    // Prevents a request for one warehouse from clearing an area's link to another.
    if (area.warehouse !== Number(data.id)) refuse('仓库没有这个区域')
    area.warehouse = 0
  })
  // A matched value of 100 keeps areas that have a warehouse; any other value keeps those without,
  // since 0 is falsy.
  platform.on('address_lock/warehouse/region/matching', ({ data }) =>
    named(records.areas, data.keyword)
      .filter(({ warehouse }) => Boolean(warehouse) === (Number(data.matched) === 100))
      .map(area => ({
        ...choice(area),
        ckmc: records.warehouses.find(({ id }) => id === area.warehouse)?.text ?? '',
      })),
  )
  platform.on('address_lock/warehouse/region/match', ({ data }) => {
    if (!records.warehouses.some(({ id }) => id === Number(data.id))) refuse('请选择仓库')
    // Assigning replaces an earlier warehouse, so an area has one at most.
    for (const id of idsOf(data.dqids)) areaOf(id).warehouse = Number(data.id)
  })
}
