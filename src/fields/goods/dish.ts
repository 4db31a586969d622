import { NO } from '@/common/flags'
import type { GoodsClass } from '@/common/goodsClasses'
import { patiently } from '@/common/patiently'
import { isUnanswered, storeCalls } from '@/common/requests'
import { session } from '@/state/session'
import type { Begun } from './begun'
import { specsOf } from './calls'
import { LIMITED, shelveDishes, UNLIMITED } from './dineShelf'
import type { Id, SpecModel } from './goodsRecord'
import { priceProblem } from './memberPrice'
import { freshShelf } from './shelf'
import { BANNERS, DESCRIPTIONS, LIST, type PictureKind } from './useStoredPictures'

/** A restaurant's goods as its editor holds it. */
interface DishDraft extends Begun {
  name: string
  description: string
  path: GoodsClass[]
  model?: SpecModel
  noVipPrice: string
  vipPrice: string
  sellType: Id
  stockNum: string
  required: Id
  /** A new goods has one picture in each place; others may have more. */
  pictures: Record<PictureKind, string[]>
  /** Empty if it may have been created. Its unit is fixed. */
  made?: string
}
export const emptyDish = (): DishDraft => ({
  name: '',
  description: '',
  path: [],
  noVipPrice: '',
  vipPrice: '',
  sellType: LIMITED,
  stockNum: '',
  required: NO,
  pictures: { [LIST]: [], [BANNERS]: [], [DESCRIPTIONS]: [] },
})

/** Models that share a text are one unit, which brings all that they are sold in. */
export const unitsOf = (models: readonly SpecModel[]) =>
  [...new Set(models.map(({ TEXT }) => TEXT))].map(text => {
    const alike = models.filter(({ TEXT }) => TEXT === text)
    return { ...alike[0]!, bigUnit: alike.map(({ bigUnit }) => bigUnit ?? '').join() }
  })

interface Picture {
  img: string
  imgId: Id
}
export interface StoredDish {
  cphtId: Id
  cpmcId: Id
  productName: string
  norms: string
  img?: string
  detailImgs?: Picture[] | null
  detailExplainImgs?: Picture[] | null
  description?: string
  bigCategory: string
  bigCategoryId: Id
  subCategory: string
  subCategoryId: Id
  noVipPrice: Id
  vipPrice: Id
  sellType: Id
  stockNum: Id
  required?: Id
}
const namesOf = (pictures?: Picture[] | null) => (pictures ?? []).map(({ img }) => img)
export const dishOf = (dish: StoredDish): DishDraft => ({
  name: dish.productName ?? '',
  description: dish.description ?? '',
  path: [
    { rid: dish.bigCategoryId, TEXT: dish.bigCategory },
    { rid: dish.subCategoryId, TEXT: dish.subCategory },
  ].filter(({ rid }) => rid),
  model: { ID: '', TEXT: dish.norms },
  noVipPrice: String(dish.noVipPrice ?? ''),
  vipPrice: String(dish.vipPrice ?? ''),
  sellType: Number(dish.sellType) === UNLIMITED ? UNLIMITED : LIMITED,
  stockNum: String(dish.stockNum ?? ''),
  required: Number(dish.required ?? NO),
  pictures: {
    [LIST]: dish.img ? [dish.img] : [],
    [BANNERS]: namesOf(dish.detailImgs),
    [DESCRIPTIONS]: namesOf(dish.detailExplainImgs),
  },
})

/** What a dish lacks, field by field. */
export const dishChecks = (dish: () => DishDraft) => ({
  name: () => !dish().name.trim() && '请输入商品名称',
  path: () => ['请选择商品大类', '请选择商品小类'][dish().path.length],
  model: () => !dish().model && '请选择单位',
  originalPrice: () => priceProblem(dish().noVipPrice, '原价'),
  membershipPrice: () => priceProblem(dish().vipPrice, '会员价'),
  stock: () =>
    dish().sellType === LIMITED && dish().stockNum === '' && '请选择库存状态或输入库存数',
})

