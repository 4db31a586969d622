import { round, sum, times } from '@/common/amount'
import { body, type Call, type Platform, refuse } from '../../platform'
import { idsOf } from '../../records/cart'
import { timeText } from '../../records/orders'
import { RECEIVED, receivingsOf } from '../../records/receivings'
import { ON_SHELF, type StoreGoods, storeGoodsOf } from '../../records/storeGoods'
import { offlineStores } from '../../records/stores'
import { storeShelves, unique } from './storeShelves'

const kinds = [
  { pl: 100, plName: '日常备货' },
  { pl: 102, plName: '指定日期' },
]

/** Goods that a store or its supplier has put on a list: to come, or to go back. */
interface Line {
  id: number
  goods: StoreGoods
  num: number
  pl: number
  /** The supplier who put it there; none for the store's own. */
  by?: number
  back: boolean
  done?: string
}

/** Orders of the self-service stores by their own lists, and those that suppliers prepare. */
export default function stockUps(platform: Platform) {
  const { at, everywhere } = storeGoodsOf(platform)
  const receivings = receivingsOf(platform)
  const { classOf, costOf } = storeShelves(platform)
  const lines: Line[] = []
  let last = 330_000
  const store = (path: string, answer: Parameters<Platform['on']>[1]) =>
    platform.on(`experienceshopreplenishment/${path}`, answer)
  const supplier = (path: string, answer: Parameters<Platform['on']>[1]) =>
    platform.on(`supplierinventory/${path}`, answer)

  const storeOf = ({ data }: Call) => Number(data.tydId ?? data.tydid ?? data.xqId ?? data.xqid)
  const sellerOf = ({ data }: Call) => (data.gysId ? Number(data.gysId) : undefined)
  const sold = (call: Call) => {
    const seller = sellerOf(call)
    return at(storeOf(call)).filter(({ shid }) => !seller || shid === seller)
  }
  const waiting = (call: Call, back = false) =>
    lines.filter(
      one =>
        !one.done &&
        one.back === back &&
        one.goods.storeId === storeOf(call) &&
        (back ? !sellerOf(call) || one.goods.shid === sellerOf(call) : one.by === sellerOf(call)),
    )
  const put = (goods: StoreGoods, num: unknown, pl: unknown, back: boolean, by?: number) => {
    if (!(Number(num) > 0)) refuse('数量必须大于0')
    if (back && Number(num) > goods.stock) refuse(`${goods.name}库存不足`)
    lines.push({ id: ++last, goods, num: Number(num), pl: Number(pl) || 100, by, back })
  }

  const counted = (call: Call) =>
    kinds.map(({ pl, plName }) => ({
      ...{ pl, plName, number: waiting(call).filter(one => one.pl === pl).length },
    }))
  const statuses = (call: Call) => {
    const all = sold(call).length
    return [
      { status: '全部', num: all, statusId: '-1' },
      { status: '上架中', num: all, statusId: '30136' },
      { status: '已下架', num: 0, statusId: '30138' },
    ]
  }
  const row = (one: StoreGoods) => ({
    ...{ tydProductId: one.n000069, cphtid: one.cphtid, cphtId: one.cphtid },
    ...{ tydProductName: one.name, guige: one.spec, sjzt: ON_SHELF, sfzh: 100 },
    ...{ bhsx: one.bhsx, mdsy: one.stock },
    sqz: sum(lines.filter(line => line.goods === one && !line.back && !line.done).map(l => l.num)),
  })
  const found = (call: Call) =>
    Number(call.data.statusId) === 30138
      ? []
      : sold(call)
          .filter(({ name }) => name.includes(call.data.keyWord ?? ''))
          .filter(one => !call.data.dlid || classOf(one).big.id === Number(call.data.dlid))
  for (const on of [store, supplier]) {
    on('getplandnum', () => kinds)
    on('recordcategoryandnum', counted)
    on('productstatusandnum', statuses)
    on('getproduct', call => found(call).map(row))
  }
  platform.on('report/gedianbeihuomingxi', ({ data }) =>
    receivings
      .lines()
      .filter(({ goods }) => !data.shid || goods.shid === Number(data.shid))
      .filter(({ shipment }) => !data.xqid || shipment.dianid === Number(data.xqid))
      .filter(({ shipment }) => shipment.arriveTime.startsWith(data.riqi))
      .filter(({ printed }) => !data.state || printed === (data.state === '100'))
      .map(({ goods, line, received, shipment, state }) => ({
        店铺: offlineStores.find(one => one.offlineStoreId === shipment.dianid)?.offlineStoreName,
        ...{ 产品名称: goods.name, 规格: goods.spec, 备货数量: line.num },
        ...{
          收货数量: state === RECEIVED ? received : 0,
          状态: state === RECEIVED ? '已收货' : '待收货',
        },
      })),
  )
  store('selectdl1', call =>
    unique(sold(call).map(one => classOf(one).big)).map(({ id, name }) => ({
      ...{ name, lbid: id },
      num: sold(call).filter(one => classOf(one).big.id === id).length,
    })),
  )
  const named = (call: Call, { tydProductId }: { tydProductId: number }) =>
    at(storeOf(call)).find(({ n000069 }) => n000069 === Number(tydProductId)) ??
    refuse('门店没有这个商品')
  type Sent = { tydProductId: number; cphtId: number; number: number }
  store('jiaru', call => {
    for (const one of call.data.list as Sent[])
      put(named(call, one), one.number, call.data.pl, false)
  })
  supplier('jiaru1', call => {
    const by = call.member.gysId || undefined
    for (const one of call.data.list as Sent[])
      if (call.data.tydIds)
        for (const goods of everywhere(one.cphtId).filter(({ storeId }) =>
          (call.data.tydIds as number[]).map(Number).includes(storeId),
        ))
          put(goods, one.number, call.data.pl, false, by)
      else put(named(call, one), one.number, call.data.pl, false, by)
  })
  store('diaohui', call => {
    for (const one of call.data.list as Sent[]) put(named(call, one), one.number, 103, true)
  })

  const lineRow = ({ id, goods, num }: Line) => ({
    ...{ zkdId: id, tydProductId: goods.n000069, cphtId: goods.cphtid },
    ...{ tydProductName: goods.name, guige: goods.spec },
  })
  const listed = (call: Call) =>
    waiting(call)
      .filter(({ pl }) => pl === Number(call.data.pl))
      .filter(({ goods }) => goods.name.includes(call.data.keyWord ?? ''))
  const costs = ({ goods, num }: Line) => round(times(costOf(goods), num))
  store('recordsousuo1', call =>
    listed(call).map(line => ({ ...lineRow(line), number: line.num, jine: costs(line) })),
  )
  supplier('recordsousuo', call =>
    listed(call).map(line => ({
      ...{ ...lineRow(line), bcbhsl: line.num, js: costOf(line.goods) },
      tydStockUpPuantityVo: {
        ...{ tydIds: [{ tydId: line.goods.storeId }], tydsl: 1, beibuozol: line.num },
      },
    })),
  )
  const line = (id: unknown) =>
    lines.find(one => one.id === Number(id) && !one.done) ?? refuse('没有这条明细')
  store('recordsave', ({ data }) => {
    const one = line(data.zkdId)
    if (!(Number(data.number) > 0)) refuse('数量必须大于0')
    one.num = Number(data.number)
    return costs(one)
  })
  supplier('alter', ({ data, member }) => {
    if (!(Number(data.sl) > 0)) refuse('数量必须大于0')
    const own = lines.filter(
      ({ done, back, by, goods }) =>
        !done && !back && by === member.gysId && goods.cphtid === Number(data.cphtId),
    )
    for (const one of own)
      if ((data.tydIds as number[]).map(Number).includes(one.goods.storeId))
        one.num = Number(data.sl)
  })
  const drop = (gone: readonly Line[]) => {
    for (const one of gone) lines.splice(lines.indexOf(one), 1)
  }
  store('recorddelete', ({ data }) => drop(idsOf(data.zkdIds).map(line)))
  store('moreShopRecordDelete', ({ data, member }) => {
    const ids = (data.list as Sent[]).map(({ cphtId }) => Number(cphtId))
    drop(
      lines.filter(
        ({ done, back, by, goods }) =>
          !done && !back && by === member.gysId && ids.includes(goods.cphtid),
      ),
    )
  })

  function deliver(chosen: readonly Line[], call: Call) {
    if (!chosen.length) refuse('请先选择商品')
    for (const storeId of new Set(chosen.map(({ goods }) => goods.storeId)))
      receivings.deliver(
        storeId,
        '备货',
        chosen.filter(({ goods }) => goods.storeId === storeId),
        call.member,
      )
    for (const one of chosen) one.done = timeText(Date.now())
    return body({ code: 200, msg: '提交成功', data: null })
  }
  store('submit5', call => deliver((call.data.zkdIds as number[]).map(line), call))
  supplier('batchSubmit', call => {
    const ids = (call.data.list as Sent[]).map(({ cphtId }) => Number(cphtId))
    return deliver(
      waiting(call).filter(({ goods }) => ids.includes(goods.cphtid)),
      call,
    )
  })

  const recallRow = (one: Line) => ({
    ...{ dhdId: one.id, tydProductId: one.goods.n000069, tydProductName: one.goods.name },
    ...{ gysjc: one.goods.supplier, guige: one.goods.spec, danjia: costOf(one.goods) },
    ...{ number: one.num, jine: costs(one) },
  })
  const recalls = (call: Call) =>
    waiting(call, true)
      .filter(({ goods }) => goods.name.includes(call.data.keyWord ?? ''))
      .map(recallRow)
  store('diaohuiqingdansousuo', recalls)
  supplier('dhgetproduct', recalls)
  store('diaohuiDelete', ({ data }) => drop(idsOf(data.dhdIds).map(line)))
  function sendBack(one: Line, num: number) {
    if (!(num > 0) || num > one.goods.stock) refuse('调回数量有误')
    one.num = num
    one.goods.stock = round(one.goods.stock - num)
    one.done = timeText(Date.now())
  }
  const recallOne = ({ data }: Call) => sendBack(line(data.dhdIds), Number(data.number))
  store('xhdiaohuisubmit', recallOne)
  supplier('xhdiaohuisubmit', recallOne)
  store('bpdiaohuisubmit', call => {
    const wanted = call.data.dhdIds ? idsOf(call.data.dhdIds) : undefined
    for (const one of waiting(call, true))
      if (!wanted || wanted.includes(one.id)) sendBack(one, one.num)
  })

  const finished = (call: Call, back: boolean) =>
    lines.filter(
      ({ done, back: isBack, goods, by }) =>
        done &&
        isBack === back &&
        goods.storeId === storeOf(call) &&
        (!sellerOf(call) || (back ? goods.shid : by) === sellerOf(call)),
    )
  const days = (call: Call, back: boolean) => {
    const { startTime, endTime } = call.data
    const all = finished(call, back).filter(
      ({ done }) => (!startTime || done! >= startTime) && (!endTime || done! <= endTime),
    )
    return [...new Set(all.map(({ done }) => done!.slice(0, 10)))].map(riqi => ({
      ...{ riqi, c8: riqi, nums: all.filter(({ done }) => done!.startsWith(riqi)).length },
    }))
  }
  const ofDay = (call: Call, back: boolean) =>
    finished(call, back)
      .filter(({ done }) => done!.startsWith(call.data.riqi))
      .map(one => ({
        ...{ mxId: one.id, tydProductName: one.goods.name, dw: one.goods.unit, bhNums: one.num },
        ...{ shNums: one.num, number: one.num, jine: costs(one) },
      }))
  for (const on of [store, supplier]) {
    on('buhuojilibyriqi', call => days(call, false))
    on('buhuojilidetailsbyriqi', call => ({ data1: {}, data2: ofDay(call, false) }))
    on('diaohuijilu', call => days(call, true))
    on('diaohuijilumx', call => ofDay(call, true))
    on('zlyd', ({ data }) => {
      for (const id of data.mxIds as number[]) {
        const one = lines.find(before => before.id === Number(id)) ?? refuse('没有这条记录')
        put(one.goods, one.num, one.pl, false, one.by)
      }
    })
  }
}
