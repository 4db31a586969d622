import { shiftDays, today } from '@/common/period'
import { needs, type Platform, refuse } from '../../platform'
import { findSpec } from '../../records/cart'
import { timeText } from '../../records/orders'
import { PROVINCIAL, type StockedGoods, stockOf, warehouses } from '../../records/stock'
import { type StoreGoods, storeGoodsOf } from '../../records/storeGoods'
import { offlineStores } from '../../records/stores'

const kinds = ['报损', '过期', '破损', '变质', '试吃'].map((text, index) => ({
  id: 201 + index,
  text,
}))

/** Goods that were lost, in a warehouse or a self-service store. */
interface Loss {
  id: number
  /** The warehouse's or the store's. */
  at: number
  cphtid: number
  time: string
  reporter: string
  name: string
  bigUnit: string
  smallUnit: string
  perBig: number
  /** Smallest units. */
  num: number
  kind: number
  reason: string
  img: string
}

/** The units in which a store counts its goods. */
export const storeUnits = ({ weighed, n000069, unit }: StoreGoods) =>
  weighed || n000069 % 3
    ? { bigUnit: unit, smallUnit: unit, perBig: 1 }
    : { bigUnit: '箱', smallUnit: unit, perBig: 12 }

/** The store's goods by the number that warehouse goods have there, too. */
export const storeNumber = ({ cphtid }: Pick<StockedGoods, 'cphtid'>) => 600_000 + cphtid
export const cphtidOf = (storeNumber: unknown) => Number(storeNumber) - 600_000

function makeLosses(platform: Platform) {
  const stock = stockOf(platform)
  const losses: Loss[] = []
  function add(
    at: number,
    { name, ...goods }: Pick<Loss, 'name' | 'cphtid' | 'bigUnit' | 'smallUnit' | 'perBig'>,
    more: Pick<Loss, 'num' | 'kind' | 'reason' | 'reporter'> & Partial<Loss>,
  ) {
    const { cphtid, bigUnit, smallUnit, perBig } = goods
    losses.unshift({
      id: 5001 + losses.length,
      at,
      name,
      cphtid,
      bigUnit,
      smallUnit,
      perBig,
      time: timeText(Date.now()),
      img: '',
      ...more,
    })
  }
  const keeper = platform.member('warehouse').uname
  const held = stock.in(PROVINCIAL)
  const now = timeText(Date.now())
  for (let index = 0; index < 18; index++) {
    const time = `${shiftDays(today(), -Math.floor((17 - index) / 3))} 1${index % 10}:20:00`
    add(PROVINCIAL, held[index * 7]!, {
      num: 2 + index * 3,
      kind: kinds[index % kinds.length]!.id,
      reason: ['外包装破损', '运输途中压坏', '临期处理'][index % 3]!,
      reporter: keeper,
      time: time > now ? now : time,
      img: '📦',
    })
  }
  for (const [index, sold] of storeGoodsOf(platform).at(6001).slice(0, 4).entries())
    add(
      sold.storeId,
      { ...sold, ...storeUnits(sold) },
      {
        num: 1 + index,
        kind: kinds[index]!.id,
        reason: '包装破损',
        img: '📦',
        reporter: platform.member('store').uname,
        time: `${today()} 0${8 + (index % 2)}:1${index}:00`,
      },
    )
  return { losses, add }
}

