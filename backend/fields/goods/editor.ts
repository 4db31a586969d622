/*
 * Registers the handlers behind the goods editors: they serve the dictionaries, read one product
 * in full and save changes to it. Reads mostly go through list, which adds a common envelope,
 * while saves answer with done. Brands, models and attributes are kept in the shared records, so
 * an entry added by one handler shows in the next read by another. Some yes-or-no answers travel
 * as 100 and 101.
 */
import { spaced } from '@/common/spaced'
import { brandName } from '@/fields/goods/goodsRecord'
import { body, done, needs, type Platform, refuse } from '../../platform'
import { classTreeOf } from '../../records/classTree'
import { isFree } from '../../records/fronts'
import { attributes, supplierGoodsOf } from '../../records/supplierGoods'

/** What the editors of goods read and write: dictionaries, master data, attributes, pictures. */
export default function editor(platform: Platform) {
  const records = supplierGoodsOf(platform)
  const tree = classTreeOf(platform)
  const { shops } = platform.shop
  // The rows may also be a single value: two handlers below send just 100 or 101 in this place.
  const list = (rows: unknown) => body({ code: 200, msg: '', list: rows })

  platform.on('goods/brand', ({ data }) => {
    needs(data, 'shid')
    return list(records.brands)
  })
  platform.on('goods/xzpp', ({ data }) => {
    needs(data, 'shid')
    // Names are compared exactly, so a different spelling or case passes as a new brand.
    if (records.brands.some(({ TEXT }) => TEXT === data.ppmc)) refuse('该品牌已存在')
    // The ID grows with the length of the list, so the numbers given here stay distinct only while
    // no brand is removed.
    records.brands.push({ ID: 511 + records.brands.length, TEXT: data.ppmc })
    return done('添加成功')
  })
  platform.on('goods/pinji', ({ data }) => list(records.gradesOf(data.dlid)))
  platform.on('goods/guige', () => list(records.models))
  platform.on('goods/insertGuige', ({ data }) => {
    // Both amounts have to be positive, but only jichushuliang is stored, as units. The single
    // unit that is sent serves as big and small unit alike.
    const { guigexinghao: TEXT, shuliang, jiliangdanwei: bigUnit, jichushuliang } = data
    if (!TEXT || !bigUnit || !(Number(shuliang) > 0) || !(Number(jichushuliang) > 0))
      refuse('请把规格填写完整')
    if (records.models.some(one => one.TEXT === TEXT)) refuse('该规格型号已存在')
    const units = Number(jichushuliang)
    // Continues from the last entry, so the list must not be empty and its highest ID has to stand
    // at the end.
    const ID = records.models.at(-1)!.ID + 1
    records.models.push({ ID, TEXT, bigUnit, smallUnit: bigUnit, units })
    return done('新增成功')
  })
  /** Fresh produce is counted in a warehouse. */
  const keepsStock = (shid: unknown) =>
    shops.find(one => one.shid === Number(shid))?.hyid === 1 ? 100 : 101
  platform.on('goods/isHaveKucun', ({ data }) => list(keepsStock(data.shid)))
  platform.on('goods/isUpdateGuige', ({ data }) => {
    const goods = records.find(data.cpid)
    // Answers 100 only while the goods have no specs; once one exists the answer is 101.
    return list(records.specsOf(goods).length ? 101 : 100)
  })

  platform.on('goods/check', ({ data }) => {
    const goods = records.find(data.cpid)
    const file = records.of(goods)
    const dlid = goods.bigClass || goods.shid
    // Goods with fewer than three tags get 0 for the rest, and name turns 0 into an empty text
    // without asking the class tree.
    const [bq1id = 0, bq2id = 0, bq3id = 0] = file.tags
    const name = (id: number) => (id ? tree.nameOf(id) : '')
    const brand = records.brands.find(({ ID }) => ID === file.ppid)
    // The spread of file.job comes after the fields above it and would replace any of the same
    // name, while the picture fields below it always stand. A brand that is not found reaches
    // brandName as undefined.
    return list([
      {
        cpid: goods.mcid,
        cpjc: goods.name,
        keyz: file.keyz,
        dlid,
        dlmc: name(dlid),
        xlid: goods.smallClass,
        xlmc: name(goods.smallClass),
        bq1id,
        bq1: name(bq1id),
        bq2id,
        bq2: name(bq2id),
        bq3id,
        bq3: name(bq3id),
        ppid: file.ppid,
        pinji: file.pinji,
        ggmc: records.modelOf(goods).TEXT,
        lcsx: file.lcsx,
        czsx: file.sfcz,
        bzq: file.bzq,
        zhongliang: file.zl,
        zdkc: file.zdkc,
        isHaveKucun: keepsStock(goods.shid),
        productDescription: file.productDescription,
        sfby: isFree(goods) ? 100 : 101,
        scxiaoguo: spaced(brandName(brand), goods.name),
        ...file.job,
        img: goods.img,
        xqImgList: file.pictures.filter(one => one.paramType === 2).map(({ img }) => img),
        xqsmImgList: file.pictures.filter(one => one.paramType === 3).map(({ img }) => img),
      },
    ])
  })
  platform.on('goods/insert', ({ data }) => {
    needs(data, 'ppmc', 'lastdj')
    // The number of the new goods travels as the message.
    return done(String(records.create(data).mcid))
  })
  platform.on('business/insertProduct', ({ data }) => {
    needs(data, 'ppmc', 'lastdj')
    const goods = records.create(data)
    // A request without a list of specs creates the goods alone.
    const specs = (data.addGoodsnewParamList ?? []).map((sent: object) =>
      records.addSpec(goods, sent),
    )
    const on = Number(data.state) === 1
    // The specs must have been added before they can be shelved. The call is made for either
    // state, but its text joins the message only when the goods go on sale.
    const shelved = records.shelve(specs, on)
    return done(on ? `新增成功，${shelved}` : '新增成功')
  })
  platform.on('goods/updatecp', ({ data }) => {
    needs(data, 'ppmc', 'lastdj')
    const goods = records.find(data.cpid)
    // Checked against the merchant before writing, so a refusal leaves the goods as they were.
    records.check(data.shid, goods)
    records.write(goods, data)
    return done('修改成功')
  })

  platform.on('goods/shuxing', ({ data }) => {
    const goods = records.find(data.cpid)
    // Only goods with hyid 1 have attributes; others are refused with code 101.
    if (goods.hyid !== 1) refuse('没有属性', 101)
    const held = records.of(goods).attributes
    return list(
      attributes.map(one => {
        // An attribute that was never filled in shows as empty. In the row below, the blank texts
        // come before the spread so that the attribute's own values win. The combined id is xlid
        // times ten plus the attribute's number: 12 and 3 give 123.
        const { text, id } = held.get(one.shuxingid) ?? { text: '', id: '' }
        return {
          qianzhuifuhao: '',
          danwei: '',
          jiangefuhao: '',
          ...one,
          xlshuxingid: Number(data.xlid) * 10 + one.shuxingid,
          xuanzhongshuxing: text,
          xuanzhongshuxingid: one.tianxietype === 2 ? id : '',
        }
      }),
    )
  })
  platform.on('goods/shuxingxiugai', ({ data }) => {
    // The entries are the values of the request object, whatever their keys, and each names its
    // own goods. The attribute number is converted because the Map is read with numeric keys, and
    // text would not be found again.
    for (const { cpid, shuxingid, shuxingzhi, shuxingzhiid } of Object.values(data))
      records.of(records.find(cpid)).attributes.set(Number(shuxingid), {
        text: shuxingzhi,
        id: shuxingzhiid,
      })
    return done('保存成功')
  })

  platform.on('goods/tupianbaocun', ({ data }) => {
    if (!data.tupianname) refuse('请选择图片')
    // The kind is converted to a number since the product read above compares it strictly with 2
    // and 3.
    records.addPicture(records.find(data.id), Number(data.leixing), data.tupianname)
    return done('保存成功')
  })
  platform.on('goods/tupianshanchu', ({ data }) => {
    records.removePicture(data.id, data.leixing)
    return done('删除成功')
  })
  // Only this one id has surcharges: its two entries get the ids 39557 and 39558 by position. Any
  // other id gives an empty list, and neither answer uses the envelope.
  platform.on('eating/bottledWater/productSurchargeType', ({ data }) =>
    Number(data.id) === 39_556
      ? ['空桶押金', '爬楼服务'].map((name, place) => ({ id: 39_557 + place, name }))
      : [],
  )
}
