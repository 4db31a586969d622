import type { Platform } from '../platform'
import { findSpec } from './cart'
import { demoBindings, demoCustomerShops } from './customerShops'
import { move, timeText } from './orders'
import type { CartLine, Order } from './shop'

/** One shop on a driver's run. */
export interface Stop {
  id: number
  /** Who drives there: the `memberId` of a driver. */
  sjid: number
  carNumber: string
  /** The order that is brought, unless its buyer is not played here. */
  ddid?: number
  name: string
  code: string
  address: string
  remark: string
  phone: string
  lon: number
  lat: number
  latest: string
  state: 'loaded' | 'underWay' | 'delivered'
  deliveredAt: string
  settled: boolean
  /** Goods are to be brought back from there. */
  retrieve: boolean
  parcels: Parcel[]
}

export interface Parcel {
  n15538id: number
  n15536id: number
  cpmc: string
  tupian: string
  hjbh: number
  sl: number
  dw: string
  sz: string
  tkr: string
  tksj: string
  ticked: boolean
  /** The driver has reported that it is not there. */
  missing: boolean
}

type DemoStop = [
  state: Stop['state'],
  name: string,
  address: string,
  remark: string,
  lon: number,
  lat: number,
  latest: string,
]

const morning: DemoStop[] = [
  [
    'delivered',
    '老街牛肉粉(洞井店)',
    '雨花区洞井路 45 号',
    '门口有红灯笼',
    113.0162,
    28.1018,
    '06:00',
  ],
  [
    'delivered',
    '辣妹子家常菜',
    '雨花区曙光中路 118 号',
    '从小区东门进，右转第二家',
    113.006,
    28.178,
    '06:20',
  ],
  ['delivered', '老长沙米粉', '天心区坡子街 5 号', '步行街不能停车，停在西侧', 112.97, 28.19, ''],
  ['delivered', '江边鱼庄', '开福区湘江中路 310 号', '后厨在负一楼', 112.965, 28.235, '06:50'],
  [
    'loaded',
    '蒸浏记(望城坡店)',
    '岳麓区望城坡路 12 号',
    '卷闸门旁的小门，按铃',
    112.911,
    28.208,
    '07:30',
  ],
  [
    'loaded',
    '学府食堂二楼',
    '岳麓区枫林三路 99 号',
    '登记后从南门进，货梯到二楼',
    112.898,
    28.2015,
    '07:40',
  ],
  ['loaded', '麓谷小厨', '岳麓区桐梓坡西路 204 号', '', 112.8872, 28.2189, '07:50'],
  [
    'loaded',
    '一碗湘土菜馆',
    '岳麓区麓枫路 61 号',
    '放在收银台后面的冷柜',
    112.8745,
    28.2247,
    '08:10',
  ],
  ['loaded', '阿婆点心坊', '岳麓区尖山路 18 号', '', 112.8665, 28.2168, '08:30'],
]
const packers = ['老谭', '小邓', '阿珍']

const unit = ({ cphtid, shuliang }: CartLine, platform: Platform) => {
  const { goods, spec } = findSpec(platform.shop, cphtid)!
  // Nothing weighs exactly what was ordered.
  const weighed = spec.zxdw === '斤' ? shuliang * spec.units * (0.98 + (cphtid % 7) / 100) : 0
  return {
    cpmc: goods.name,
    tupian: goods.img,
    sl: shuliang,
    dw: '份',
    sz: weighed ? weighed.toFixed(2) : '',
  }
}

/** What the drivers deliver. Every paid order of fresh goods becomes a stop of the driver who plays here. */
export function makeDeliveries(platform: Platform) {
  const { shop } = platform
  const driver = platform.member('driver').memberId
  const stops: Stop[] = []
  let parcelsPacked = 0

  const pack = (id: number, lines: CartLine[], ticked: boolean) =>
    lines.map((line, place) => ({
      ...unit(line, platform),
      n15538id: 880_001 + parcelsPacked++,
      n15536id: id * 100 + place,
      hjbh: 4 + ((id * 5 + place * 3) % 40),
      tkr: packers[place % packers.length]!,
      tksj: timeText(Date.now() - (240 + place) * 60_000),
      ticked,
      missing: false,
    }))

  function add(
    [state, name, address, remark, lon, lat, latest]: DemoStop,
    lines: CartLine[],
    further: Partial<Stop> = {},
  ) {
    const id = 15_001 + stops.length
    const delivered = state === 'delivered'
    stops.push({
      id,
      sjid: driver,
      carNumber: `3-${stops.length + 1}`,
      code: `KH${4021 + stops.length}`,
      phone: `139000${String(31_000 + id).slice(0, 5)}`,
      deliveredAt: delivered ? timeText(Date.now() - (120 - stops.length * 15) * 60_000) : '',
      settled: delivered && stops.length < 2,
      retrieve: stops.length % 5 === 3,
      parcels: pack(id, lines, delivered),
      ...{ state, name, address, remark, lon, lat, latest },
      ...further,
    })
  }

  morning.forEach((demo, place) => {
    const goods = Array.from(
      { length: 5 + ((place * 4) % 9) },
      (_, line) => shop.fresh[(place * 17 + line * 11) % shop.fresh.length]!,
    )
    const lines = goods.map(
      ({ specs }, line) =>
        ({ cphtid: specs[0]!.cphtid, shuliang: 1 + ((line + place) % 4) }) as CartLine,
    )
    add(demo, lines)
  })

  function addOrder({ ddid, memberId, lines }: Order) {
    const { htid } = demoBindings().find(one => one.memberId === memberId && one.current) ?? {}
    const address = demoCustomerShops().find(one => one.htid === htid)
    if (!address) return
    const { dpmc, shdz, zdmj, jd, wd, lxdh } = address
    add(['loaded', dpmc, shdz, zdmj, Number(jd), Number(wd), '08:00'], lines, {
      ddid,
      code: `KH${htid}`,
      phone: lxdh,
    })
  }

  const orderOf = ({ ddid }: Stop) => shop.orders.find(order => order.ddid === ddid)

  return {
    /** Nobody drives to an order that was cancelled on the way. */
    stops() {
      const planned = new Set(stops.map(({ ddid }) => ddid))
      shop.orders
        .filter(({ ddid, hyid, state }) => hyid === 1 && state === 'underWay' && !planned.has(ddid))
        .forEach(addOrder)
      return stops.filter(stop => !['cancelled', 'refunded'].includes(orderOf(stop)?.state ?? ''))
    },
    deliver(stop: Stop) {
      stop.state = 'delivered'
      stop.deliveredAt = timeText(Date.now())
      const order = orderOf(stop)
      if (order?.state === 'underWay') move(order, 'delivered', '商品已送达')
    },
  }
}
