import { locationOn } from '@/platform/locationOn'
import { position } from '@/platform/position'
import { openSettings } from '@/platform/settings'
import { commit, state } from '@/state'
import { requestPermissions } from '@/state/Permissions'
import { xitong } from './config'
import { patiently } from './patiently'
import { type CallSettings, reportService, saysRepeated } from './requests'
import { getStored, setStored } from './storage'

/*
 * Where the user is, as one text: longitude "|" latitude in GCJ-02, empty when nobody knows. (Mind
 * that `getDistance` takes the latitude first.)
 */

const MAY_ASK = 100
const REFUSED = 101

/** Whether the user lets the app know where they are; asks them where the system wants that. */
async function mayLocate(isAsked: boolean) {
  const allowed = (await requestPermissions('ACCESS_FINE_LOCATION', isAsked)) === 1
  setStored('permissNum', allowed ? MAY_ASK : REFUSED)
  return allowed
}

/** Mode 2: a popup has just obtained the permission. What nobody `isAsked` for explains no refusal. */
export async function checkOpenGPSService(mode?: number, isAsked = true) {
  const on = await locationOn()
  if (on && mode !== 2) return (await mayLocate(isAsked)) ? erciLoaction() : defaultLocation()
  setStored('permissNum', MAY_ASK)
  return on ? erciLoaction() : defaultLocation()
}

/** For whoever wants to be located: while the device's location service is off, its settings open. */
export async function canLocate(isAsked = true) {
  if (await locationOn()) return mayLocate(isAsked)
  if (isAsked) openSettings(xitong === 'IOS' ? 'app' : 'location')
  return false
}

/** Where the device has last found itself. Indoors that takes seconds, so the next screens take it over. */
let found = { place: '', at: 0 }
const HOLDS = 60_000
const isHere = () =>
  found.place && found.place === state.latOrlongitude && Date.now() - found.at < HOLDS

/** For screens that look around as they open: on Android, only the home page asks at that moment. */
export async function locate(isAsked = true) {
  if (xitong === 'Android' && Number(getStored('permissNum')) !== MAY_ASK) return defaultLocation()
  return isHere() ? found.place : checkOpenGPSService(undefined, isAsked)
}

/** The device's own position, else the platform's default. */
export async function erciLoaction() {
  const place = await position('gcj02')
  if (!place) return defaultLocation()
  found = { place: `${place.lon}|${place.lat}`, at: Date.now() }
  return remember(found.place)
}

/** What the service has named so far: screens may still hold an earlier one. */
const standIns = new Set([''])
/** Only from there can be told how far away something is: the platform's default position is nobody's. */
export const isOwnPlace = (place: string) => !standIns.has(place)

/** Any code is an answer, but not that the same was asked only just now. */
const answers: CallSettings = {
  success: reply => !saysRepeated(reply),
  refused: false,
  offline: false,
}

/** The platform's default position; rejects when the service can't be reached. */
export async function getDefaultLocation() {
  try {
    const { code, data } = await patiently(() =>
      reportService.get<{ jd: number; wd: number } | null>('/eating/defaultLocation', {}, answers),
    )
    const standIn = Number(code) === 200 && data?.jd && data.wd ? `${data.jd}|${data.wd}` : ''
    standIns.add(standIn)
    return remember(standIn)
  } catch (problem) {
    remember('')
    throw problem
  }
}

const defaultLocation = () => getDefaultLocation().catch(() => '')

function remember(location: string) {
  commit('getLatOrlongitude', location)
  return location
}
