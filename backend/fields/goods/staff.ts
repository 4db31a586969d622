/*
 * Serves the staff's side of goods: deciding on reviews, forcing specs off the shelf, and keeping
 * the delivery class tree, customer blocks and suppliers' promises. Goods, specs, review settings
 * and blocks live in records shared with other handlers and are changed in place, so a decision is
 * visible wherever the same objects are read. The class tree and the promises exist only in this
 * function's own variables and start afresh when it is called again. Most lists follow one path:
 * pair goods with specs, filter, page, then rename the fields.
 */
import { type Call, done, needs, type Platform, paged, refuse } from '../../platform'
import { findSpec, idsOf, yuan } from '../../records/cart'
import { classTreeOf } from '../../records/classTree'
import { customerShopsOf } from '../../records/customerShops'
import { timeText } from '../../records/orders'
import type { Goods, Spec } from '../../records/shop'
import { supplierGoodsOf } from '../../records/supplierGoods'

/** What the platform's staff do with goods: reviews, forced removal, classes; and who blocks whom. */
export default function staff(platform: Platform) {
  const { shop } = platform
  const records = supplierGoodsOf(platform)
  const tree = classTreeOf(platform)
  // This is the object held by the records, so its fields have to be set on it; assigning a new
  // object to the local name would reach nobody else.
  const { review } = records
  const sellerOf = ({ shid }: Goods) => shop.shops.find(one => one.shid === shid)?.name ?? ''

  // 100 stands for on and 101 for off, and the setter below reads the same codes: anything but 100
  // switches reviewing off.
  platform.on('updatemerchant/GetcanshuisKaiSHNGHE', () => (review.on ? 100 : 101))
  platform.on('updatemerchant/UpdatecanshuisKaiSHNGHE', ({ data }) => {
    review.on = Number(data.type) === 100
    return done(review.on ? '已开启上架商品审核' : '已关闭上架商品审核')
  })
  // Built anew at each call, so changes of state show at once. The pairs hold the real specs, and
  // writing to them changes the shop.
  const all = () =>
    shop.goods
      .filter(({ deleted }) => !deleted)
      .flatMap(goods => records.specsOf(goods).map(spec => ({ goods, spec })))
  // New on the shelf: 鲜奶吐司 and 名片.
  for (const { goods, spec } of all())
    if ([22_071, 22_091].includes(goods.mcid)) Object.assign(spec, { review: 101, state: 2 })
  // Type 101 reads what is waiting from the specs themselves; any other type reads the log of past
  // decisions. A spec decided twice is therefore listed twice in the log.
  const listed = ({ data }: Call, type = data.type) => {
    const rows =
      Number(type) === 101 ? all().filter(({ spec }) => spec.review === 101) : review.decisions
    return rows.filter(({ goods }) => !data.dlid || goods.bigClass === Number(data.dlid))
  }
  platform.on('FreshFoodReview/GetN15069number', call => {
    needs(call.data, 'pageNum', 'pageSize', 'type')
    // The type is passed explicitly to count both lists, overriding the one in the request, while
    // the class filter still applies.
    return [100, 101].map(type => ({ type, shuliang: listed(call, type).length }))
  })
  // Log entries refer to the live spec, so an old decision shows the spec's present review state.
  // A spec that was never reviewed gives undefined.
  const stateText = (spec: Spec) => ({ 100: '已通过', 101: '待审核', 102: '已驳回' })[spec.review]
  platform.on('FreshFoodReview/GetAllN15069CPshenhe', call => {
    const { keyWord = '', startTime, endTime, paixu } = call.data
    const time = (goods: Goods) => records.of(goods).onShelfTime
    // The rows are already a filtered copy, which is why sorting them in place does not reorder
    // the decision log. A startTime needs an endTime with it, since comparing with undefined is
    // false and would drop every row.
    const rows = listed(call)
      .filter(({ goods }) => `${goods.name}${sellerOf(goods)}`.includes(keyWord))
      .filter(({ goods }) => !startTime || (time(goods) >= startTime && time(goods) <= endTime))
    // 100 sorts the oldest first and any other value the newest first; without paixu the order
    // stays as it came.
    if (paixu)
      rows.sort(
        (one, other) =>
          time(one.goods).localeCompare(time(other.goods)) * (Number(paixu) === 100 ? 1 : -1),
      )
    return paged(rows, call.data).map(({ goods, spec }) => ({
      cphtid: spec.cphtid,
      img: goods.img,
      merchantId: goods.shid,
      types: '招商',
      cpName: `${goods.name} ${spec.smsl}${spec.smdw}`,
      dlName: tree.nameOf(goods.bigClass || goods.shid),
      xlName: tree.nameOf(goods.smallClass),
      shName: sellerOf(goods),
      type: stateText(spec),
    }))
  })
  platform.on('FreshFoodReview/GetN15069examine', ({ data }) => {
    const specs = idsOf(data.cphtidList)
    if (!specs.length) refuse('请先选择商品')
    for (const cphtid of specs) {
      const found = findSpec(shop, cphtid) ?? refuse('没有这个商品')
      const approved = Number(data.type) === 100
      // Review and state change together: approval puts the spec on the shelf in the same step,
      // and every type other than 100 counts as a rejection and takes it off.
      Object.assign(found.spec, approved ? { review: 100, state: 1 } : { review: 102, state: 2 })
      // Added in front, so the log reads from newest to oldest.
      review.decisions.unshift({ ...found, notes: data.wordKey })
    }
    return done('审核成功')
  })

  // The price is the purchase price of the whole spec, sent as text with two fixed decimals.
  // Filters that are missing or 0 do not narrow the list.
  platform.on('admin/goods/offList', ({ data }) =>
    paged(
      all()
        .filter(({ spec }) => !data.state || spec.state === Number(data.state))
        .filter(({ goods }) => !data.dlId || goods.bigClass === Number(data.dlId))
        .filter(({ goods }) => !data.xlid || goods.smallClass === Number(data.xlid))
        .filter(({ goods }) => goods.name.includes(data.keys ?? '')),
      data,
    ).map(({ goods, spec }) => ({
      cpid: goods.mcid,
      mcid: goods.mcid,
      cphtid: spec.cphtid,
      img: goods.img,
      mcname: goods.name,
      smsl: spec.smsl,
      smdw: spec.smdw,
      jczsl: spec.units,
      zxdw: spec.zxdw,
      spjg: yuan(spec.prices.purchase * spec.units).toFixed(2),
    })),
  )
  platform.on('admin/goods/doOff', ({ data }) => {
    const { goods, spec } = findSpec(shop, Number(data.cphtId)) ?? refuse('没有这个商品')
    // Both ids must name the goods that the spec belongs to. A missing id becomes NaN, which
    // equals nothing, so it is refused too.
    if (![data.cpId, data.mcId].every(id => Number(id) === goods.mcid)) refuse('没有这个商品')
    records.shelve([spec], false)
    return done()
  })

  // The tree by which free delivery is granted.
  let classes = [
    ...['生鲜', '餐饮', '百货'].map((mc, place) => ({ id: place + 1, mc, sjid: 0 })),
    ...['蔬菜', '肉禽', '水产'].map((mc, place) => ({ id: place + 11, mc, sjid: 1 })),
    ...['纸品', '洗护'].map((mc, place) => ({ id: place + 31, mc, sjid: 3 })),
  ]
  // Starts above the ids given out here, so the first class added gets 101 and clashes with none
  // of them.
  let lastClass = 100
  interface Node {
    id: number
    mc: string
    sjid: number
    children: Node[]
  }
  // Builds the nested tree by looking up children again at each level. A class shows up in the
  // listing only if its chain of parents leads to 0.
  const below = (sjid: number): Node[] =>
    classes.filter(one => one.sjid === sjid).map(one => ({ ...one, children: below(one.id) }))
  platform.on('other/classification/list', () => below(0))
  platform.on('other/classification/add', ({ data }) => {
    if (!data.mc) refuse('请输入分类名称')
    classes.push({ id: ++lastClass, mc: data.mc, sjid: Number(data.sjid) })
    return done('保存成功')
  })
  platform.on('other/classification/delete', ({ data }) => {
    if (!classes.some(({ id }) => id === Number(data.id))) refuse('没有这个分类')
    // Removes the children before the class itself, so no orphans stay in the flat list: deleting
    // 1 takes 11, 12 and 13 with it. The loop runs over a tree built beforehand and is not
    // disturbed when classes is replaced.
    const remove = (id: number) => {
      for (const one of below(id)) remove(one.id)
      classes = classes.filter(one => one.id !== id)
    }
    remove(Number(data.id))
    return done('删除成功')
  })
  platform.on('other/classification/postage/add', ({ data }) => {
    if (!classes.some(({ id }) => id === Number(data.id))) refuse('没有这个分类')
    if (Number(data.lx) !== 2134 || !(data.byf && data.zdj && data.zgj)) refuse('请填写包邮费')
    return done('保存成功')
  })

  const { shops: customers } = customerShopsOf(platform)
  // Counted separately from the list, because lifting a block shortens the list and its length
  // would then yield a number already used.
  let lastBlock = shop.blocks.length
  const of = ({ data }: Call) =>
    shop.blocks
      .filter(({ shId }) => shId === Number(data.shId ?? data.shid))
      .filter(({ kind }) => !data.type || kind === Number(data.type))
  platform.on('business/SelectBlock', call => {
    const found = of(call)
    // With a type, only customers having such a block are listed; without one, all customers are,
    // and lhsj is filled for those blocked.
    const ids = call.data.type ? found.map(({ htId }) => htId) : customers.map(({ htid }) => htid)
    return [...new Set(ids)].map(htId => {
      // Relies on every blocked htId belonging to a known customer.
      const { dpmc, lxdh } = customers.find(({ htid }) => htid === htId)!
      return { htId, dpmc, sjh: lxdh, lhsj: found.find(one => one.htId === htId)?.lhsj ?? '' }
    })
  })
  platform.on('business/SelectBlockByHtID', call => {
    const { shId, htId, type } = call.data
    const found = of(call).filter(one => one.htId === Number(htId))
    // Only the supplier's first 12 goods are considered, and the block filter is applied after
    // that cut.
    const sold = records.own(shId).slice(0, 12)
    const rows = type ? sold.filter(({ mcid }) => found.some(({ cpId }) => cpId === mcid)) : sold
    return rows.map(({ mcid, name, img }) => ({
      cpId: mcid,
      cpname: name,
      img,
      lhId: found.find(({ cpId }) => cpId === mcid)?.lhId ?? '',
    }))
  })
  platform.on('business/BlockOperate', ({ data }) => {
    needs(data, 'fqr', 'type')
    records.check(data.shId, records.find(data.cpId))
    const ids = { shId: Number(data.shId), htId: Number(data.htId), cpId: Number(data.cpId) }
    // Blocks made here carry kind 3, so a query finds them under type 3 or without a type.
    shop.blocks.push({ ...ids, lhId: ++lastBlock, kind: 3, lhsj: timeText(Date.now()) })
    return done()
  })
  platform.on('business/SecureOperate', ({ data }) => {
    const lifted = shop.blocks.find(({ lhId }) => lhId === Number(data.lhId))
    // The number alone is not enough: supplier, customer and goods must match the block as well.
    // When no block was found, undefined matches none of them.
    const isSame = (['shId', 'htId', 'cpId'] as const).every(
      name => lifted?.[name] === Number(data[name]),
    )
    if (!lifted || !isSame) refuse('没有这条拉黑记录')
    // The array is replaced, not altered, so it has to be read through shop each time and not kept
    // in a variable.
    shop.blocks = shop.blocks.filter(one => one !== lifted)
    return done()
  })

  // Specs by the names of the product manager.
  platform.on('productmanager/getproductstatistical', ({ data }) => {
    const own = records.own(data.supplierId)
    const count = (state: number) => own.filter(goods => records.stateOf(goods) === state).length
    const sold = own.filter(goods => !records.stockOf(goods)).length
    return [
      { typeName: '全部', value: own.length },
      { typeName: '已上架', value: count(1) },
      { typeName: '已下架', value: count(2) },
      { typeName: '已售罄', value: sold },
    ]
  })
  // Takes the supplier first so that the rest can be handed to map, which then checks the owner of
  // each id.
  const specOf = (shid: unknown) => (id: unknown) => {
    const { goods, spec } = findSpec(shop, Number(id)) ?? refuse('没有这个规格')
    records.check(shid, goods)
    return spec
  }
  platform.on('productmanager/generalproductremove', ({ data }) => {
    // Type 1 reads productId as a goods and removes all of it; otherwise it is the id of a spec,
    // which is only flagged as deleted.
    if (Number(data.type) === 1) {
      const goods = records.find(data.productId)
      records.check(data.supplierId, goods)
      records.remove(goods)
    } else specOf(data.supplierId)(data.productId).deleted = true
    return done('删除成功')
  })
  platform.on('productmanager/shelvingproduct', ({ data }) => {
    if (Number(data.type) !== 2) refuse('请选择规格')
    // All specs are found and checked before the first one is switched.
    const specs = idsOf(data.ids).map(specOf(data.supplierId))
    return done(records.shelve(specs, Number(data.state) === 1))
  })

  // What a supplier promises with its goods.
  const promises = new Map<number, string>()
  // Type 2 asks for goods with a promise and any other type for those without, so the two counts
  // below always add up to the supplier's goods.
  const isSet = (type: unknown) => (goods: Goods) =>
    promises.has(goods.mcid) === (Number(type) === 2)
  platform.on('business/guarantee/count', ({ data }) => {
    const own = records.own(data.shid)
    return { wsztiaoshu: own.filter(isSet(1)).length, ysztiaoshu: own.filter(isSet(2)).length }
  })
  platform.on('business/guarantee/classes', ({ data }) =>
    [...new Set(records.own(data.shid).map(({ smallClass }) => smallClass))].map(xlid => ({
      xlid,
      xl: tree.nameOf(xlid),
    })),
  )
  platform.on('business/guarantee/goods', ({ data }) =>
    records
      .own(data.shid)
      .filter(({ smallClass }) => smallClass === Number(data.xlid))
      .filter(goods => isSet(data.type)(goods) && goods.name.includes(data.ssval ?? ''))
      .map(({ mcid, name }) => ({ cpid: mcid, cpmc: name })),
  )
  platform.on('business/guarantee/save', ({ data }) => {
    for (const mcid of idsOf(data.cpids)) {
      const goods = records.find(mcid)
      // An introduction alone promises nothing.
      if (data.fwbz) promises.set(mcid, data.fwbz)
      // An empty or missing text leaves the earlier one in place, so either part can be saved
      // without wiping the other.
      if (data.spjj) records.of(goods).productDescription = data.spjj
    }
    return done('保存成功')
  })
}
