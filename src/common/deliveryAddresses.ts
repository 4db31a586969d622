import { addressOfPoint } from './mapService'
import { patiently } from './patiently'
import { storeService } from './requests'

/** Where shop fronts and life services deliver to. */
export interface DeliveryAddress {
  /** Empty until the service has it. */
  deliverAddressId: string | number
  tagId: number
  /** 1 marks the default address. */
  defaultTag: number
  /** The point on the map, in words. */
  locationAddress: string
  /** What the map does not know: building, floor, door. */
  houseNumber: string
  longitude: string | number
  latitude: string | number
  contactName: string
  contactPhone: string
}

/** Splits an address behind its district or county; some name neither. */
export function splitAddress(address: string) {
  // An estate in a county may be a 小区.
  const end = address.search(/[区县]/) + 1
  return { region: address.slice(0, end), street: address.slice(end) }
}

export async function deliveryAddresses(): Promise<DeliveryAddress[]> {
  const path = '/deliveryaddressmanager/deliveryaddresslists'
  const { deliveryAddress } = await patiently(() => storeService.get(path))
  return (deliveryAddress ?? []).map((address: DeliveryAddress) => ({
    ...address,
    locationAddress: address.locationAddress ?? '',
    tagId: Number(address.tagId),
    defaultTag: Number(address.defaultTag),
  }))
}

const operations = { add: 1, change: 2, remove: 3 }

/** The default one is where a checkout has its goods delivered. */
const telling = [
  'locationAddress',
  'houseNumber',
  'contactName',
  'contactPhone',
  'defaultTag',
] as const
const isSame = (one: DeliveryAddress, other: DeliveryAddress) =>
  telling.every(field => String(one[field] ?? '') === String(other[field] ?? ''))

/** An address may lack its point. */
const degrees = (value: string | number) => (Number(value) || 0).toFixed(6)

export async function sendDeliveryAddress(
  operation: keyof typeof operations,
  chosen: DeliveryAddress,
) {
  const { locationAddress: known, longitude, latitude } = chosen
  // Nobody finds a door without its street.
  const locationAddress =
    operation === 'remove' ? known : await addressOfPoint(known, longitude, latitude)
  const address = { ...chosen, locationAddress }
  // A first try may have had no answer.
  if (operation === 'add' && (await deliveryAddresses()).some(known => isSame(known, address)))
    return
  await storeService.post(
    `/deliveryaddressmanager/deliveryaddressoperate?operate=${operations[operation]}`,
    {
      deliverAddressId: address.deliverAddressId,
      tagId: address.tagId,
      defaultTagNo: address.defaultTag,
      locationAddress,
      houseNumber: address.houseNumber,
      longitude: degrees(address.longitude),
      latitude: degrees(address.latitude),
      contactName: address.contactName,
      contactPhone: address.contactPhone,
    },
    {
      once: operation === 'add' ? `${address.contactName} ${address.houseNumber}` : undefined,
    },
  )
}
