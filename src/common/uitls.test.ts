/*
 * Pins down the helpers for touches, distances, position, element boxes, value checks and dates by
 * their results, edge cases included.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { feedback } from './feedback'
import {
  getDirection,
  getDistance,
  getLocation,
  getRect,
  isDef,
  isNull,
  isNumeric,
  isObject,
  isString,
  toDateString,
} from './uitls'

afterEach(() => void vi.unstubAllGlobals())

/** The end of a move of 100 px at an angle; 90 is down. */
const at = (angle: number): [number, number] => [
  100 * Math.cos((angle * Math.PI) / 180),
  100 * Math.sin((angle * Math.PI) / 180),
]

// Screen y grows downwards, so -90 is up. The results are 0 for a move too short to count, 1 up, 2
// down, 3 left and 4 right; sideways gives way to up or down between 19 and 21 degrees off the
// horizontal.
test.each([
  [[4, 4], 0],
  [[5, 0], 4],
  [at(-90), 1],
  [at(-21), 1],
  [at(-19), 4],
  [at(19), 4],
  [at(21), 2],
  [at(159), 2],
  [at(161), 3],
  [at(-161), 3],
  [at(-159), 1],
])('a touch that moves by %j goes direction %i', ([x, y], direction) => {
  expect(getDirection(10, 10, 10 + x, 10 + y)).toBe(direction)
})

test('distances', () => {
  expect(getDistance(28.2, 112.9, 28.2, 112.9)).toEqual({ distance: 0, distance_str: '0.00/m' })
  // One degree of latitude.
  expect(getDistance('28', '113', 29, 113)).toEqual({
    distance: 111.3195,
    distance_str: '111.32/km',
  })
  // On the equator a degree of longitude is as long as one of latitude: 111.3195 km × 0.005 is
  // about 556.60 m, and below a kilometre the text is in metres.
  expect(getDistance(0, 113, 0, 113.005).distance_str).toBe('556.60/m')
})

test('without a fix the position is Beijing, and the user is told', async () => {
  vi.stubGlobal('navigator', {})
  const location = getLocation()
  // Read before the await, since the mask has to be up while the position is sought and gone once
  // it is settled.
  expect(feedback.masks.map(({ text }) => text)).toEqual(['请稍后...'])
  expect(await location).toEqual({ latitude: 39.909, longitude: 116.39742 })
  expect(feedback.masks).toEqual([])
  expect(feedback.toast).toBe('获取用户当前的位置失败')
})

// An empty selector is an error, while one that matches nothing resolves to undefined, which
// callers have to expect.
test('the box of an element in a component', async () => {
  const component = { $el: document.createElement('div') } as never
  await expect(getRect('', component)).rejects.toThrow('Parameter is empty')
  expect(await getRect('b', component)).toBeUndefined()
})

test.each<[name: string, (value: unknown) => boolean, yes: unknown[], no: unknown[]]>([
  ['isDef', isDef, [0, '', false], [null, undefined]],
  [
    'isNull',
    isNull,
    [null, undefined, '', 'null', 'undefined', [], {}],
    [0, false, '0', [0], { a: 1 }],
  ],
  ['isNumeric', isNumeric, ['12', '1.50', 7], ['-1', '1.', '.5', '', '1e3']],
  ['isObject', isObject, [{}], [[], null, new Date()]],
  ['isString', isString, [''], [1, null]],
])('%s', (_name, is, yes, no) => {
  // Filtering for the wrong answers makes a failure list the very values that were misjudged.
  expect(yes.filter(value => !is(value))).toEqual([])
  expect(no.filter(is)).toEqual([])
})

test('toDateString takes an empty value for now', () => {
  expect(toDateString('2026-01-05 08:30:00', 'yyyy/MM/dd HH:mm')).toBe('2026/01/05 08:30')
  expect(toDateString(0, 'yyyy')).toBe(String(new Date().getFullYear()))
})
