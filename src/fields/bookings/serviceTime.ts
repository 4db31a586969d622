import { computed, reactive, ref, watch } from 'vue'
import type { Amount } from '@/common/amount'
import { keptRecords } from '@/common/keptRecords'
import { dateText, type Moment, toDate, today } from '@/common/period'
import { isRefusal, isRepeated, REPEATED, storeService, tellBelow } from '@/common/requests'
import { useDay } from '@/components/useDay'
import { useLoad } from '@/components/useLoad'
import { type Booked, bookedBefore, type Seen } from '@/fields/ordering'

/** How a service merchant takes orders. */
export interface ReceivingMode {
  merchantId?: string | number
  /** 101: by hand; anything else by itself. */
  mode?: number | string | null
  /** 1: customers book ahead, by so many minutes. */
  advanceReservation?: number | string | null
  reservationTime?: Amount | null
}
export const MANUAL = 101
export const AUTOMATIC = 100

const PATTERN = 'yyyy-MM-dd HH:mm'
const SOON = 30
const LEEWAY = 10 * 60_000

/** The first moment for which a service can be had. */
const earliest = (mode: ReceivingMode | null | undefined, now = Date.now()) => {
  const minutes = Number(mode?.advanceReservation) === 1 ? Number(mode?.reservationTime) || 0 : SOON
  return dateText(now + minutes * 60_000, PATTERN)
}

/** 今天(周三) 14:30, and with its day or year where it is another one. */
export function momentText(moment: Moment, now = today()) {
  const day = dateText(moment)
  if (!day) return ''
  if (day === now) return dateText(moment, '今天(EEE) HH:mm')
  const year = day.slice(0, 4) === now.slice(0, 4) ? '' : 'yyyy年'
  return dateText(moment, `${year}MM月dd日(EEE) HH:mm`)
}

/** By merchant: the time that a customer has picked, until it is ordered. */
export const pickedTimes = keptRecords<Booked>('pickedTimes')
const pickedBefore = (merchantId: string, leeway: number) => {
  // An order that comes back to the cart must not come to be for another day.
  const ordered = bookedBefore()
  if (ordered) {
    pickedTimes.forget(merchantId)
    pickedTimes.keep(merchantId, ordered)
  }
  const moment = pickedTimes.of(merchantId)?.moment
  return moment && moment > dateText(Date.now() - leeway, PATTERN) ? moment : undefined
}

/**
 * When a service is wanted: as early as the merchant can, until the customer picks a time. That still holds for
 * `leeway` milliseconds once it has passed.
 */
export function useServiceTime(merchantId: string, leeway = 0) {
  const proposed = useLoad(async (_, isAsked) => {
    const path = '/homemarking/getorderreceivingmode'
    try {
      const settings = { unsaid: REPEATED }
      const { data } = await storeService.form<ReceivingMode | null>(path, { merchantId }, settings)
      return earliest(data)
    } catch (problem) {
      if (!isRefusal(problem) || isRepeated(problem)) throw problem
      if (isAsked) tellBelow(problem)
      return earliest(null)
    }
  }, undefined)
  const picked = ref(pickedBefore(merchantId, leeway))
  watch(picked, chosen => chosen && pickedTimes.keep(merchantId, { moment: chosen }))
  const moment = computed({
    get: () => picked.value ?? proposed.value,
    set: chosen => {
      picked.value = chosen
    },
  })
  /** After midnight a time of the day before isn't 今天 any more. */
  const day = useDay(today)
  return reactive({
    moment,
    text: computed(() => momentText(moment.value ?? '', day.value)),
    picked,
    propose: () => picked.value || proposed.reload(),
    /** What keeps an order from this time: the page may have been open for long. */
    async problem(seen: Seen) {
      const wanted = seen.first('service time', moment.value)
      await proposed.reload()
      const soonest = proposed.value
      // A merchant who can come earlier by now still comes when the buyer has agreed to.
      if (wanted && soonest && soonest < wanted) picked.value = wanted
      if (!wanted) return soonest ? '请核对服务时间' : '请选择服务时间'
      // Whoever wants it as soon as possible needs a few minutes to pay.
      const leeway = dateText(toDate(soonest ?? wanted).getTime() - LEEWAY, PATTERN)
      if (wanted >= leeway) return false
      return picked.value ? `最早可以预约 ${momentText(soonest!)}` : '服务时间已过，请核对新的时间'
    },
  })
}
