import { isYes, NO } from '@/common/flags'
import type { GoodsClass } from '@/common/goodsClasses'

export type Id = string | number
export interface Brand {
  ID: Id
  TEXT: string
}
/** Fixes the units in which a goods is sold: its text ends with one of them. */
export interface SpecModel extends Brand {
  bigUnit?: string
  smallUnit?: string
}
export interface Grade {
  id: Id
  text: string
}

export const storages = [
  { value: 1496, text: '常温' },
  { value: 1497, text: '冷藏' },
  { value: 1498, text: '冷冻' },
]
export const WEIGHED = 100
export const COUNTED = 101
export const weighings = [
  { value: WEIGHED, text: '称重' },
  { value: COUNTED, text: '不称重' },
]

/** What a supplier fills in for a goods; fields that travel as they are have the services' names. */
export interface GoodsDraft {
  cpmc: string
  keyz: string
  /** Big class, small class, tags. */
  path: GoodsClass[]
  /** The tags as they travel: 0 for 无, empty where a level has none to choose. */
  tags: Id[]
  brand?: Brand
  pinji: Id
  model?: SpecModel
  lcsx: Id
  sfcz: Id
  bzq: Id
  zl: Id
  zdkc: Id
  productDescription: string
  sfby: Id
  isjinhuo: Id
}
export const emptyDraft = (): GoodsDraft => ({
  cpmc: '',
  keyz: '',
  path: [],
  tags: [0, '', ''],
  pinji: '',
  lcsx: '',
  sfcz: '',
  bzq: '',
  zl: '',
  zdkc: '',
  productDescription: '',
  sfby: '',
  isjinhuo: '',
})

/** The tags of a path as they travel; `hasTags` tells whether there is one to choose below a class. */
export function tagsOf(path: readonly GoodsClass[], hasTags: (above: GoodsClass) => boolean): Id[] {
  const tags = path.slice(2).map(({ rid }) => rid as Id)
  const deepest = path.at(-1)
  if (path.length > 1 && tags.length < 3 && hasTags(deepest!)) tags.push(0)
  return [...tags, '', '', ''].slice(0, 3)
}

const NO_BRAND = '无品牌名称'
export const brandName = (brand?: Brand) => (brand?.TEXT === NO_BRAND ? '' : (brand?.TEXT ?? ''))

/** What a goods depends on beside its own fields. */
export interface GoodsTerms {
  /** The grades of its big class; some classes have none. */
  grades: readonly Grade[]
  /** 100: its supplier keeps a stock, and says how much there must be at least. */
  keepsStock: Id
}

/** What travels with every change of a goods, by the names under which the service keeps it. */
const sentFields = {
  cpmc: 'cpjc',
  keyz: 'keyz',
  lcsx: 'lcsx',
  sfcz: 'czsx',
  bzq: 'bzq',
  zl: 'zhongliang',
  dlid: 'dlid',
  xlid: 'xlid',
  bqy: 'bq1id',
  bqe: 'bq2id',
  bqs: 'bq3id',
  ppid: 'ppid',
  pinji: 'pinji',
  zdkc: 'zdkc',
} as const satisfies Record<string, keyof StoredGoods>
type SentFields = Record<keyof typeof sentFields | 'lastdj' | 'ppmc', unknown>

/** A goods as it goes back when nothing but its pictures has changed. */
export function storedFields(goods: StoredGoods, brand?: Brand) {
  const { bq1id, bq2id, bq3id, xlid, sfby, productDescription } = goods
  const tags = { bq1id: bq1id ?? 0, bq2id: bq2id ?? 0, bq3id: bq3id ?? 0 }
  const kept = { ...goods, ...tags }
  return {
    ...Object.fromEntries(Object.entries(sentFields).map(([sent, name]) => [sent, kept[name]])),
    lastdj: [tags.bq3id, tags.bq2id, tags.bq1id, xlid].find(Number),
    ppmc: brandName(brand),
    sfby,
    productDescription,
  }
}

/** The fields that every editor sends. */
export function goodsFields(draft: GoodsDraft, { grades, keepsStock }: GoodsTerms) {
  const { path, tags, brand, cpmc, keyz, lcsx, sfcz, bzq, zl, zdkc, pinji } = draft
  const [bqy, bqe, bqs] = tags
  return {
    cpmc: cpmc.trim(),
    keyz,
    lcsx,
    sfcz,
    bzq,
    zl,
    dlid: path[0]?.rid ?? '',
    xlid: path[1]?.rid ?? '',
    bqy,
    bqe,
    bqs,
    lastdj: path.at(-1)?.rid ?? '',
    ppid: brand?.ID ?? '',
    ppmc: brandName(brand),
    pinji: grades.length ? pinji : 0,
    zdkc: Number(keepsStock) === NO ? 0 : zdkc,
  } satisfies SentFields
}

const isAbove0 = (figure: Id) => Number(figure) > 0
const missing = (value?: Id | null) => String(value ?? '').trim() === ''
const checked = [
  'path',
  'brand',
  'cpmc',
  'pinji',
  'bzq',
  'model',
  'zl',
  'lcsx',
  'zdkc',
  'sfcz',
  'isjinhuo',
] as const
type Checked = (typeof checked)[number]
export type GoodsProblems = { [Field in Checked]?: string }
type Test = [field: Checked, failed: unknown, message: string]

