/*
 * Keeps members' delivery addresses and answers the calls that list, add, change and remove them.
 * The handlers and addressOf ask platform.keep for the record made by makeAddresses, so an order's
 * address comes from the list its buyer edits. The handlers see one member's rows through own. An
 * edit replaces records.all with a new array, so it has to be read afresh through records.
 */
import { body, type Platform, refuse } from '../../platform'

interface DeliveryAddress {
  deliverAddressId: number
  memberId: number
  tagId: number
  defaultTag: 0 | 1
  locationAddress: string
  houseNumber: string
  longitude: number
  latitude: number
  contactName: string
  contactPhone: string
}

const demoAddresses = (): DeliveryAddress[] => [
  {
    deliverAddressId: 601,
    memberId: 1001,
    tagId: 30418,
    defaultTag: 1,
    locationAddress: '湖南省长沙市岳麓区麓谷大道27号湘味小馆(麓谷店)',
    houseNumber: '后门收货',
    longitude: 112.881,
    latitude: 28.212,
    contactName: '刘姐',
    contactPhone: '13800000001',
  },
  {
    deliverAddressId: 602,
    memberId: 1001,
    tagId: 30417,
    defaultTag: 0,
    locationAddress: '湖南省长沙市岳麓区桐梓坡西路204号麓谷雅苑',
    houseNumber: '7 栋 2 单元 901',
    longitude: 112.8872,
    latitude: 28.2189,
    contactName: '刘姐',
    contactPhone: '13800000001',
  },
  {
    deliverAddressId: 603,
    memberId: 1002,
    tagId: 30417,
    defaultTag: 1,
    locationAddress: '湖南省长沙市开福区林语路88号河畔花园',
    houseNumber: '3 栋 1204',
    longitude: 112.9836,
    latitude: 28.2041,
    contactName: '陈静',
    contactPhone: '13800000002',
  },
]

const ADD = 1
const REMOVE = 3

/**
 * New ids start above the demo ones (601 to 603), so an added address can't share an id with them.
 */
const makeAddresses = () => ({ all: demoAddresses(), nextId: 611 })

/** Where a buyer wants an order, and who is there; empty without an address of theirs. */
export function addressOf(platform: Platform, memberId: number, id: unknown) {
  const found = platform
    .keep(makeAddresses)
    .all.find(one => one.memberId === memberId && one.deliverAddressId === Number(id))
  if (!found) return {}
  const { locationAddress, houseNumber, contactName, contactPhone } = found
  return { address: locationAddress + houseNumber, contactName, contactPhone }
}

export default function deliveryAddresses(platform: Platform) {
  const records = platform.keep(makeAddresses)
  const own = (memberId: number) => records.all.filter(one => one.memberId === memberId)
  const reply = (fields: object) => body({ code: 200, msg: '操作成功', ...fields })

  platform.on('deliveryaddressmanager/deliveryaddresslists', ({ member }) =>
    reply({ deliveryAddress: own(member.memberId) }),
  )
  // A member without a default still gets the success reply, just without address fields. That is
  // also the case after the default is removed, as no other address takes its place.
  platform.on('deliveryaddressmanager/getdefaultaddress', ({ member }) =>
    reply(own(member.memberId).find(({ defaultTag }) => defaultTag) ?? {}),
  )

  platform.on('deliveryaddressmanager/deliveryaddressoperate', ({ data, member }) => {
    const { operate, deliverAddressId, defaultTagNo, ...fields } = data
    const mine = own(member.memberId)
    const old = mine.find(one => one.deliverAddressId === Number(deliverAddressId))
    if (Number(operate) !== ADD && !old) refuse('该地址已不存在')
    // Changing takes the old row out, too; it is pushed again below under its old id.
    records.all = records.all.filter(one => one !== old)
    if (Number(operate) === REMOVE) return
    const defaultTag = Number(defaultTagNo) === 1 ? 1 : 0
    if (defaultTag) for (const one of mine) one.defaultTag = 0
    const { memberId } = member
    const id = old?.deliverAddressId ?? records.nextId++
    // These three come after the spread, so a memberId sent along can't replace the caller's.
    records.all.push({ ...fields, defaultTag, memberId, deliverAddressId: id } as DeliveryAddress)
    // A changed row was pushed to the end; sorting puts 602 back between 601 and 603.
    records.all.sort((a, b) => a.deliverAddressId - b.deliverAddressId)
  })
}
