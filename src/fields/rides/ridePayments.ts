import { pageEvents } from '@/common/events'
import { keptRecords } from '@/common/keptRecords'
import { CallError, type CallSettings } from '@/common/requests'
import { findEntry, isCalledOff, isUnpaid, type PlacedOrder } from '@/fields/ordering'
import { taxi } from './records'

/** Rides that are being paid, by their own numbers: each is placed once, and ends once it is paid. */
export const ridePayments = keptRecords<{
  order: PlacedOrder
  /** A friend has the link by which to pay it. */
  withFriend?: boolean
  /** This device has seen the payment. */
  paid?: boolean
  /** The ride service knows of it, too. */
  ended?: boolean
}>('ridePayments')

const RIDES = 67
const silent: CallSettings = { refused: false, offline: false }

/**
 * Every paid ride ends here, whoever has paid: its service has to learn of it, or would charge the
 * ride again. What fails now is repeated when a screen of the rides is shown.
 */
export async function endRide(orderId: string) {
  const sent = { orderId, allowanceAmount: '', caoAllowanceAmount: '' }
  for (let attempt = 1; attempt <= 3 && !ridePayments.of(orderId)?.ended; attempt++) {
    try {
      await taxi.post('taketaxi/usefeeconfirm', sent)
      ridePayments.keep(orderId, { paid: true, ended: true })
      pageEvents.emit('rideEnded', orderId)
    } catch (problem) {
      if (!(problem instanceof CallError)) throw problem
      await new Promise(resolve => setTimeout(resolve, 1000 * attempt))
    }
  }
}

const entryOf = (orderId: string, settings: CallSettings) =>
  // Another service than that of the rides answers: it may send the number as such.
  findEntry(
    ({ takeTaxiOrderId }) => String(takeTaxiOrderId) === String(orderId),
    { tradeId: RIDES },
    settings,
  )

/** Finds the order of a ride that another phone has placed, or this one without an answer. */
export async function findPlaced(orderId: string) {
  const entry = await entryOf(orderId, { mask: '请稍后...' })
  if (!entry || isCalledOff(entry)) return false
  ridePayments.keep(orderId, { order: { orderid: entry.orderId } })
  return true
}

/** Whether a placed ride has been paid by now: by a friend, or while this app was closed. */
export async function isPaid(orderId: string, settings = silent) {
  const known = ridePayments.of(orderId)
  if (!known) return false
  if (!known.paid) {
    const entry = await entryOf(orderId, settings)
    // Its time to pay is over: it has to be placed anew.
    if (entry && isCalledOff(entry)) ridePayments.forget(orderId)
    if (!entry?.payStatus || isUnpaid(entry) || isCalledOff(entry)) return false
  }
  if (!known.ended) endRide(orderId)
  return true
}

/** Ends the rides that have been paid meanwhile. */
export const settleRides = () =>
  Promise.allSettled(ridePayments.ids().map(orderId => isPaid(orderId)))
