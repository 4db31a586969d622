import { shiftDays, today } from '@/common/period'
import type { Platform } from '../platform'
import { afterSalesOf } from './afterSales'
import { findSpec } from './cart'
import { isPutAside } from './communityCart'
import { type CustomerShop, customerShopsOf } from './customerShops'
import { arrivalOf, DELIVERED, DEPARTED, move, timeText } from './orders'
import type { CartLine, Order } from './shop'
import { offlineStores } from './stores'

/** One shop on a driver's run. */
export interface Stop {
  id: number
  /** Who drives there: the `memberId` of a driver. */
  sjid: number
  carNumber: string
  /** The order that is brought, unless its buyer is not played here. */
  ddid?: number
  /** The customer, unless it is not among the platform's own. */
  htid?: number
  name: string
  code: string
  address: string
  remark: string
  /** The self-service store that it belongs to. */
  store: string
  phone: string
  lon: number
  lat: number
  latest: string
  state: 'loaded' | 'underWay' | 'delivered'
  deliveredAt: string
  settled: boolean
  /** Goods are to be brought back from there. */
  retrieve: boolean
  /** They have been. */
  retrieved?: boolean
  parcels: Parcel[]
}

export interface Parcel {
  n15538id: number
  /** The line of its order. */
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
  /** Whose goods it holds, and whether the driver has collected it there. */
  mcid: number
  shid: number
  fetched: boolean
}

/** Who may be sent out with deliveries. */
export interface Driver {
  /** Their `memberId`. */
  sjid: number
  name: string
  phone: string
  car: string
  signedUp: boolean
  /** Shops of another run that they have yet to accept. */
  offered: number
  /** Where they live. */
  home: string
  /** 在岗, 休息, 请假 or 离职. */
  status: number
  /** Whether they are told of new runs. */
  notified: boolean
  /** How far from home they drive (km), and when they clock in at the latest. */
  radius: number
  wakeup: string
  /** How many shops they usually serve, and can serve at most. */
  points: number
  most: number
}

/** What a driver starts with. */
export const newDriver = (sjid: number, name: string, phone: string): Driver => ({
  sjid,
  name,
  phone,
  car: '',
  signedUp: false,
  offered: 0,
  home: '',
  status: 1,
  notified: false,
  radius: 10,
  wakeup: '04:30',
  points: 8,
  most: 15,
})

/** "name, address, how it is found, longitude, latitude, latest time" */
type DemoStop = [Stop['state'], string]

const ownRun: DemoStop[] = [
  ['delivered', '老街牛肉粉(洞井店), 雨花区洞井路 45 号, 门口有红灯笼, 113.0162, 28.1018, 06:00'],
  [
    'delivered',
    '辣妹子家常菜, 雨花区曙光中路 118 号, 从小区东门进，右转第二家, 113.006, 28.178, 06:20',
  ],
  ['delivered', '老长沙米粉, 天心区坡子街 5 号, 步行街不能停车，停在西侧, 112.97, 28.19, '],
  ['delivered', '江边鱼庄, 开福区湘江中路 310 号, 后厨在负一楼, 112.965, 28.235, 06:50'],
  [
    'loaded',
    '蒸浏记(望城坡店), 岳麓区望城坡路 12 号, 卷闸门旁的小门，按铃, 112.911, 28.208, 07:30',
  ],
  [
    'loaded',
    '学府食堂二楼, 岳麓区枫林三路 99 号, 登记后从南门进，货梯到二楼, 112.898, 28.2015, 07:40',
  ],
  ['loaded', '麓谷小厨, 岳麓区桐梓坡西路 204 号, , 112.8872, 28.2189, 07:50'],
  ['loaded', '一碗湘土菜馆, 岳麓区麓枫路 61 号, 放在收银台后面的冷柜, 112.8745, 28.2247, 08:10'],
  ['loaded', '阿婆点心坊, 岳麓区尖山路 18 号, , 112.8665, 28.2168, 08:30'],
]

