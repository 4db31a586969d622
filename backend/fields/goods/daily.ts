/*
 * Registers the handlers through which a merchant lists, stocks, shelves, deletes, creates and
 * edits its goods. Goods and their files are reached through the shared records helper, and
 * requests are translated into its calls. The status counts and the list both use ofClass and
 * states, so a tab's number and its rows follow the same tests. Creating and updating share write
 * for pictures and origin.
 */
import { type Call, done, needs, type Platform, paged, refuse } from '../../platform'
import { findSpec, idsOf, inStock, yuan } from '../../records/cart'
import { classTreeOf } from '../../records/classTree'
import type { Goods } from '../../records/shop'
import { supplierGoodsOf } from '../../records/supplierGoods'

/** General merchandise: goods with their ways to sell them. */
export default function daily(platform: Platform) {
  const records = supplierGoodsOf(platform)
  const tree = classTreeOf(platform)

  // Without a subCategoryId all goods of the merchant pass.
  const ofClass = ({ data }: Call) =>
    records
      .own(data.merchantId)
      .filter(({ smallClass }) => !data.subCategoryId || smallClass === Number(data.subCategoryId))
  // The position in this array is the statusID sent out and the index read back by the list, so
  // reordering changes the meaning of requests. Sold-out goods also match a shelf state, so the
  // counts need not add up to the first one.
  const states: [string, (goods: Goods) => boolean][] = [
    ['全部', () => true],
    ['已上架', goods => records.stateOf(goods) === 1],
    ['已下架', goods => records.stateOf(goods) === 2],
    ['已售罄', goods => records.stockOf(goods) === 0],
  ]
  platform.on('Department/Departmentxiaolei', ({ data, member }) => {
    // Remembers which merchant this member has open; the dine-in price settings read it, as their
    // requests name no merchant.
    platform.shop.desks.set(member.memberId, Number(data.merchantId))
    return [...new Set(records.own(data.merchantId).map(({ smallClass }) => smallClass))]
      .filter(Boolean)
      .map(id => ({ subCategoryId: id, subCategory: tree.nameOf(id) }))
  })
  platform.on('Department/getDepartmentStatus', call =>
    states.map(([statusName, fits], statusID) => ({
      statusID,
      statusName,
      munber: ofClass(call).filter(fits).length,
    })),
  )
  platform.on('Department/DepartmentList', call => {
    const { keyword = '', statusId } = call.data
    // A missing or non-numeric statusId falls back to 0, which lets everything through; otherwise
    // it must be an index of states. An empty keyword matches every name.
    const rows = ofClass(call)
      .filter(states[Number(statusId) || 0]![1])
      .filter(({ name }) => name.includes(keyword))
    return paged(rows, call.data).map(goods => {
      const { bigUnit, smallUnit, units } = records.modelOf(goods)
      const specs = records.specsOf(goods)
      // Prices are kept for a single unit, so they are multiplied by the units of the spec before
      // conversion. The goods show the price of their first spec, or an empty text if they have
      // none.
      const price = (kind: 'member' | 'original') =>
        specs[0] ? yuan(specs[0].prices[kind] * specs[0].units).toFixed(2) : ''
      // Stock is split into whole big units and a rest: 30 in stock with 12 units to the big one
      // gives 2 and 6.
      return {
        n15146: goods.mcid,
        productName: goods.name,
        merchantId: goods.shid,
        img: goods.img,
        onShelfTime: records.of(goods).onShelfTime,
        noVipPrice: price('original'),
        vipPrice: price('member'),
        stockNum: records.stockOf(goods),
        list: specs.map(spec => ({
          n15069: spec.cphtid,
          n15146: goods.mcid,
          status: spec.state,
          gg: `${spec.smsl}${spec.smdw}`,
          noVipPrice: yuan(spec.prices.original * spec.units).toFixed(2),
          vipPrice: yuan(spec.prices.member * spec.units).toFixed(2),
          danweiBig: bigUnit,
          maifashuliangBig: Math.floor(inStock(spec) / units),
          danweiSmall: smallUnit,
          maifashuliangSmall: inStock(spec) % units,
        })),
      }
    })
  })
  platform.on('Department/DepartmentStock', ({ data }) => {
    for (const mcid of idsOf(data.n15146)) {
      const goods = records.find(mcid)
      const { units } = records.modelOf(goods)
      // A stockNum that is sent wins, even when it is 0. Otherwise big and small are combined: 2
      // big of 12 units and 5 small make 29.
      records.setStock(
        goods,
        data.stockNum ?? Number(data.stockNumBig ?? 0) * units + Number(data.stockNumSmall ?? 0),
      )
    }
    return done('修改成功')
  })
  platform.on('Department/Departmentxiajia', ({ data }) => {
    // With type 1 the ids name goods and stand for all their specs; with other types each id names
    // one spec. Every id is looked up and checked against the merchant before shelve is called, so
    // nothing is shelved ahead of a refusal.
    const specs = idsOf(data.id).flatMap(id => {
      const { goods, spec } =
        Number(data.type) === 1
          ? { goods: records.find(id), spec: undefined }
          : (findSpec(platform.shop, id) ?? refuse('没有这个规格'))
      records.check(data.shid, goods)
      return spec ?? records.specsOf(goods)
    })
    if (!specs.length) refuse('请先添加卖法')
    return done(records.shelve(specs, Number(data.state) === 1))
  })
  platform.on('Department/DeleteShoppingOne', ({ data }) => {
    if (Number(data.type) !== 1) refuse('请选择商品')
    for (const goods of records.named(data.id, data.shid)) records.remove(goods)
    return done('删除成功')
  })

  // Splits a comma list and drops empty parts, so missing text gives an empty list and not one
  // blank name.
  const names = (text: unknown) =>
    String(text ?? '')
      .split(',')
      .filter(Boolean)
  // Pictures must hold three entries in the order main, banners, descriptions. Only the first main
  // name is kept.
  function write(goods: Goods, pictures: unknown[], sent: Call['data']) {
    const file = records.of(goods)
    const [main, banners, descriptions] = pictures.map(names)
    goods.img = main![0] ?? ''
    // Emptied before the new ones are added, or each save would append the same pictures again.
    // Banners are stored as kind 2, descriptions as kind 3.
    file.pictures = []
    for (const img of banners!) records.addPicture(goods, 2, img)
    for (const img of descriptions!) records.addPicture(goods, 3, img)
    file.origin = sent.chandi ?? ''
  }
  platform.on('Department/insert', ({ data }) => {
    needs(data, 'ppmc', 'lastdj')
    // The goods must exist before write, which fills in their file.
    const goods = records.create(data)
    const file = records.of(goods)
    write(goods, [data.tu1, data.tu2, data.tu3], data)
    file.warranty = data.bxq ?? ''
    file.keepingState = Number(data.type) === 1685 ? 1 : 2
    return done('保存成功')
  })
  platform.on('Department/getShoppingOne', ({ data }) => {
    const goods = records.find(data.n15146)
    const file = records.of(goods)
    // Goods without a big class answer with their merchant's id in its place.
    const dlId = goods.bigClass || goods.shid
    // Joined with commas, the form that names splits again when the update sends it back.
    const pictures = (kind: number) =>
      file.pictures
        .filter(({ paramType }) => paramType === kind)
        .map(({ img }) => img)
        .join()
    return [
      {
        n15146: goods.mcid,
        productName: goods.name,
        gg: records.modelOf(goods).TEXT,
        dlId,
        dlName: tree.nameOf(dlId),
        xlId: goods.smallClass,
        xlName: tree.nameOf(goods.smallClass),
        keepingState: file.keepingState,
        ppmcId: file.ppid,
        gfbx: file.warranty,
        chandi: file.origin,
        spms: file.productDescription,
        img1: goods.img,
        img2: pictures(2),
        img2Id: 2,
        img3: pictures(3),
        img3Id: 3,
      },
    ]
  })
  platform.on('Department/UpdateShoppingOne', ({ data }) => {
    needs(data, 'img2Id', 'img3Id')
    const goods = records.find(data.n15146)
    // The request's field names differ from those that records.write is given, so they are mapped
    // one by one here.
    records.write(goods, {
      cpmc: data.cpname,
      productDescription: data.cpms,
      xlid: data.xlId,
      dlid: data.dlId,
      ggxh: data.guigeId,
      ppid: data.n15152,
    })
    write(goods, [data.img1, data.img2, data.img3], data)
    records.of(goods).warranty = data.gfbx ?? ''
    return done('保存成功')
  })
}
