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
