import { Geolocation } from '@capacitor/geolocation'

/** The plugin rejects while the phone's location service is off. */
export const locationOn = () =>
  Geolocation.checkPermissions().then(
    ({ coarseLocation }) => coarseLocation !== 'denied',
    () => false,
  )
