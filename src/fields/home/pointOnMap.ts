import { xitong } from '@/common/config'
import { confirm } from '@/common/feedback'
import { locationOn } from '@/platform/locationOn'
import { choosePlace } from '@/platform/place'
import { openSettings } from '@/platform/settings'
import { requestPermissions } from '@/state/Permissions'

type Degrees = string | number

/** Lets the user point at a place on a map, once the phone lets the app locate them. */
export async function pointOnMap(longitude: Degrees, latitude: Degrees) {
  if ((await requestPermissions('ACCESS_FINE_LOCATION')) !== 1) return null
  if (xitong && !(await locationOn())) {
    const agreed = await confirm('定位当前地址需要开启定位开关', { confirm: '去设置' })
    if (agreed) openSettings(xitong === 'IOS' ? 'app' : 'location')
    return null
  }
  const start = { lon: Number(longitude), lat: Number(latitude) }
  return choosePlace(start.lon && start.lat ? start : undefined)
}
