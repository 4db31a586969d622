/*
 * Registers the requests for two kinds of fee on a store's goods: the service fee, kept in fwf,
 * and the errand fee, kept by errandsOf. The lists pick the goods of one store, narrow them by
 * class, supplier or name, and add the day of a fee that still waits. Both ways of saving go
 * through change, which either sets a fee at once or notes it in the waiting map that the lists
 * read.
 */
import { type Platform, refuse } from '../../platform'
import { shelfClasses } from '../../records/demoShelves'
import { errandsOf } from '../../records/errands'
import { bigClasses, classCounts, smallClasses } from '../../records/goods'
import { priceTerms } from '../../records/priceTerms'
import { OFF_SHELF, ON_SHELF, type StoreGoods, storeGoodsOf } from '../../records/storeGoods'

/**
 * Rounds to two decimals, so a fee of 1 on a price of 3 comes out as 33.33 percent.
 */
const cents = (value: number) => Math.round(value * 100) / 100

interface FeeChange {
  tydProductId: number
  feiyongJine: string
  shengxiaoState: number
  shengxiaoShijian: string
}

/** What the stores take for serving and for delivering a goods; changes may wait for their day. */
export default function fees(platform: Platform) {
  const stores = storeGoodsOf(platform)
  // Callers use the result without checking it, so refuse has to end the request when nothing is
  // found.
  const find = (id: unknown) => stores.find(id) ?? refuse('没有这个商品')
  const at = (store: unknown) => stores.all.filter(({ storeId }) => storeId === Number(store))

  /** A fee that was typed, and from which day on it holds. */
  const waiting = new Map<string, { from: string; fee: number }>()
  const errands = errandsOf(platform)
  function change(
    kind: string,
    rows: FeeChange[],
    set: (one: StoreGoods, fee: number) => void,
    later?: (one: StoreGoods, fee: number, from: string) => void,
  ) {
    for (const row of rows) {
      const fee = Number(row.feiyongJine)
      // The negated comparison also catches NaN: "abc" becomes NaN, NaN >= 0 is false, and the row
      // is refused. Zero passes.
      if (!(fee >= 0)) refuse('请输入正确的费用')
      const one = find(row.tydProductId)
      // The kind keeps the two fees of one goods apart, so "fee 41" and "errand 41" can wait side
      // by side. The lists build the same keys by hand and have to change along with this one.
      const key = `${kind} ${one.n000069}`
      if (Number(row.shengxiaoState) === 1) {
        set(one, fee)
        // A fee that holds at once replaces one that was waiting; if the entry stayed, the list
        // would go on showing its day.
        waiting.delete(key)
      } else if (row.shengxiaoShijian) {
        const from = `${row.shengxiaoShijian} 22:30:00`
        waiting.set(key, { from, fee })
        later?.(one, fee, from)
      } else refuse('请选择生效日期')
    }
  }

  // Without a shid the goods of all suppliers are counted, which is how the errand fee page calls
  // it.
  const classesAt = (store: unknown, shid?: unknown) =>
    classCounts(
      [
        ...bigClasses.flatMap(({ id }) => smallClasses(id)),
        // What is packed has only those of its shelf.
        ...shelfClasses().map(({ c1: id, B113: text }) => ({ id, text })),
      ],
      at(store)
        .filter(one => !shid || one.shid === Number(shid))
        .map(stores.goodsOf),
    )

  platform.on('experienceStore/queryCategory_fwf', ({ data }) => classesAt(data.tydid, data.shid))
  // isWeikong 100 keeps just the goods whose fwf is zero, and unless isXiajia is 100 those off the
  // shelf are left out. The percentages are shares of the member price: a fee of 1.5 on 12 gives
  // 12.5. A member price of zero gives 0 and avoids dividing by it.
  platform.on('experienceStore/queryServiceFee', ({ data }) =>
    at(data.experienceStoreId)
      .filter(one => stores.goodsOf(one).smallClass === Number(data.xlId))
      .filter(one => !data.shid || one.shid === Number(data.shid))
      .filter(({ name }) => name.includes(data.searchValue ?? ''))
      .filter(({ fwf }) => Number(data.isWeikong) !== 100 || !fwf)
      .filter(({ sjzt }) => Number(data.isXiajia) === 100 || sjzt !== OFF_SHELF)
      .map(one => ({
        tydProductId: one.n000069,
        cphtid: one.cphtid,
        name: one.name,
        guige: one.spec,
        isBiaopin: one.weighed ? 101 : 100,
        shName: one.supplier,
        shid: one.shid,
        shangjiaState: one.sjzt === ON_SHELF ? '已上架' : '已下架',
        shanghujiesuan: priceTerms(platform).settlementOf(one),
        pingtaiJia: priceTerms(platform).platformPrice(one, 'member'),
        mendianJia: one.member,
        dangqianFuwuFeiyong: one.fwf,
        fuwuFeiyong: waiting.get(`fee ${one.n000069}`)?.fee ?? '',
        fuwufeiBili: one.member ? cents((one.fwf / one.member) * 100) : 0,
        baoyoufeiBili: one.member ? cents((one.baoyoufei / one.member) * 100) : 0,
        shengxiaoShijian: waiting.get(`fee ${one.n000069}`)?.from ?? '',
        isSuoding: one.locked.has(2) ? 100 : 101,
      })),
  )
  platform.on('experienceStore/suocaozuo', ({ data }) => {
    const { locked } = find(data.tydProductId)
    if (Number(data.type) === 100) locked.add(2)
    else locked.delete(2)
  })
  platform.on('experienceStore/ServiceFeeSet', ({ data }) => {
    const rows = Object.values(data) as FeeChange[]
    // The locks of all rows are looked at before change runs, so one locked goods stops the whole
    // batch with no fee touched.
    const held = rows.map(({ tydProductId }) => find(tydProductId)).find(one => one.locked.has(2))
    if (held) refuse(`${held.name}的返佣已锁定`)
    change('fee', rows, (one, fee) => {
      one.fwf = fee
    })
  })

  platform.on('experienceshopset/paotuifeiset', ({ data }) => ({
    sz: errands.tiersOf(data.tydid),
  }))
  platform.on('experienceshopset/paotuifeisave', ({ data }) => {
    // A jksx of 0 means the tiers come with no starting day, even if sxsj was sent too.
    const from = Number(data.jksx) === 0 ? undefined : data.sxsj
    errands.setTiers(Number(data.tydid), data.list, from)
  })
  platform.on('experienceshopset/selectcategory', ({ data }) => classesAt(data.tydid))
  platform.on('experienceshopset/selectptf', ({ data }) =>
    at(data.experienceStoreId)
      .filter(one => stores.goodsOf(one).smallClass === Number(data.xlId))
      .filter(({ name }) => name.includes(data.searchValue ?? ''))
      .map(one => ({
        tydProductId: one.n000069,
        cphtid: one.cphtid,
        shid: one.shid,
        name: one.name,
        guige: one.spec,
        mendianJia: one.member,
        dqptf: errands.feeOf(one.n000069),
        ptf: '',
        shengxiaoShijian: waiting.get(`errand ${one.n000069}`)?.from ?? '',
      })),
  )
  // Both callbacks hand the fee to errands, the second with its starting time, so a waiting errand
  // fee is known there as well as in the waiting map.
  platform.on('experienceshopset/runfeeset', ({ data }) =>
    change(
      'errand',
      data.runFeeSetParamList,
      ({ n000069 }, fee) => errands.setFee(n000069, fee),
      ({ n000069 }, fee, from) => errands.setFee(n000069, fee, from),
    ),
  )
}
