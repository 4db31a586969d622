import { Geolocation } from '@capacitor/geolocation'
import { xitong } from '@/common/config'

/**
 * The plugin rejects while the phone's location service is off. On iPhones a refused permission counts as off, too:
 * both are changed in the settings. Android's is asked for by `requestPermissions`.
 */
export const locationOn = () =>
  Geolocation.checkPermissions().then(
    ({ coarseLocation }) => xitong !== 'IOS' || coarseLocation !== 'denied',
    () => false,
  )
