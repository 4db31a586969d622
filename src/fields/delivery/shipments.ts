import { computed, reactive, ref, watch } from 'vue'
import type { Amount } from '@/common/amount'
import { isYes, YES } from '@/common/flags'
import { patiently } from '@/common/patiently'
import { useLoad } from '@/components/useLoad'
import { useScreen } from '@/components/useScreen'
import { reportCalls } from './roadCalls'

/** Goods that the warehouse sends to a self-service store, as the lists name them. */
export interface Shipment {
  n000077Id: number
  /** The store. */
  dianid: number
  name: string
  img: string
  address: string
  phone: string
  driver?: string
  driverPhone?: string
  payer?: string
  payerPhone?: string
  /** Who has sent the goods: only the driver's list tells. */
  sender?: string
  senderPhone?: string
  arriveTime: string
  status: string
  notes: string
  /** 100 once the driver has picked the goods up. */
  pickupFlag: number
  latitude: string
  longitude: string
}

export interface ShipmentLine {
  n000078Id: number
  productName: string
  norms: string
  img: string
  unit: string
  num: Amount
  packageNum: Amount
  /** 100 once the driver has ticked the line at the store. */
  tick: number
  status: string | number
}

export interface ShipmentTab {
  type: string
  num: number
  value: string | number
}

/** Waiting for dispatch. */
export const TO_SEND = 30302
/** With the store, which has yet to receive the goods. */
export const AT_STORE = 30261
/** The store has received the goods. */
const RECEIVED = 30262
export const isAtStore = (status: unknown) => [AT_STORE, RECEIVED].includes(Number(status))

export const isTicked = ({ tick }: ShipmentLine) => isYes(tick)
export function markTicked(line: ShipmentLine) {
  line.tick = YES
}
export const isPickedUp = ({ pickupFlag }: Shipment) => isYes(pickupFlag)

interface ShipmentDetail {
  head: Shipment
  lines: ShipmentLine[]
  /** Its code, which only the goods tell. */
  status?: string | number
}
async function shipmentDetail(
  n000077Id: string,
  keyword = '',
): Promise<ShipmentDetail | undefined> {
  const { data } = await reportCalls.get<{
    sendOrderListVo: Shipment
    goodsDetailVos: ShipmentLine[] | null
  } | null>('/offline/send/orderDetail', { n000077Id, keyword })
  if (!data?.sendOrderListVo) return undefined
  const lines = data.goodsDetailVos ?? []
  // A search may have brought none of them.
  const told = lines.length || !keyword ? lines[0] : await shipmentDetail(n000077Id)
  return { head: data.sendOrderListVo, lines, status: told?.status }
}

/** The shipment that a page was opened for; `keyword` narrows its goods down. */
export function useShipment() {
  const n000077Id = useScreen().needed('n000077Id')
  const keyword = ref('')
  let searched = ''
  const detail = useLoad(() => shipmentDetail(n000077Id, searched), undefined)
  /** The shipment itself stays in sight. */
  function search() {
    searched = keyword.value
    return detail.reload()
  }
  /** How it stands by now, with all of its goods, whatever was searched for. */
  const whole = () => patiently(() => shipmentDetail(n000077Id))
  return reactive({ n000077Id, keyword, detail, search, whole })
}

/**
 * The states that shipments are in, as tabs. `show` reads the list anew: once the first state is known
 * or was refused, and then for each other one.
 */
export function useShipmentStates(path: string, otherwise: string | number, show: () => unknown) {
  const position = ref(0)
  const tabs = useLoad(async () => (await reportCalls.get<ShipmentTab[]>(path)).data, [])
  const status = computed(() =>
    tabs.state === 'loading' && !tabs.value.length
      ? undefined
      : (tabs.value[position.value]?.value ?? otherwise),
  )
  watch(status, known => known !== undefined && show())
  return reactive({ position, tabs, status })
}
