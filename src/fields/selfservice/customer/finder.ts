import { type Amount, discount } from '@/common/amount'
import { dial } from '@/common/dial'
import { checkOpenGPSService, isOwnPlace } from '@/common/location'
import { goBack, openPage } from '@/common/navigation'
import { CallError, reportCalls, tell } from '@/common/requests'
import { wayTo } from '@/common/wayTo'
import { useAction } from '@/components/useAction'

/** A self-service store as customers find it. */
export interface FinderStore {
  storeId: number | string
  storeName: string
  storeAddress?: string
  storeHY?: string
  /** Tenths of the price. */
  storeDiscount?: Amount
  doorstepPhoto?: string
  storeDistance?: Amount
  /** That is how far it is from a place that was searched for, not from the customer. */
  isFromPlace?: boolean
  latitude?: number | string
  longitude?: number | string
  storePhone?: string
}

export const discountText = ({ storeDiscount }: FinderStore) => discount(storeDiscount)
export const distanceText = ({ storeDistance, isFromPlace }: FinderStore) =>
  Number(storeDistance)
    ? `距${isFromPlace ? '所选地点' : '您'}${Number(storeDistance).toFixed(1)}公里`
    : ''

/** Longitude "|" latitude, as the phone names them. */
function positionFields(location: string) {
  const [longitude = '', latitude = ''] = location.split('|')
  return { latitude, longitude }
}
/** Empty when the phone doesn't tell where it is: stores would be far from the platform's default position. */
export async function ownPosition(isAsked = true) {
  const place = await checkOpenGPSService(undefined, isAsked).catch(() => '')
  return isOwnPlace(place) ? place : ''
}

export async function findStores(location: string, page: object, place: object = {}) {
  const { data } = await reportCalls.post<FinderStore[] | null>(
    '/SelectStore/GetAllOrganizationStoreList',
    { ...positionFields(location), sheng: '', shi: '', type: '', ...place, ...page },
  )
  return data
}

/** Makes a store the customer's own, and leads back to where they came from. */
export const useStoreSwitch = (back: 1 | 2 | 3, reread?: () => unknown) =>
  useAction({
    reread,
    mask: '请稍后',
    async call({ storeId }: FinderStore) {
      try {
        return await reportCalls.form('/SelectStore/SelectN112Store', { storeId })
      } catch (problem) {
        // On the login page nobody would be told any more.
        tell(problem)
        if (problem instanceof CallError && problem.message.includes('登录'))
          openPage('/pages/login/login', { back: 1 })
        throw problem
      }
    },
    message: '切换自助店成功',
    done: () => goBack(back),
  })

export const callStore = ({ storePhone }: FinderStore) => dial(storePhone, '未绑定手机号')
export const goToStore = ({ longitude, latitude, storeName, storeAddress }: FinderStore) =>
  wayTo({ lon: longitude, lat: latitude }, storeName, storeAddress)
