/*
 * Answers the requests for settings that hold for a whole store or for all of them. Cashiers and
 * members' codes are kept in memory here, while cart flags, clerks and memberships live in shared
 * records and are changed there directly. The cart lists show one goods for each spec, but a
 * change goes to that spec in all stores. Looking up a member has to come before saving codes,
 * because saving relies on the last lookup.
 */
import { type Platform, refuse } from '../../platform'
import { bigClasses } from '../../records/goods'
import { goodsTermsOf } from '../../records/goodsTerms'
import { membershipsOf } from '../../records/memberships'
import { storeClerksOf } from '../../records/storeClerks'
import { storeGoodsOf } from '../../records/storeGoods'
import { offlineStores } from '../../records/stores'

/** What is set for whole stores: cashier, memberships, what can be put into the cart. */
export default function settings(platform: Platform) {
  const { shop } = platform
  const stores = storeGoodsOf(platform)
  const terms = goodsTermsOf(platform)
  const clerks = storeClerksOf(platform)

  // cashId is built from the type and the place, so the second option of type 2 is 21. The first
  // option of each type starts switched on and the others off.
  const cashiers = [
    { cashierTypeId: 1, name: '收银台', status: 1, options: ['扫码收款', '现金'] },
    { cashierTypeId: 2, name: '自助结算', status: 0, options: ['会员码', '付款码'] },
  ].map(type => ({
    ...type,
    options: type.options.map((name, place) => ({
      cashId: type.cashierTypeId * 10 + place,
      name,
      status: place ? 0 : 1,
    })),
  }))
  platform.on('offline/param/cashierTypeList', () => cashiers)
  platform.on('offline/param/updateCashierType', ({ data }) => {
    const type =
      cashiers.find(({ cashierTypeId }) => cashierTypeId === Number(data.cashierTypeId)) ??
      refuse('没有这种收银方式')
    // Without a cashId the type itself is switched. With one, that option takes the status and its
    // neighbours go to 0, so at most one is on: switching on 12 switches off 11.
    if (data.cashId === undefined) type.status = Number(data.status)
    else
      for (const option of type.options)
        option.status = option.cashId === Number(data.cashId) ? Number(data.status) : 0
  })

  const codes = new Map<string, string[]>()
  /** Whom somebody has looked up last: saved codes don't name the member. */
  const found = new Map<number, string>()
  platform.on('promotion/GetAllVipcode', ({ data, member }) => {
    // vipid may be a ccno or a memberId. Both are compared as text, since the request can bring a
    // number or a string.
    const { ccno } =
      platform.members.find(({ ccno, memberId }) =>
        [ccno, String(memberId)].includes(String(data.vipid)),
      ) ?? refuse('没有这个会员')
    found.set(member.memberId, ccno)
    // Until codes are saved for a member, the first is the member's own ccno.
    const [vipCodeName1, vipCodeName2, vipCodeName3] = codes.get(ccno) ?? [ccno, 'VM100009', '']
    return { vipCodeName1, vipCodeName2, vipCodeName3 }
  })
  platform.on('promotion/updateVipcode', ({ data, member }) => {
    // The lookup is remembered for each person who asks, so two people at work don't save codes to
    // each other's member. Without an earlier lookup saving is refused.
    const ccno = found.get(member.memberId) ?? refuse('没有这个会员')
    codes.set(ccno, [data.vip1, data.vip2, data.vip3])
  })

  // One goods stands for all stores that have it.
  const specs = () => [...new Map(stores.all.map(one => [one.cphtid, one])).values()]
  // Of several stores with the same cphtid the Map keeps the last goods. Its flag speaks for all
  // because updateAddCartStatus writes the same value to each of them.
  const inState = (status: unknown) =>
    specs().filter(one => !status || terms.of(one).addCart === Number(status))
  /** Packed goods are found by their shelves. */
  const classOf = ({ mcid }: { mcid: number }) => {
    // Each goods of a store needs its mcid in shop.goods; taking the classes out of a missing one
    // would throw.
    const { bigClass, smallClass } = shop.goods.find(one => one.mcid === mcid)!
    return bigClass || smallClass
  }
  // Big classes and shelves share one list of ids, so classOf can be compared with either. Entries
  // without goods in the wanted state are dropped.
  platform.on('offline/param/subCategoryList', ({ data }) =>
    [...bigClasses, ...stores.shelves.map(({ hjId, hjmc }) => ({ id: hjId, text: hjmc }))]
      .map(({ id, text }) => ({
        subCategory: id,
        name: text,
        num: inState(data.status).filter(one => classOf(one) === id).length,
      }))
      .filter(({ num }) => num),
  )
  platform.on('offline/param/addCartList', ({ data }) =>
    inState(data.status)
      .filter(one => classOf(one) === Number(data.subCategory))
      .filter(({ name }) => name.includes(data.keyword ?? ''))
      .map(one => ({
        name: one.name,
        norms: one.spec,
        cphtId: one.cphtid,
        addCartFlag: terms.of(one).addCart,
      })),
  )
  platform.on('offline/param/updateAddCartStatus', ({ data }) => {
    // Any status but 100 is stored as 101, so the flag has just these two values.
    for (const one of stores.everywhere(data.cphtId))
      terms.of(one).addCart = Number(data.status) === 100 ? 100 : 101
  })

  // Renamed because stores already means the goods of the stores here.
  const { stores: memberships } = membershipsOf(platform)
  platform.on('offline/param/offlineStoreList', ({ data }) =>
    offlineStores
      .filter(({ offlineStoreName }) => offlineStoreName.includes(data.keyword ?? ''))
      .map(({ offlineStoreId, offlineStoreName, address }) => ({
        offlineStoreId,
        offlineStoreName,
        address,
        clerkNum: clerks.of(offlineStoreId).length,
        enableVip: memberships.has(offlineStoreId) ? 100 : 101,
      })),
  )
  platform.on('offline/param/clerkList', ({ data }) => clerks.of(data.offlineStoreId))
  platform.on('offline/param/addClerk', ({ data }) => clerks.add(data.offlineStoreId, data.ccno))
  platform.on('offline/param/batchSetStoreVip', ({ data }) => {
    // Ids may come as text, and a Set tells "6002" from 6002. Without Number the has in
    // offlineStoreList would miss them.
    for (const id of (data.offlineStoreIds as (string | number)[]).map(Number))
      if (Number(data.enableVip) === 100) memberships.add(id)
      else memberships.delete(id)
  })
}
