/*
 * Keeps the register of drivers and decides which driver serves which self-service store. Drivers
 * are the shared array of the kept deliveries, so additions and edits here reach the code that
 * plans runs. Registration is reached by invitation or from the staff form, both through register,
 * which refuses a duplicate phone. Assigning a store writes to the shipments' served map and also
 * hands over shipments that have not left yet.
 */
import { today } from '@/common/period'
import { needs, type Platform, paged, refuse } from '../../platform'
import { type Driver, makeDeliveries, newDriver } from '../../records/deliveries'
import { shipmentsOf, storeOf } from '../../records/shipments'
import { offlineStores } from '../../records/stores'

const states = ['全部', '在岗', '休息', '请假', '离职']
const EVERYWHERE = '全部'
/**
 * Takes two characters followed by 区 at the very start of the address: 城东区 and a street give 城东区.
 * Any other form of address counts as 未登记.
 */
const countyOf = ({ home }: Driver) => /^.{2}区/.exec(home)?.[0] ?? '未登记'

/** Who drives: the people, and whom each self-service store is served by. */
export default function staff(platform: Platform) {
  const { drivers } = platform.keep(makeDeliveries)
  const shipments = shipmentsOf(platform)
  const driverOf = (id: unknown) =>
    drivers.find(({ sjid }) => sjid === Number(id)) ?? refuse('没有这个司机')
  const on = (path: string, handler: Parameters<Platform['on']>[1], open = false) =>
    platform.on(`DeliveryPersonnel/${path}`, handler, { open })

  on('selectDeliveryPersonnel', ({ data }) => {
    // The code is the position in states, so 1 is 在岗. 0, an empty value or text that is no number
    // lets every driver through.
    const inState = (code: unknown) =>
      drivers.filter(({ status }) => !Number(code) || status === Number(code))
    const group = inState(data.code)
    const areas = [EVERYWHERE, ...new Set(group.map(countyOf))]
    const inArea = (area: string) =>
      group.filter(driver => !area || area === EVERYWHERE || countyOf(driver) === area)
    // The three parts narrow step by step: tabs count all drivers, areas those with the chosen
    // state, and the list those of the chosen area whose name matches.
    return {
      tabs: states.map((title, code) => ({ title, num: inState(code).length, code })),
      areas: areas.map(area => ({ area, count: inArea(area).length })),
      list: inArea(data.area)
        .filter(({ name }) => name.includes(data.sjName))
        .map(driver => ({
          sjId: driver.sjid,
          sjName: driver.name,
          sjTel: driver.phone,
          sftz: driver.notified ? '已通知' : '未通知',
          address: driver.home,
          min: driver.points,
          max: driver.most,
          state: driver.status,
          tz: driver.notified ? 100 : 101,
          km: driver.radius,
          qcdk: driver.wakeup,
        })),
    }
  })
  const register = (name: string, phone: string) => {
    if (!name || !phone) refuse('请填写姓名和电话')
    if (drivers.some(one => one.phone === phone)) refuse('这个电话已经登记过')
    // The id is taken before the push: with 8 drivers registered, the next gets 1108.
    const driver = newDriver(1100 + drivers.length, name, phone)
    drivers.push(driver)
    return driver
  }
  // Whoever scans the invitation has no login yet.
  on(
    'addDeliveryPersonnelDetails',
    ({ data }) => {
      // The code must be present, since this path is open to callers without a login.
      needs(data, 'code')
      register(data.sjName, data.sjTel)
    },
    true,
  )
  on('saveDeliveryPersonnelDetails', ({ data }) => {
    // The presence of sjId, not its value, decides between editing and registering; an unknown id
    // is refused. The assignment after it fills in the remaining fields for both.
    const driver = 'sjId' in data ? driverOf(data.sjId) : register(data.sjName, data.sjTel)
    Object.assign(driver, {
      name: data.sjName,
      phone: data.sjTel,
      home: data.address,
      wakeup: data.qcdk,
      status: Number(data.state),
      notified: Number(data.tz) === 100,
      radius: data.km && Number(data.km),
      points: data.min && Number(data.min),
      most: data.max && Number(data.max),
    })
  })

  // Paging comes before the mapping, so drivers are looked up just for the stores on the page.
  on('selectStoreDriver', ({ data }) =>
    paged(
      offlineStores.filter(one =>
        `${one.offlineStoreId}${one.offlineStoreName}`.includes(data.keyword),
      ),
      data,
    ).map(one => ({
      id: one.offlineStoreId,
      communityName: one.offlineStoreName,
      communityAddress: one.address,
      longitude: one.longitude,
      latitude: one.latitude,
      sjname:
        drivers.find(({ sjid }) => sjid === shipments.driverFor(one.offlineStoreId))?.name ?? '',
    })),
  )
  on('selectDriverOption', ({ data }) =>
    drivers
      .filter(({ name, status }) => status === 1 && name.includes(data.sjname))
      .map(({ sjid, name, car }) => ({ sjid, sjname: name, mainname: `${name} ${car}`.trim() })),
  )
  on('updateStoreDriver', ({ data }) => {
    // An unknown driver is refused here, before the store's assignment changes.
    const { sjid } = driverOf(data.sjid)
    shipments.served.set(Number(data.id), sjid)
    // What is still in the warehouse leaves with the new one, today's only if nobody wants more.
    const last = Number(data.tomorrow) === 100 ? '9' : today()
    // Due days are compared as text. '9' sorts after any date beginning with 2, so a tomorrow of
    // 100 takes in later shipments too; otherwise the limit is today. A shipment without a due day
    // counts as due today, and those past 30302 keep their driver.
    for (const shipment of shipments.all)
      if (storeOf(shipment).offlineStoreId === Number(data.id) && shipment.state === 30302)
        if ((shipment.due ?? today()) <= last) shipment.driver = sjid
  })
}
