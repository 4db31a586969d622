// Old names that are kept as they are. The app itself only uses `getDistance` and `isNull`: build nothing on the rest.
import type { ComponentPublicInstance } from 'vue'
import { position } from '@/platform/position'
import { distance as distanceText, round } from './amount'
import { masked, toast } from './feedback'
import { dateText, type Moment } from './period'

/** The direction of a move on the screen: 0 is to the right, 90 down, -90 up. */
export const getAngle = (across: number, down: number) => (Math.atan2(down, across) * 180) / Math.PI

/** Which way a touch went: 1 up, 2 down, 3 left, 4 right, 0 nowhere. */
export function getDirection(startX: number, startY: number, endX: number, endY: number) {
  const across = endX - startX
  const down = endY - startY
  if (Math.abs(across) < 5 && Math.abs(down) < 5) return 0
  const angle = getAngle(across, down)
  if (angle >= -160 && angle <= -20) return 1
  if (angle > 20 && angle < 160) return 2
  return Math.abs(angle) >= 160 ? 3 : 4
}

type Degrees = number | string
const radians = (degrees: Degrees) => (Number(degrees) * Math.PI) / 180

const EARTH_RADIUS = 6378.137

/** The way between two points, as the crow flies: kilometres, and the text to show. */
export function getDistance(
  latitude1: Degrees,
  longitude1: Degrees,
  latitude2: Degrees,
  longitude2: Degrees,
) {
  const [from, to] = [radians(latitude1), radians(latitude2)]
  const turn = radians(longitude1) - radians(longitude2)
  const haversine =
    Math.sin((from - to) / 2) ** 2 + Math.cos(from) * Math.cos(to) * Math.sin(turn / 2) ** 2
  const distance = round(2 * Math.asin(Math.sqrt(haversine)) * EARTH_RADIUS, 4)
  return { distance, distance_str: distanceText(distance, '/') }
}

const TITLE_BAR = 45

/** The height of a screen's own title bar, with the phone's status bar above it. */
export function getHeaderHeight() {
  const statusBar = document.body.appendChild(document.createElement('div'))
  statusBar.style.height = 'env(safe-area-inset-top, 0px)'
  const navHeight = statusBar.offsetHeight + TITLE_BAR
  statusBar.remove()
  return { navHeight }
}

/** The device's position in WGS-84; without one, the middle of Beijing. */
export async function getLocation() {
  const place = await masked('请稍后...', () => position('wgs84'))
  if (place) return { latitude: place.lat, longitude: place.lon }
  toast('获取用户当前的位置失败')
  return { latitude: 39.909, longitude: 116.39742 }
}

/** The box of the first element in a component that matches the selector, if there is one. */
export async function getRect(selector: string, component: ComponentPublicInstance) {
  if (!selector) throw new Error('Parameter is empty')
  return (component.$el as Element).querySelector(selector)?.getBoundingClientRect()
}

export const isDef = <T>(value: T): value is NonNullable<T> => value !== null && value !== undefined

/** Whether a field is left out or empty, the way that services write it. 0 and false are values. */
export function isNull(value: unknown) {
  if (typeof value === 'boolean' || typeof value === 'number') return false
  if (Array.isArray(value)) return value.length === 0
  if (typeof value === 'object' && value) return JSON.stringify(value) === '{}'
  return ['null', 'undefined', ''].includes(String(value))
}

/** Digits, and at most a point between them. */
export const isNumeric = (value: unknown) => /^\d+(\.\d+)?$/.test(String(value))

const typeOf = (value: unknown) => Object.prototype.toString.call(value)
export const isObject = (value: unknown): value is Record<string, unknown> =>
  typeOf(value) === '[object Object]'
export const isString = (value: unknown): value is string => typeOf(value) === '[object String]'

/** `dateText`, with the present moment for an empty one. */
export const toDateString = (moment?: Moment | null, pattern?: string) =>
  dateText(moment || new Date(), pattern)
