/*
 * Checks that a window keeps its merchant over a reload although storage names another, unless the
 * signed-in member has changed.
 */
import { expect, test } from 'vitest'
import { setStored, visitStorage } from '@/common/storage'
import { resetStore } from '.'
import { actFor, session, setInfo } from './session'

test('a window that is loaded anew goes on for its own merchant, but not for that of somebody else', async () => {
  let loads = 0
  // resetStore clears `acting`, and the session's watcher then removes the stored entry at once,
  // so it is kept aside and put back.
  const loadedAnew = async () => {
    const acting = visitStorage.getItem('acting')!
    resetStore()
    visitStorage.setItem('acting', acting)
    // All modules anew would leave the old ones listening beside them.
    const code: typeof import('./session') = await import(/* @vite-ignore */ `./session?${++loads}`)
    return code.session.shid
  }
  setInfo({ ccno: 'VM1' })
  actFor(2003)
  // Another window.
  setStored('chosenMerchant', 2005)
  expect(session.shid).toBe(2003)
  expect(await loadedAnew()).toBe(2003)
  // The kept entry belongs to VM1, so it is ignored and the stored choice, 2005, counts.
  setStored('info', { ccno: 'VM2' })
  expect(await loadedAnew()).toBe(2005)
})
