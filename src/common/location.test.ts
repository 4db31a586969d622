/*
 * Checks how the user's position is found, with the phone's location service, permission and fix
 * replaced by mocks. `device` sets these up and opens a screen; the tests then look at the
 * returned text, the place in `state`, the stored answer and what the user was asked. The module's
 * last fix and its set of default positions outlive a test and carry over to the next.
 */
import { openScreen } from '@tests/screen'
import { afterEach, expect, test, vi } from 'vitest'
import * as locationOn from '@/platform/locationOn'
import * as permission from '@/platform/permission'
import * as position from '@/platform/position'
import * as settings from '@/platform/settings'
import { state } from '@/state'
import * as config from './config'
import { feedback } from './feedback'
import { canLocate, checkOpenGPSService, getDefaultLocation, isOwnPlace, locate } from './location'
import { getStored } from './storage'

afterEach(() => void vi.restoreAllMocks())

const HERE = '112.9|28.2'
const DEFAULT = '112.976441|28.1947654'

async function device({ on = true, answer = 1 as permission.PermissionAnswer, fix = true } = {}) {
  vi.spyOn(locationOn, 'locationOn').mockResolvedValue(on)
  vi.spyOn(position, 'position').mockResolvedValue(fix ? { lon: 112.9, lat: 28.2 } : null)
  const asked = vi.spyOn(permission, 'permission').mockResolvedValue(answer)
  const screen = await openScreen('/pages/nowhere', { as: 'restaurant' })
  return { screen, asked }
}

// Expected are the place, the stored answer (100 may ask, 101 refused) and how often permission
// was asked. Mode 2 skips the question, since a popup has just settled it; a service that is
// switched off skips it too, and stores 100, not a refusal.
test.each([
  ['agrees', {}, undefined, [HERE, 100, 1]],
  ['has no fix', { fix: false }, undefined, [DEFAULT, 100, 1]],
  ['refuses', { answer: 0 as const }, undefined, [DEFAULT, 101, 1]],
  ['refuses for ever', { answer: -1 as const }, undefined, [DEFAULT, 101, 1]],
  ['has agreed in a popup', {}, 2, [HERE, 100, 0]],
  ['has switched the service off', { on: false }, undefined, [DEFAULT, 100, 0]],
])('the position of a user who %s', async (_, settings, mode, [text, permissNum, questions]) => {
  const { asked } = await device(settings)
  expect(await checkOpenGPSService(mode)).toBe(text)
  expect(state.latOrlongitude).toBe(text)
  expect(getStored('permissNum')).toBe(permissNum)
  expect(asked).toHaveBeenCalledTimes(questions as number)
})

test('what is read again by itself opens no settings and explains no refusal; who asks is told', async () => {
  const openSettings = vi.spyOn(settings, 'openSettings').mockReturnValue()
  await device({ on: false })
  expect(await canLocate(false)).toBe(false)
  expect(openSettings).not.toHaveBeenCalled()
  await canLocate()
  expect(openSettings).toHaveBeenCalledWith('location')

  vi.spyOn(config, 'xitong', 'get').mockReturnValue('Android')
  const { screen } = await device({ answer: -1 })
  expect(await checkOpenGPSService(undefined, false)).toBe(DEFAULT)
  expect(feedback.question).toBeNull()
  expect(await canLocate()).toBe(false)
  await screen.settle()
  expect(feedback.question!.message).toContain('您拒绝了')
})

test('a screen that opens does not ask on Android, unless the user may be asked', async () => {
  const { asked } = await device()
  vi.spyOn(config, 'xitong', 'get').mockReturnValue('Android')
  expect(await locate()).toBe(DEFAULT)
  expect(asked).not.toHaveBeenCalled()
  localStorage.setItem('permissNum', '100')
  // The fix is read afresh: an earlier one is taken over only while it is still the place in
  // `state`, which now holds the default.
  expect(await locate()).toBe(HERE)

  // The next screen doesn't wait for the phone again, unless some time has passed.
  vi.spyOn(position, 'position').mockResolvedValue({ lon: 113, lat: 28.2 })
  expect(await locate()).toBe(HERE)
  // An age of 60,000 ms is already too old: only less than that holds.
  vi.setSystemTime(Date.now() + 60_000)
  expect(await locate()).toBe('113|28.2')
})

test('without a default position nobody knows', async () => {
  const { screen } = await device({ fix: false })
  // Makes the service name `DEFAULT` once, which puts it among the places that are nobody's. The
  // empty answer that follows doesn't take it out again.
  await checkOpenGPSService()
  screen.reply('eating/defaultLocation', { code: 500, msg: '', data: null })
  expect(await getDefaultLocation()).toBe('')
  expect(state.latOrlongitude).toBe('')
  // Screens that still hold it tell no distances from there.
  expect(isOwnPlace(DEFAULT)).toBe(false)

  screen.network.down = true
  // `getDefaultLocation` passes the failure on, while `checkOpenGPSService` turns it into an empty
  // place.
  await expect(getDefaultLocation()).rejects.toThrow()
  expect(await checkOpenGPSService()).toBe('')
})
