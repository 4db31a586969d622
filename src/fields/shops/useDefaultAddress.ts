import type { DeliveryAddress } from '@/common/deliveryAddresses'
import { storeService } from '@/common/requests'
import { answered, useLoad } from '@/components/useLoad'
import type { Seen } from '@/fields/ordering'

/** The address that a member's orders go to unless they say otherwise; there may be none. */
export function useDefaultAddress() {
  const address = useLoad(async () => {
    const path = '/deliveryaddressmanager/getdefaultaddress'
    const { contactName, ...more } = await storeService.get(path, {}, { unsaid: ['重复操作'] })
    return contactName ? ({ contactName, ...more } as unknown as DeliveryAddress) : undefined
  }, undefined)

  /** In one house there may be several who order. */
  const shown = () => {
    const { contactName, contactPhone } = address.value ?? {}
    return [addressText(address.value), contactName, contactPhone].join()
  }
  return Object.assign(address, {
    async text() {
      await answered(address)
      return addressText(address.value)
    },
    /** What keeps an order from going there: another phone may have changed the address. */
    async changed(seen: Seen, missing = '请添加收货地址') {
      if (address.known) seen.first('address', shown())
      await address.reload()
      if (address.state !== 'here') return address.problem || '收货地址没有加载出来，请稍后再试'
      if (!address.value) return missing
      return seen.first('address', shown()) !== shown() && '收货地址有变动，请核对后再支付'
    },
  })
}

/** In one line. */
export const addressText = (address?: DeliveryAddress) =>
  address && `${address.locationAddress ?? ''}${address.houseNumber ?? ''}`