const startTests = ({ path, brand, cpmc, pinji }: GoodsDraft, { grades }: GoodsTerms): Test[] => [
  ['path', path.length < 2, '请选择分类'],
  ['brand', !brand, '请填写品牌'],
  ['cpmc', !cpmc.trim(), '请填写商品名称'],
  // Another class may have other grades.
  ['pinji', grades.length && !grades.some(({ id }) => String(id) === String(pinji)), '请选择品级'],
  [
    'cpmc',
    grades.some(({ id, text }) => String(id) === String(pinji) && cpmc.includes(text)),
    '商品名称不能包含品级名称',
  ],
]

/** What speaks against creating the goods, field by field; the first failed test of each speaks. */
export function newGoodsProblems(draft: GoodsDraft, terms: GoodsTerms, industry = false) {
  const { bzq, zl, zdkc, model, lcsx, sfcz, isjinhuo } = draft
  const keepsStock = isYes(terms.keepsStock)
  const tests: Test[] = [
    ...startTests(draft, terms),
    ['bzq', missing(bzq), '请填写保质期'],
    ['bzq', !isAbove0(bzq), '保质期不能为负数或为0'],
    ['model', !model, '请选择正确规格型号'],
    ['zl', missing(zl), '请填写重量'],
    ['zl', !isAbove0(zl), '重量不能为负数或为0'],
    ['lcsx', missing(lcsx), '请选择冷藏属性'],
    ['zdkc', keepsStock && missing(zdkc), '请填写最低库存'],
    ['zdkc', keepsStock && !isAbove0(zdkc), '最低库存不能为负数或为0'],
    ['sfcz', missing(sfcz), '请选择是否称重'],
    ['isjinhuo', industry && missing(isjinhuo), '请选择是否进货'],
  ]
  const problems: GoodsProblems = {}
  for (const [field, failed, message] of tests) if (failed) problems[field] ??= message
  return problems
}
/** The same for `useAction`, which asks field by field. */
export const newGoodsChecks = (problems: () => GoodsProblems) =>
  Object.fromEntries(checked.map(field => [field, () => problems()[field]])) as Record<
    Checked,
    () => string | undefined
  >

/** What speaks against saving a goods that exists. */
export function goodsProblem(
  draft: GoodsDraft,
  terms: GoodsTerms,
  { needsModel = false, keepsStock = false, brief = false } = {},
) {
  const { bzq, zl, zdkc, model, lcsx, sfcz } = draft
  const above = brief ? '' : '且不能小于0'
  const tests: Test[] = [
    ...startTests(draft, terms),
    ['bzq', !isAbove0(bzq), `请填写保质期${above}`],
    ['zl', !isAbove0(zl), `请填写重量${above}`],
    ['lcsx', missing(lcsx), '请选择冷藏属性'],
    ['model', needsModel && !model, '请选择正确规格型号'],
    ['zdkc', keepsStock && !isAbove0(zdkc), '请填写最低库存且不能小于0'],
    ['zdkc', brief && Number(zdkc) < 0, '请填写最低库存'],
    ['sfcz', !keepsStock && missing(sfcz), '请选择是否称重'],
  ]
  return tests.find(([, failed]) => failed)?.[2]
}

/** A goods as the service keeps it; some names differ from those that it takes. */
export interface StoredGoods {
  cpjc: string
  /** Its name with its brand. */
  scxiaoguo?: string
  keyz?: string
  dlid: Id
  dlmc: string
  xlid: Id
  xlmc: string
  bq1id?: Id
  bq1?: string
  bq2id?: Id
  bq2?: string
  bq3id?: Id
  bq3?: string
  ppid: Id
  pinji: Id
  ggmc: string
  lcsx: Id
  czsx: Id
  bzq: Id
  zhongliang: Id
  zdkc: Id
  isHaveKucun?: Id
  productDescription?: string
  sfby?: Id
  img?: string
  xqImgList?: string[] | null
  xqsmImgList?: string[] | null
}

const among = (choices: readonly { value: number }[], value: Id, otherwise: Id) =>
  choices.find(one => one.value === Number(value))?.value ?? otherwise

/** The draft of a stored goods; its brand and spec model follow with their lists. */
export function draftOf(goods: StoredGoods, blank = false): GoodsDraft {
  const { dlid, dlmc, xlid, xlmc, bq1id, bq1, bq2id, bq2, bq3id, bq3 } = goods
  const levels: [Id | undefined, string | undefined][] = [
    [dlid, dlmc],
    [xlid, xlmc],
    [bq1id, bq1],
    [bq2id, bq2],
    [bq3id, bq3],
  ]
  const end = levels.findIndex(([rid]) => !Number(rid))
  return {
    cpmc: goods.cpjc ?? '',
    keyz: goods.keyz ?? '',
    path: levels
      .slice(0, end < 0 ? levels.length : end)
      .map(([rid, TEXT]) => ({ rid: rid!, TEXT: TEXT ?? '' })),
    tags: [bq1id ?? 0, bq2id ?? 0, bq3id ?? 0],
    pinji: goods.pinji || '',
    lcsx: among(storages, goods.lcsx, blank ? '' : 1496),
    sfcz: among(weighings, goods.czsx, blank ? '' : WEIGHED),
    bzq: goods.bzq ?? '',
    zl: goods.zhongliang ?? '',
    zdkc: goods.zdkc ?? '',
    productDescription: goods.productDescription ?? '',
    sfby: goods.sfby ?? '',
    isjinhuo: '',
  }
}

/** The unit in which the least stock is given. */
export function stockUnit(model?: string | null, kilogram = 'kg') {
  const unit = String(model ?? '').slice(-1)
  return unit === 'g' ? kilogram : unit
}
