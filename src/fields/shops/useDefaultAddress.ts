import type { DeliveryAddress } from '@/common/deliveryAddresses'
import { storeService } from '@/common/requests'
import { answered, useLoad } from '@/components/useLoad'

/** The address that a member's orders go to unless they say otherwise; there may be none. */
export function useDefaultAddress() {
  const address = useLoad(async () => {
    const path = '/deliveryaddressmanager/getdefaultaddress'
    const { contactName, ...more } = await storeService.get(path, {}, { unsaid: ['重复操作'] })
    return contactName ? ({ contactName, ...more } as unknown as DeliveryAddress) : undefined
  }, undefined)

  /** What stood there at the tap on 去支付; nothing while it was still on its way. */
  let seen: { text?: string } | undefined
  return Object.assign(address, {
    async text() {
      await answered(address)
      return addressText(address.value)
    },
    /** What keeps an order from going there: another phone may have changed the address. `again` as in `Check`. */
    async changed(again: boolean, missing = '请添加收货地址') {
      // In one house there may be several who order.
      const shown = () => {
        const { contactName, contactPhone } = address.value ?? {}
        return { text: [addressText(address.value), contactName, contactPhone].join() }
      }
      if (!again) seen = address.known ? shown() : undefined
      await address.reload()
      if (address.state !== 'here') return address.problem || '收货地址没有加载出来，请稍后再试'
      if (!address.value) return missing
      const isChanged = seen && seen.text !== shown().text
      seen ??= shown()
      return isChanged && '收货地址有变动，请核对后再支付'
    },
  })
}

/** In one line. */
export const addressText = (address?: DeliveryAddress) =>
  address && `${address.locationAddress ?? ''}${address.houseNumber ?? ''}`
