/*
 * Mounts the scan component under a provided screen, feeds it from the simulated scanner and
 * collects what reaches the page's events. Codes are announced while the screen is visible;
 * covering the screen or unmounting the component silences them.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createApp, nextTick, ref } from 'vue'
import { pageEvents } from '@/common/events'
import { simulated } from '@/platform/simulated'
import Scan from './scan.vue'
import { openScreen } from './useScreen'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  pageEvents.clear()
})

test('while the page is shown, the scanner in the hand announces its codes', async () => {
  const codes: string[] = []
  pageEvents.on('newbarcode', ({ code }) => codes.push(code))
  const visible = ref(true)
  const app = createApp(Scan).provide(openScreen, { query: ref({}), visible })
  app.mount(document.createElement('div'))
  const scan = (code: string, later = 400) => {
    simulated.scan(code)
    vi.advanceTimersByTime(later)
  }

  scan('6901', 100)
  // 'twice' comes only 100 ms after '6901' and is dropped; '6902' comes 400 ms after that and
  // counts.
  scan('twice')
  scan('6902')
  // A person types slower.
  dispatchEvent(new KeyboardEvent('keydown', { key: '9' }))
  vi.advanceTimersByTime(200)
  dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }))
  expect(codes).toEqual(['6901', '6902'])

  visible.value = false
  await nextTick()
  scan('covered')
  visible.value = true
  await nextTick()
  scan('6903')
  app.unmount()
  scan('closed')
  expect(codes).toEqual(['6901', '6902', '6903'])
})
