import { expect, test, vi } from 'vitest'
import { setStored } from '@/common/storage'
import { actFor, session, setInfo } from './session'

test('a window that is loaded anew goes on for its own merchant, but not for that of somebody else', async () => {
  const loadedAnew = async () => {
    vi.resetModules()
    return (await import('./session')).session.shid
  }
  setInfo({ ccno: 'VM1' })
  actFor(2003)
  // Another window.
  setStored('chosenMerchant', 2005)
  expect(session.shid).toBe(2003)
  expect(await loadedAnew()).toBe(2003)
  setStored('info', { ccno: 'VM2' })
  expect(await loadedAnew()).toBe(2005)
})
