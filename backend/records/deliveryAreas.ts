/*
 * Builds one city's supply areas, with their stop points and communities, and the routes that
 * serve them, all from compact text tables. Areas are parsed first, because the routes look up
 * their stops among them by name, and customers with a known place are then tied to the nearest
 * stop. One counter numbers areas, stops, positions and communities alike. The result hands out
 * the live arrays, so a change to the areas shows in the next call of stops.
 */
import type { Platform } from '../platform'
import { customerShopsOf } from './customerShops'
import { partsOfRegion } from './regions'

/**
 * jd takes the first number of a position and wd the second; position() leaves both '' where no
 * place is given.
 */
interface Pinned {
  jd: number | ''
  wd: number | ''
}

/** A point at which vehicles stop to serve the restaurants around it. */
export interface StopPoint extends Pinned {
  dqid: number
  dqmc: string
  positions: ({ id: number } & Pinned)[]
}

/** A part of the city that is supplied from one warehouse. Areas and stop points have their ids from one set. */
export interface DeliveryArea extends Pinned {
  dqid: number
  dqmc: string
  /** The county. */
  xid: number
  /** 0 while none supplies it. */
  warehouse: number
  stops: StopPoint[]
  communities: { xqid: number; xqmc: string }[]
}

/** Customers whom one vehicle serves. */
export interface Route {
  xlid: number
  xlname: string
  xlzj: string
  /** The county. */
  qy: number
  sx: number
  /** The driver, by `memberId`. */
  sjid: number
  /** Cubic metres. */
  tiji: number
  min: number
  max: number
  /** Stop points, and customers by their contract. */
  stops: number[]
  customers: number[]
}

const CITY = 430100

/** "county area position warehouse | stop points | communities" */
const demo = `
岳麓区 麓谷大区 112.8872 28.2189 7 | 麓谷停靠点 112.881 28.212, 桐梓坡停靠点 112.8865 28.2195 | 麓谷雅苑 金色溪泉湾 麓谷小镇 中海麓山境
岳麓区 望城坡大区 112.911 28.208 7 | 望城坡停靠点 112.9105 28.2075, 枫林三路停靠点 112.898 28.2015 | 望城坡社区 学府华庭 长房时代城
芙蓉区 马王堆大区 113.0276 28.2098 6 | 马王堆停靠点 113.0301 28.2044, 远大路停靠点 113.0412 28.2012 | 古汉新城 马王堆小区 凯旋国际
天心区 坡子街大区 112.9712 28.1903 6 | 五一广场停靠点 112.9765 28.1948, 坡子街停靠点 112.97 28.19 | 太平街社区 西湖公馆
开福区 四方坪大区 113.0017 28.2311 6 | 四方坪停靠点 113.0012 28.2306, 湘江中路停靠点 112.965 28.235 | 河畔花园 江湾国际 双拥嘉园
雨花区 洞井大区 113.0162 28.1018 6 | 洞井停靠点 113.0162 28.1018, 曙光中路停靠点 113.006 28.178 | 洞井花园 融科三万英尺 鄱阳小区
望城区 金星北大区   0 | 金星北停靠点 | 金星雅苑`

const demoRoutes: [string, string, string, number, number, string[], number[]][] = [
  ['岳麓区', '麓谷线', '麓谷大道—桐梓坡西路', 1005, 7.2, ['麓谷停靠点', '桐梓坡停靠点'], [4001]],
  ['岳麓区', '望城坡线', '枫林三路—望城坡', 1021, 5.4, ['望城坡停靠点'], []],
  ['天心区', '五一线', '黄兴中路—坡子街', 1022, 4.8, ['五一广场停靠点'], [4003, 4011]],
  ['雨花区', '洞井线', '曙光中路—洞井路', 1023, 6, ['洞井停靠点'], [4002, 4013]],
]