/** What a driver gets who accepts another run. */
const offeredRun: DemoStop[] = [
  ['loaded', '金星粉馆, 岳麓区金星中路 88 号, 菜市场东门旁, 112.9405, 28.2391, 09:00'],
  ['loaded', '银盆岭快餐, 岳麓区银盆南路 21 号, , 112.9462, 28.2265, 09:20'],
  ['loaded', '溁湾镇小吃, 岳麓区新民路 7 号, 地铁 3 号口出来左转, 112.9518, 28.1997, 09:40'],
  ['loaded', '天马学生食堂, 岳麓区麓山南路 152 号, 从后勤通道进, 112.9437, 28.1731, 10:00'],
  ['loaded', '洋湖私房菜, 岳麓区洋湖大道 36 号, , 112.9392, 28.1296, 10:20'],
  ['loaded', '西站早餐店, 岳麓区枫林二路 402 号, 店在二楼, 112.9094, 28.2103, 10:40'],
]

/** The others, whose accounts are not played here. */
const colleagues: {
  name: string
  car: string
  home: string
  signedUp?: true
  offered?: number
  status?: number
  run?: DemoStop[]
}[] = [
  {
    name: '周海',
    car: '湘A·5K302',
    home: '芙蓉区古汉路 12 号',
    run: [
      ['delivered', '徐记小炒, 芙蓉区古汉路 9 号, , 113.0301, 28.2044, 06:30'],
      ['underWay', '黄记粉面馆, 芙蓉区远大一路 280 号, 店在地铁口旁, 113.0412, 28.2012, 07:00'],
      ['underWay', '马王堆海鲜排档, 芙蓉区马王堆中路 33 号, , 113.0276, 28.2098, 07:20'],
    ],
  },
  {
    name: '邓强',
    car: '湘A·7D118',
    home: '开福区四方坪路 30 号',
    run: [
      ['delivered', '湘春路饭堂, 开福区湘春路 52 号, , 112.9838, 28.2133, 06:10'],
      ['delivered', '四方坪饺子馆, 开福区四方坪路 8 号, , 113.0017, 28.2311, 06:40'],
    ],
  },
  {
    name: '谢军',
    car: '湘A·8X566',
    home: '天心区书院路 66 号',
    run: [
      ['loaded', '书院路煲仔饭, 天心区书院路 88 号, , 112.9741, 28.1702, 07:40'],
      ['loaded', '大托铺农家乐, 天心区大托路 201 号, 过桥左转, 112.9822, 28.0871, 08:20'],
    ],
  },
  { name: '吴涛', car: '', home: '岳麓区麓枫路 8 号', signedUp: true },
  { name: '何平', car: '湘A·2H079', home: '雨花区洞井路 101 号', status: 2 },
  { name: '李勇', car: '湘A·6L431', home: '岳麓区望城坡路 3 号', signedUp: true, offered: 5 },
]
const packers = ['老谭', '小邓', '阿珍']

/** Nothing is brought there, goods are only fetched. */
export const isForReturns = ({ ddid, parcels }: Stop) => !ddid && !parcels.length

