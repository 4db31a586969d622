import { tellEnded, tellWaits } from '../checkout/usePlacing'
import { findOrder, isCalledOff, isUnpaid } from '../orderEntries'
import { toldWaiting, waitingIds, waitingOrder } from '../payment/waitingOrders'
import { continueRefunds } from './refunds'

const silent = { refused: false, offline: false, expired: 'refusal' } as const

/** Orders after which the app was closed or loaded anew: one that still waits for its payment is told. */
export async function tellUntold() {
  const untold = waitingIds().filter(id => {
    const run = waitingOrder(id)?.untold
    // What was placed since the start is still being paid.
    return run && run !== performance.timeOrigin
  })
  let waits = false
  let ended = false
  for (const id of untold) {
    const entry = await findOrder(id, silent)
    // Somebody else's, as long as they aren't signed in.
    if (!entry) continue
    waits ||= isUnpaid(entry)
    ended ||= isCalledOff(entry)
    toldWaiting(id)
  }
  if (waits) await tellWaits()
  if (ended) await tellEnded()
}

/** Money that is under way is no matter of any one page: the start of the app goes on with it. */
export const goOn = () => Promise.allSettled([continueRefunds(), tellUntold()])