export default function losses(platform: Platform) {
  const stock = stockOf(platform)
  const stores = storeGoodsOf(platform)
  const records = platform.later(makeLosses)

  platform.on('remainingProducts/selectRemainingProductsType', ({ data }) => {
    needs(data, 'tydCpId')
    return kinds
  })
  platform.on('remainingProducts/selectProductsByTydCpId', ({ data }) => {
    const wanted = stores.find(data.tydCpId)?.cphtid ?? cphtidOf(data.tydCpId)
    return records.losses
      .filter(({ cphtid }) => cphtid === wanted)
      .map(({ kind, num, smallUnit, reason, time }) => ({
        text: kinds.find(({ id }) => id === kind)?.text,
        nums: `${num}${smallUnit}`,
        reason,
        time,
      }))
  })
  platform.on('remainingProducts/remainingProductsSubmit', ({ data, member }) => {
    const num = Number(data.nums)
    if (!(num > 0)) refuse('数量不正确')
    const marked = {
      num,
      kind: Number(data.type),
      reason: data.reason ?? '',
      reporter: member.uname,
      img: String(data.photo ?? '').split(',')[0],
    }
    const sold = stores.find(data.tydCpId)
    if (sold?.hjId) {
      if (num > sold.stock) refuse('报损数量超过库存')
      sold.stock -= num
      records.add(sold.storeId, { ...sold, ...storeUnits(sold) }, marked)
    } else {
      const ckId = data.ckId ?? PROVINCIAL
      const held = stock.find(ckId, data.cpmcId ?? cphtidOf(data.tydCpId))
      if (num > stock.total(held)) refuse('报损数量超过库存')
      stock.change(held, -num, '报损', member.uname)
      records.add(Number(ckId), held, marked)
    }
  })

  platform.on('losses/getWarehouse', () =>
    warehouses.map(({ ckId, ckName }) => ({ id: ckId, name: ckName })),
  )
  platform.on('losses/getGoods', ({ data }) =>
    stock
      .in(data.warehouseId)
      .filter(({ name }) => name.includes(data.keyword ?? ''))
      .slice(0, 50)
      .map(({ cphtid, name, shid, bigUnit, smallUnit, perBig }) => ({
        cpId: cphtid,
        name,
        shName: platform.shop.shops.find(shop => shop.shid === shid)?.name,
        bigUnit,
        smallUnit,
        smallNum: perBig,
      })),
  )
  platform.on('losses/getLossesList', ({ data }) =>
    records.losses
      .filter(({ at, time }) => at === Number(data.warehouseId) && time.startsWith(data.date))
      .map(({ id, reporter, time, name, num, smallUnit }) => ({
        id,
        reportPeople: reporter,
        dateTime: time,
        name,
        num,
        smallUnit,
      })),
  )
  platform.on('losses/getLossesDetail', ({ data }) => {
    const loss = records.losses.find(({ id }) => id === Number(data.id)) ?? refuse('没有这条报损')
    const { name, num, perBig, bigUnit, smallUnit, reason, img } = loss
    const single = bigUnit === smallUnit
    return [
      {
        warehouse: warehouses.find(({ ckId }) => ckId === loss.at)?.ckName ?? '自助店',
        name,
        bigUnit,
        smallUnit,
        reason,
        img,
        bigNum: single ? num : Math.floor(num / perBig),
        smallNum: single ? 0 : num % perBig,
        type: kinds.find(({ id }) => id === loss.kind)?.text,
      },
    ]
  })
  platform.on('losses/getLossesSummary', ({ data }) => {
    const day = (text: string) => text.replace(/-(\d)(?!\d)/g, '-0$1')
    const within = records.losses.filter(({ at, time }) => {
      const date = time.slice(0, 10)
      return at < 6001 && date >= day(data.beginTime) && date <= day(data.endTime)
    })
    return [...new Set(within.map(({ time }) => time.slice(0, 10)))].map(date => {
      const ofDay = within.filter(({ time }) => time.startsWith(date))
      const cost = ofDay.reduce((sum, { cphtid, num }) => {
        const { spec } = findSpec(platform.shop, cphtid)!
        return sum + spec.prices.purchase * num
      }, 0)
      return {
        c55578: date,
        c54648: ofDay.reduce((sum, { num }) => sum + num, 0),
        c55576: Math.round(cost / 10) / 100,
      }
    })
  })
  platform.on('losses/getStoreLosses', ({ data }) =>
    records.losses
      .filter(({ at }) => (data.offlineStoreId ? at === Number(data.offlineStoreId) : at >= 6001))
      .filter(({ time }) => time >= data.beginTime && time <= data.endTime)
      .filter(({ name }) => name.includes(data.keyword ?? ''))
      .map(({ at, cphtid, reporter, time, name, num, smallUnit, kind, reason }) => ({
        reportPeople: reporter,
        dateTime: time,
        storeName: offlineStores.find(({ offlineStoreId }) => offlineStoreId === at)
          ?.offlineStoreName,
        name,
        gg: stores.at(at).find(one => one.cphtid === cphtid)?.spec,
        num,
        smallUnit,
        reason,
        type: kinds.find(({ id }) => id === kind)?.text,
      })),
  )
}
