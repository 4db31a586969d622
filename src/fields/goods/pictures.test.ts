import { expect, test } from 'vitest'
import { BANNERS, DESCRIPTIONS, LIST, picturesOnTop } from './useStoredPictures'

test('pictures that a colleague has added stay beside those that were replaced here', () => {
  const of = (list: string, banners: string, descriptions = '') => ({
    [LIST]: [list],
    [BANNERS]: [...banners],
    [DESCRIPTIONS]: [...descriptions],
  })
  expect(picturesOnTop(of('a', 'bc'), of('x', 'by'), of('z', 'bcd', 'e'))).toEqual(
    of('x', 'bdy', 'e'),
  )
  expect(picturesOnTop(of('a', 'b'), of('a', 'b'), of('z', ''))).toEqual(of('z', ''))
})