const sale = ({ sellType, stockNum, noVipPrice, vipPrice, required }: DishDraft) => ({
  noVipPrice,
  vipPrice,
  required,
  sellType,
  stockNum: sellType === UNLIMITED ? '' : stockNum,
})
const master = ({ name, description, path, model }: DishDraft) => ({
  cpmc: name.trim(),
  keyz: name.trim(),
  productDescription: description,
  shid: session.shid,
  dlid: path[0]!.rid,
  xlid: path[1]!.rid,
  lastdj: path[1]!.rid,
  ggxh: model!.ID,
  // What only fresh produce is asked for.
  lcsx: 1496,
  sfcz: 101,
  ppid: 511,
  ppmc: '',
  pinji: 2474,
  bzq: 1,
  zdkc: 1,
  zl: 1,
  bqy: '',
  bqe: '',
  bqs: '',
})
const spec = (dish: DishDraft) => ({
  danwei: dish.model!.bigUnit ?? '',
  img: dish.pictures[LIST][0] ?? '',
  detailImg: dish.pictures[BANNERS][0] ?? '',
  detailExplainImg: dish.pictures[DESCRIPTIONS][0] ?? '',
  isShop: 101,
  jiating: 100,
  qiye: 100,
  mflx: 2,
  num: 1,
  shid: session.shid,
  ...sale(dish),
})

/** It is read before a change is agreed to, and again as that goes out. */
export async function storedDish(cphtId: Id) {
  const ask = () =>
    storeCalls.get<StoredDish>('eating/productDetail', { cphtId }, { needsData: true })
  return (await patiently(ask)).data
}

/** Saves the goods and those of its pictures that are others now: new ones first, then the old ones go. */
export async function changeDish(dish: DishDraft, cphtId: Id) {
  // An earlier try may have stored some of it.
  const stored = await storedDish(cphtId)
  await storeCalls.post('eating/modifyProduct', {
    cphtId: stored.cphtId,
    cpmcId: stored.cpmcId,
    productName: dish.name.trim(),
    description: dish.description,
    img: dish.pictures[LIST][0] ?? '',
    bigCategory: dish.path[0]!.rid,
    subCategory: dish.path[1]!.rid,
    ...sale(dish),
  })
  const before = { [BANNERS]: stored.detailImgs, [DESCRIPTIONS]: stored.detailExplainImgs }
  for (const leixing of [BANNERS, DESCRIPTIONS] as const) {
    const names = dish.pictures[leixing]
    const pictures = before[leixing] ?? []
    for (const tupianname of names)
      if (!namesOf(pictures).includes(tupianname))
        await storeCalls.post('goods/tupianbaocun', { id: stored.cpmcId, leixing, tupianname })
    for (const { img, imgId } of pictures)
      if (!names.includes(img)) await storeCalls.post('goods/tupianshanchu', { id: imgId, leixing })
  }
}

/** Master data alone, which an earlier try has created without an answer. */
async function begun(name: string) {
  const asked = { keyword: name, state: '', classId: '', sort: 1 }
  const found = await patiently(() => freshShelf.rows(asked, 1, 1000))
  const rows = 'rows' in found ? found.rows : found
  const row = rows.find(one => one.name === name && !one.priceVoList.length)
  return row && String(row.mcid)
}

/**
 * Creates goods in three steps: master data, spec, shelf. After a failure another try goes on there; what
 * was changed in between is saved over what exists.
 */
export async function createDish(dish: DishDraft, status: 1 | 2) {
  const name = dish.name.trim()
  dish.made ||= await begun(name)
  const goesOn = Boolean(dish.made)
  // The number of the new goods travels as the message.
  dish.made ??= (
    await storeCalls
      .form('goods/insert', { ...master(dish), repertoryProperties: dish.sellType }, { once: name })
      .catch(problem => {
        if (isUnanswered(problem)) dish.made = ''
        throw problem
      })
  ).msg
  dish.madeAs = name
  const cpmcid = dish.made
  // Without an answer to its creation the spec may be there all the same.
  const cphtId = String(
    (goesOn && (await specsOf(cpmcid)).join()) ||
      (await storeCalls.post('eating/addNorms', { cpmcid, ...spec(dish) })).data,
  )
  if (goesOn) await changeDish(dish, cphtId)
  const reply = await shelveDishes([{ productName: name, cphtId }], status)
  dish.made = undefined
  return reply
}
