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

/** Splits an address behind its district or, without one, its county; some name neither. */
export function splitAddress(address: string) {
  const end = address.indexOf('区') + 1 || address.indexOf('县') + 1
  return { region: address.slice(0, end), street: address.slice(end) }
}

export async function deliveryAddresses(): Promise<DeliveryAddress[]> {
  const { deliveryAddress } = await storeService.get('/deliveryaddressmanager/deliveryaddresslists')
  return (deliveryAddress ?? []).map((address: DeliveryAddress) => ({
    ...address,
    locationAddress: address.locationAddress ?? '',
    tagId: Number(address.tagId),
    defaultTag: Number(address.defaultTag),
  }))
}

const operations = { add: 1, change: 2, remove: 3 }

export const sendDeliveryAddress = (operation: keyof typeof operations, address: DeliveryAddress) =>
  storeService.post(
    `/deliveryaddressmanager/deliveryaddressoperate?operate=${operations[operation]}`,
    {
      deliverAddressId: address.deliverAddressId,
      tagId: address.tagId,
      defaultTagNo: address.defaultTag,
      locationAddress: address.locationAddress,
      houseNumber: address.houseNumber,
      longitude: Number(address.longitude).toFixed(6),
      latitude: Number(address.latitude).toFixed(6),
      contactName: address.contactName,
      contactPhone: address.contactPhone,
    },
    {
      once: operation === 'add' ? `${address.contactName} ${address.houseNumber}` : undefined,
    },
  )
