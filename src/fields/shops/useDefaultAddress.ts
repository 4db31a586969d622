import type { DeliveryAddress } from '@/common/deliveryAddresses'
import { storeService } from '@/common/requests'
import { useLoad } from '@/components/useLoad'

/** The address that a member's orders go to unless they say otherwise; there may be none. */
export const useDefaultAddress = () =>
  useLoad(async () => {
    const { contactName, ...address } = await storeService.get(
      '/deliveryaddressmanager/getdefaultaddress',
      {},
      { unsaid: ['重复操作'] },
    )
    return contactName ? ({ contactName, ...address } as unknown as DeliveryAddress) : undefined
  }, undefined)

/** In one line. */
export const addressText = (address?: DeliveryAddress) =>
  address && `${address.locationAddress}${address.houseNumber ?? ''}`

/** What keeps an order from going there: another phone may have changed the address. */
export async function addressProblem(
  address: ReturnType<typeof useDefaultAddress>,
  missing = '请添加收货地址',
) {
  const isShown = address.state === 'here'
  const seen = addressText(address.value)
  await address.reload()
  if (address.state !== 'here') return '收货地址没有加载出来，请稍后再试'
  if (!address.value) return missing
  return isShown && addressText(address.value) !== seen && '收货地址有变动，请核对后再支付'
}
