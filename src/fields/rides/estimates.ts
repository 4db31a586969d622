import { minus } from '@/common/amount'
import { dateText } from '@/common/period'
import { yuan } from './records'

/** What one kind of car would cost; amounts in fen. */
export interface TaxiEstimate {
  carType: number | string
  carTypeName: string
  price: number
  vipPrice: number
  /** Goes back with the call. */
  priceKey: string
  /** Seconds, and the same as text. */
  duration: number
  durationName: string
}

const isSame = (one: TaxiEstimate) => (other: TaxiEstimate) =>
  Number(one.carType) === Number(other.carType)

/** Chosen kinds of cars, the cheapest first. */
export const choose = (chosen: TaxiEstimate[], estimate: TaxiEstimate) =>
  [...chosen.filter(other => !isSame(estimate)(other)), estimate].sort((a, b) => a.price - b.price)

export const unchoose = (chosen: TaxiEstimate[], estimate: TaxiEstimate) =>
  chosen.filter(other => !isSame(estimate)(other))

export const isChosen = (chosen: TaxiEstimate[], estimate: TaxiEstimate) =>
  chosen.some(isSame(estimate))

/** The kind of car that most people call. */
export const USUAL = 2

/** New estimates take the place of the old ones; of kinds that weren't shown the usual one is chosen by itself. */
export function renewed(
  chosen: TaxiEstimate[],
  fresh: TaxiEstimate[],
  before: TaxiEstimate[],
  usualType = USUAL,
) {
  const kept = chosen.reduce<TaxiEstimate[]>(
    (all, old) => choose(all, fresh.find(isSame(old)) ?? old),
    [],
  )
  const usual = fresh.find(({ carType }) => Number(carType) === usualType)
  return usual && !before.some(isSame(usual)) ? choose(kept, usual) : kept
}

/** What is chosen at a glance. */
export function glance(chosen: readonly TaxiEstimate[], now = Date.now()) {
  const [first] = chosen
  const last = chosen.at(-1)
  if (!first || !last) return { names: '无', price: '0', saved: '0', time: '', window: '' }
  const timed = first.durationName === last.durationName ? first : last
  const clock = (moment: number) => dateText(moment, 'HH:mm')
  return {
    names: chosen.map(({ carTypeName }) => carTypeName).join(','),
    price:
      chosen.length > 1 ? `${yuan(first.vipPrice)}—${yuan(last.vipPrice)}` : yuan(first.vipPrice),
    saved: yuan(minus(last.price, last.vipPrice)),
    time: timed.durationName,
    window: `${clock(now)}-${clock(now + timed.duration * 1000)}`,
  }
}

/** One kind of car is called with its price, several at once with theirs. */
export function callOf(chosen: readonly TaxiEstimate[]) {
  const [only, another] = chosen
  if (another)
    return {
      path: 'moretaketaxiordercar',
      cars: {
        is_simultaneously_call: 1,
        carType: '',
        service_type_price: chosen.map(({ carType, priceKey, price }) => ({
          serviceType: carType,
          estimateKey: priceKey,
          estimatePrice: price,
        })),
      },
    }
  return {
    path: 'taketaxiordercar',
    cars: {
      is_simultaneously_call: 0,
      carType: only!.carType,
      estimatePrice: only!.price,
      estimatePriceKey: only!.priceKey,
    },
  }
}
