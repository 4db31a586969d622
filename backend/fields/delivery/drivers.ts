/*
 * Answers a driver's questions about their own work: what each day brought in, and whether they
 * are signed up. The past is not stored: days walks the dates backwards and asks delivered for
 * each total, which is counted from the run for today and worked out from the date for other days.
 * Statistics and the paged list both draw on that walk, while enrolling writes to the kept driver
 * record that enrollShow reads.
 */
import { shiftDays, toDate, today } from '@/common/period'
import { type Call, type Platform, paged, refuse } from '../../platform'
import { makeDeliveries } from '../../records/deliveries'

const FEE = 8.5
const SIGNED_UP = 100
const NOT_SIGNED_UP = 101

/** The drivers' own affairs: signing up for deliveries, and what these have brought in. */
export default function drivers(platform: Platform) {
  const deliveries = platform.keep(makeDeliveries)
  const driver = ({ member }: Call) =>
    deliveries.drivers.find(({ sjid }) => sjid === member.memberId)

  /** Every day but Sunday; today's deliveries are those of the run. */
  function delivered({ member }: Call, date: string) {
    if (date === today())
      return deliveries
        .stops()
        .filter(({ sjid, deliveredAt }) => sjid === member.memberId && deliveredAt).length
    const day = toDate(date)
    // For a driver on the 8th, not a Sunday: 8 * 7 = 56, 56 % 5 = 1, so 10.
    return member.account === 'driver' && day.getDay() ? 9 + ((day.getDate() * 7) % 5) : 0
  }
  function days(call: Call, from: string, to: string) {
    const all: { date: string; total: number }[] = []
    // Dates are compared as strings, which needs year-first, zero-padded text; the newest day
    // comes first.
    for (let date = to; date >= from; date = shiftDays(date, -1))
      all.push({ date, total: delivered(call, date) })
    return all.filter(({ total }) => total)
  }

  platform.on('driver/statistics', call => {
    const [from, to] = [call.data.startTime, call.data.endTime].map(day => shiftDays(day, 0))
    return days(call, from!, to!)
      .filter(({ date }) => date <= today())
      .map(({ date, total }) => {
        // Days of the month divisible by 4 count one miss: a total of 10 then earns 10 * 8.5 - 2 =
        // 83.
        const miss = toDate(date).getDate() % 4 ? 0 : 1
        return { date, total, miss, money: total * FEE - miss * 2 }
      })
  })

  platform.on('driver/enrollShow', call => ({
    name: call.member.uname,
    phone: driver(call)?.phone ?? call.member.phone,
    isEnroll: driver(call)?.signedUp ? SIGNED_UP : NOT_SIGNED_UP,
  }))
  platform.on('driver/enrollDo', call => {
    const known = driver(call) ?? refuse('请先登记为配送员')
    known.signedUp = Number(call.data.type) === SIGNED_UP
  })
  platform.on('driver/enrollList', call => {
    return paged(days(call, shiftDays(today(), -60), today()), call.data).map(
      ({ date, total }) => ({ date, count: total }),
    )
  })
}
