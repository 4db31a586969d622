/*
 * Drives the search for nearby shops through a replaced geolocation that first fails, then finds a
 * place, moves and fails again. No request may go out before there is a position, and one that is
 * lost later must not clear the list.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'

const coords = { latitude: 28.2, longitude: 112.95 }

test('nearby shops are looked for once the position is known, as GPS has it', async () => {
  const getCurrentPosition = vi.fn((_, failed) => failed())
  const { userAgent, platform } = navigator
  // The stub has only what is listed here, so the browser's own texts are carried over for code
  // that reads them.
  vi.stubGlobal('navigator', { userAgent, platform, geolocation: { getCurrentPosition } })
  const screen = await openScreen('xinkaifujindianpu', { as: 'sales' })
  await screen.tap('搜索')
  expect(screen.text).toContain('没有得到定位')
  expect(screen.sentTo('newcustomer/nearby')).toEqual([])

  getCurrentPosition.mockImplementation(found => found({ coords }))
  await screen.tap('重新定位')
  expect(screen.sentTo('newcustomer/nearby')).toEqual([{ htmc: '', weidu: 28.2, jingdu: 112.95 }])
  expect(screen.text).toContain('江边鱼庄')

  // Some steps further on, and then indoors.
  const shown = screen.root.querySelector('article')!
  // A minute passes and the device reports that it is online, which makes the screen ask for its
  // position again.
  const looksAgain = async () => {
    await screen.wait(60_000)
    dispatchEvent(new Event('online'))
    await screen.settle()
  }
  getCurrentPosition.mockImplementation(found =>
    found({ coords: { ...coords, latitude: 28.2001 } }),
  )
  await looksAgain()
  expect(screen.sentTo('newcustomer/nearby').at(-1)).toMatchObject({ weidu: 28.2001 })
  getCurrentPosition.mockImplementation((_, failed) => failed())
  await looksAgain()
  // The very same element must still be in the page, so the list was neither emptied nor rebuilt.
  expect(shown.isConnected).toBe(true)
  vi.unstubAllGlobals()
})