function makeDeliveryAreas(platform: Platform) {
  // Ids follow the order of evaluation: the first area gets 9001, its first stop 9002, that stop's
  // two positions 9003 and 9004, the second stop 9005.
  let lastId = 9000
  const nextId = () => ++lastId
  const counties = partsOfRegion(CITY).map(({ id, name }) => ({ xid: id, xmc: name }))
  // A county name in the tables that partsOfRegion doesn't list throws here, while the records are
  // being built.
  const countyId = (name: string) => counties.find(({ xmc }) => xmc === name)!.xid
  const position = (jd?: string, wd?: string): Pinned =>
    jd ? { jd: Number(jd), wd: Number(wd) } : { jd: '', wd: '' }

  function newStop(dqmc: string, place: Pinned = position()): StopPoint {
    const { jd, wd } = place
    // A stop with a place gets two positions on opposite sides of it: 112.881 28.212 gives
    // 112.8816 28.2114 and 112.8802 28.2128. Without a place it gets none.
    const around = jd && wd ? [0.0006, -0.0008] : []
    return {
      dqid: nextId(),
      dqmc,
      jd,
      wd,
      positions: around.map(away => ({
        id: nextId(),
        jd: Number((Number(jd) + away).toFixed(4)),
        wd: Number((Number(wd) - away).toFixed(4)),
      })),
    }
  }
  // Takes an id but doesn't add the area to areas; the caller has to. The same holds for newStop
  // and an area's stops.
  const newArea = (dqmc: string, xid: number, place: Pinned = position()): DeliveryArea => ({
    dqid: nextId(),
    dqmc,
    xid,
    warehouse: 0,
    stops: [],
    communities: [],
    jd: place.jd,
    wd: place.wd,
  })

  const areas = demo
    .trim()
    .split('\n')
    .map(line => {
      const [head, stops, communities] = line.split(' | ') as [string, string, string]
      // Two empty fields keep the warehouse in fifth place when an area has no position, as in the
      // last row, where jd and wd are read as ''.
      const [county, name, jd, wd, warehouse] = head.split(' ') as [string, string, ...string[]]
      return {
        ...newArea(name, countyId(county), position(jd, wd)),
        warehouse: Number(warehouse ?? 0),
        stops: stops.split(', ').map(stop => {
          const [stopName, ...place] = stop.split(' ') as [string, ...string[]]
          return newStop(stopName, position(...(place as [string?, string?])))
        }),
        communities: communities.split(' ').map(xqmc => ({ xqid: nextId(), xqmc })),
      }
    })

  // Builds a new array on each call, so sorting it below leaves the order within the areas alone.
  const stops = () => areas.flatMap(area => area.stops.map(stop => ({ stop, area })))
  const routes = demoRoutes.map(
    ([county, xlname, xlzj, sjid, tiji, names, customers], place): Route => ({
      xlid: 301 + place,
      xlname,
      xlzj,
      qy: countyId(county),
      sx: place + 1,
      sjid,
      tiji,
      min: 8,
      max: 15,
      customers,
      stops: names.map(name => stops().find(({ stop }) => stop.dqmc === name)!.stop.dqid),
    }),
  )
  // Each customer is served from the stop point that is nearest, but for the newest ones.
  for (const shop of customerShopsOf(platform).shops) {
    // In plain degrees, so good only for comparing. A stop without a place is infinitely far and
    // sorts last.
    const away = ({ stop: { jd, wd } }: { stop: StopPoint }) =>
      jd === ''
        ? Number.POSITIVE_INFINITY
        : Math.hypot(jd - Number(shop.jd), Number(wd) - Number(shop.wd))
    if (shop.lockedAt && shop.jd !== '')
      shop.tkdid = stops().sort((a, b) => away(a) - away(b))[0]!.stop.dqid
  }

  return {
    counties,
    areas,
    routes,
    warehouses: [
      { id: 6, text: '省仓' },
      { id: 7, text: '河西分仓' },
    ],
    stops,
    newArea,
    newStop,
    nextId,
  }
}

/** How the city is divided for deliveries. */
export const deliveryAreasOf = (platform: Platform) => platform.keep(makeDeliveryAreas)