const unit = ({ cphtid, shuliang }: CartLine, platform: Platform) => {
  const { goods, spec } = findSpec(platform.shop, cphtid)!
  // Nothing weighs exactly what was ordered.
  const weighed = spec.zxdw === '斤' ? shuliang * spec.units * (0.98 + (cphtid % 7) / 100) : 0
  return {
    mcid: goods.mcid,
    shid: goods.shid,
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
  const { shops, find } = customerShopsOf(platform)
  const stops: Stop[] = []
  const drivers: Driver[] = []
  let parcelsPacked = 0
  let stopsPlanned = 0

  const pack = (id: number, lines: CartLine[], ticked: boolean, ordered = '') =>
    lines.map((line, place) => {
      const tksj = timeText(Date.now() - (240 + place) * 60_000)
      // What was ordered since then waits for its basket.
      const packed = tksj > ordered
      return {
        ...unit(line, platform),
        n15538id: 880_001 + parcelsPacked++,
        n15536id: ordered ? line.gwcid : id * 100 + place,
        hjbh: 4 + ((id * 5 + place * 3) % 40),
        tkr: packed ? packers[place % packers.length]! : '',
        tksj: packed ? tksj : '',
        ticked,
        missing: false,
        fetched: ticked,
      }
    })

  function add(
    sjid: number,
    [state, shop]: DemoStop,
    lines: CartLine[],
    further: Partial<Stop> = {},
    ordered?: string,
  ) {
    const id = 15_001 + stopsPlanned++
    const [name, address, remark, lon, lat, latest] = shop.split(', ') as [string, ...string[]]
    const before = stops.filter(stop => stop.sjid === sjid)
    const run = before.length
    const last = Number(before.at(-1)?.carNumber.split('-')[1] ?? 0)
    const delivered = state === 'delivered'
    stops.push({
      id,
      sjid,
      state,
      name,
      htid: shops.find(({ dpmc }) => dpmc === name)?.htid,
      address: address!,
      remark: remark!,
      store: '麓谷自助店',
      latest: latest!,
      lon: Number(lon),
      lat: Number(lat),
      carNumber: `${3 + drivers.findIndex(driver => driver.sjid === sjid)}-${last + 1}`,
      code: `KH${4021 + stops.length}`,
      phone: `139000${String(31_000 + id).slice(0, 5)}`,
      deliveredAt: delivered ? timeText(Date.now() - (120 - run * 15) * 60_000) : '',
      settled: delivered && run < 2,
      retrieve: run % 5 === 3,
      parcels: pack(id, lines, delivered, ordered),
      ...further,
    })
    return stops.at(-1)!
  }

  function sendOut(driver: Driver, run: DemoStop[]) {
    drivers.push(driver)
    load(driver, run)
  }
  function demoLines() {
    const place = stops.length
    return Array.from({ length: 5 + ((place * 4) % 9) }, (_, line) => {
      const { specs } = shop.firstGoods[(place * 17 + line * 11) % shop.firstGoods.length]!
      return { cphtid: specs[0]!.cphtid, shuliang: 1 + ((line + place) % 4) } as CartLine
    })
  }
  function load(driver: Driver, run: DemoStop[]) {
    for (const stop of run) add(driver.sjid, stop, demoLines())
  }

  const own = platform.member('driver')
  const { memberId: sjid, uname: name, phone } = own
  const self = { car: '湘A·3L627', signedUp: true, offered: 6, notified: true }
  sendOut({ ...newDriver(sjid, name, phone), ...self, home: '岳麓区桐梓坡西路 90 号' }, ownRun)
  colleagues.forEach(({ run = [], signedUp = run.length > 0, ...driver }, place) => {
    const known = newDriver(1021 + place, driver.name, `1370000102${place}`)
    sendOut({ ...known, notified: place % 2 === 0, signedUp, ...driver }, run)
  })
  // 谢军 can't leave before these have come.
  const short = stops
    .filter(stop => stop.sjid === 1023)
    .flatMap(({ parcels }) => parcels.slice(0, 2))
  for (const parcel of short) parcel.missing = true

  const at = ({ htid, dpmc, shdz, zdmj, jd, wd, lxdh }: CustomerShop, order?: Order) => ({
    htid,
    name: dpmc,
    address: shdz,
    remark: [zdmj, order?.remark && `买家留言：${order.remark}`].filter(Boolean).join('；'),
    lon: Number(jd),
    lat: Number(wd),
    latest: order?.latest ?? '08:00',
    code: `KH${htid}`,
    phone: lxdh,
  })
  const orderOf = ({ ddid }: Stop) => shop.orders.find(order => order.ddid === ddid)
  const isAmong = (some: Stop[], { gwcid }: CartLine) =>
    some.some(({ ddid, parcels }) => ddid && parcels.some(one => one.n15536id === gwcid))
  /** Whether a line of an order has been brought. */
  const isHere = (line: CartLine) =>
    isAmong(
      stops.filter(({ state }) => state === 'delivered'),
      line,
    )

  /** What was presold for another day comes with that day's goods. */
  function addOrder(order: Order) {
    const { ddid, placed, storeId } = order
    const lines = order.lines.filter(
      line => !isAmong(stops, line) && arrivalOf(order, line) <= shiftDays(today(), 1),
    )
    const address = customerShopsOf(platform).placedFor(order)
    if (!address || !lines.length) return
    const store = offlineStores.find(one => one.offlineStoreId === storeId)?.offlineStoreName
    const wished = { ddid, retrieve: false, ...(store && { store }), ...at(address, order) }
    add(sjid, ['loaded', ''], lines, wished, placed)
  }

  /** What was cancelled stays at home. */
  function follow(stop: Stop, { lines }: Order) {
    stop.parcels = stop.parcels.filter(parcel => {
      const line = lines.find(({ gwcid }) => gwcid === parcel.n15536id)
      return line && (line.shuliang === parcel.sl || Object.assign(parcel, unit(line, platform)))
    })
  }

  const deliveries = {
    drivers,
    /** The run that the driver was offered is theirs, too. */
    accept(driver: Driver) {
      load(driver, offeredRun.slice(0, driver.offered))
      driver.offered = 0
    },
    /** A shop comes onto a driver's run, and may leave it again before the car does. */
    plan: (driver: number, shop: CustomerShop) =>
      add(driver, ['loaded', ''], demoLines(), at(shop)),
    drop: (stop: Stop) => void stops.splice(stops.indexOf(stop), 1),
    /** Nobody drives to an order that was cancelled on the way. */
    stops() {
      // What a community buys together is fetched there.
      shop.orders
        .filter(
          ({ hyid, state, lines }) => hyid === 1 && state === 'underWay' && !isPutAside(lines[0]!),
        )
        .forEach(addOrder)
      const returning = new Set(
        afterSalesOf(platform).cases.flatMap(one => (one.back && !one.retrieved ? one.htid : [])),
      )
      const known = new Set(stops.filter(isForReturns).map(({ htid }) => htid))
      for (const place of shops.filter(({ htid }) => returning.has(htid) && !known.has(htid))) {
        const toFetch = { ...at(place), latest: '', retrieve: true, deliveredAt: '' }
        add(sjid, ['delivered', ''], [], toFetch)
      }
      // The driver finds whoever still gets goods, or gives some back, by what is known of them by now.
      const isOpen = ({ state, retrieve, retrieved }: Stop) =>
        state !== 'delivered' || (retrieve && !retrieved)
      for (const stop of stops.filter(isOpen)) {
        const customer = find(stop.htid)
        const order = orderOf(stop)
        const { name, address, remark, lon, lat, phone } = customer ? at(customer, order) : stop
        Object.assign(stop, { name, address, remark, lon, lat, phone })
        if (order && stop.state !== 'delivered') follow(stop, order)
      }
      return stops
        .filter(stop => !['cancelled', 'refunded'].includes(orderOf(stop)?.state ?? ''))
        .filter(stop => stop.parcels.length || (isForReturns(stop) && returning.has(stop.htid!)))
    },
    /** The car leaves with what is loaded for a stop: its buyer reads who brings it. */
    depart(stop: Stop) {
      stop.state = 'underWay'
      orderOf(stop)?.timeline.push({ time: timeText(Date.now()), text: DEPARTED })
    },
    deliver(stop: Stop) {
      stop.state = 'delivered'
      stop.deliveredAt = timeText(Date.now())
      const order = orderOf(stop)
      if (order) deliveries.close(order)
    },
    isHere,
    /** An order has arrived once nothing of it is still to come. */
    close(order: Order) {
      if (order.state === 'underWay' && order.lines.every(isHere))
        move(order, 'delivered', DELIVERED)
    },
  }
  return deliveries
}
