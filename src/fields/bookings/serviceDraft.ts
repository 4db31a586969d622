import type { GoodsClass } from '@/common/goodsClasses'
import { storeService } from '@/common/requests'
import { spaced } from '@/common/spaced'
import { type Begun, priceProblem, UNLIMITED } from '@/fields/goods'
import { session } from '@/state/session'
import type { OperatorTag } from './operatorTags'
import { type HousekeepingItem, shelve } from './serviceItems'

/** A service as its editor holds it. */
interface ServiceDraft extends Begun {
  title: string
  path: GoodsClass[]
  content: string
  explain: string
  spec: string
  unit?: OperatorTag
  originalPrice: string
  membershipPrice: string
  kind: string | number
  count: string
  list: string[]
  main: string[]
  detail: string[]
}
export const emptyService = (): ServiceDraft => ({
  title: '',
  path: [],
  content: '',
  explain: '',
  spec: '',
  originalPrice: '',
  membershipPrice: '',
  kind: '',
  count: '',
  list: [],
  main: [],
  detail: [],
})

export const serviceOf = (item: HousekeepingItem): ServiceDraft => ({
  title: item.homemakingTitle ?? '',
  path: [
    { rid: item.mainCategory, TEXT: item.mainCategoryName },
    { rid: item.subCategory, TEXT: item.subCategoryName },
  ].filter(({ rid }) => rid),
  content: item.serviceContent ?? '',
  explain: item.serviceExplain ?? '',
  spec: item.specifications ?? '',
  unit: item.unitName ? { targetId: item.unit ?? '', targetName: item.unitName } : undefined,
  originalPrice: String(item.originalPrice ?? ''),
  membershipPrice: String(item.membershipPrice ?? ''),
  kind: item.repertoryProperties ?? '',
  count: String(item.repertoryNum ?? ''),
  list: item.listPictures ?? [],
  main: item.mainPictures ?? [],
  detail: item.pictureTextDetail ?? [],
})

/** Several may share a title: two hours of it and four are two services. */
export const draftName = ({ title, spec }: ServiceDraft) => spaced(title.trim(), spec.trim())

/** An item is changed as a whole or by one of these. */
export type Section = '售卖规格' | '修改图文' | '基础信息'
export const sections: Section[] = ['售卖规格', '修改图文', '基础信息']

const stockIsSet = ({ kind, count }: ServiceDraft) =>
  // What is sold out stays so until somebody counts it anew.
  kind !== '' && (Number(kind) === UNLIMITED || count !== '')

type Test = (draft: ServiceDraft, units: readonly OperatorTag[]) => string | false
/** What each field may lack, in the order in which they are told, and the section that it belongs to. */
const tests = {
  title: ['基础信息', ({ title }) => !title.trim() && '请输入名称'],
  path: [
    '基础信息',
    ({ path }) => (!path[0] && '请选择商品大类') || (!path[1] && '请选择商品小类'),
  ],
  unit: [
    '售卖规格',
    ({ unit }, units) =>
      (!unit && '请选择单位') ||
      (!units.length && '单位没有加载出来，请点开单位重试') ||
      (!units.some(({ targetName }) => targetName === unit?.targetName) &&
        '选择的单位不存在请重新选择'),
  ],
  originalPrice: ['售卖规格', ({ originalPrice }) => priceProblem(originalPrice, '原价')],
  membershipPrice: ['售卖规格', ({ membershipPrice }) => priceProblem(membershipPrice, '会员价')],
  stock: ['售卖规格', draft => !stockIsSet(draft) && '请选择库存状态或者输入库存数'],
  spec: ['售卖规格', ({ spec }) => !spec.trim() && '请输入规格'],
} satisfies Record<string, [Section, Test]>
type Field = keyof typeof tests

/** The checks of a form that saves these sections. */
export const serviceChecks = (
  read: () => Parameters<Test>,
  saved: readonly Section[],
): Record<Field, () => string | false> => {
  const checks = Object.entries<[Section, Test]>(tests).map(([field, [section, test]]) => [
    field,
    () => saved.includes(section) && test(...read()),
  ])
  return Object.fromEntries(checks)
}

const sale = ({ originalPrice, membershipPrice, spec, unit, kind, count }: ServiceDraft) => ({
  originalPrice,
  membershipPrice,
  specifications: spec.trim(),
  unit: unit?.targetId,
  repertoryProperties: kind,
  repertoryNum: Number(kind) === UNLIMITED ? 0 : count,
})
const pictures = ({ list, main, detail }: ServiceDraft) => ({
  listPictures: list,
  mainPictures: main,
  pictureTextDetail: detail,
})
const basics = ({ title, path, content, explain }: ServiceDraft) => ({
  homemakingTitle: title.trim(),
  serviceContent: content,
  serviceExplain: explain,
  mainCategory: path[0]!.rid,
  subCategory: path[1]!.rid,
})
const calls: Record<Section, [path: string, fields: (draft: ServiceDraft) => object]> = {
  售卖规格: ['batchmodifysellingspecification', sale],
  修改图文: ['batchmodifylistpictures', pictures],
  基础信息: ['batchmodifynasicinformation', basics],
}
/** One after the other: whatever is refused is told, and the rest can be saved again. */
export async function changeService(id: string, draft: ServiceDraft, saved: readonly Section[]) {
  for (const section of saved) {
    const [path, fields] = calls[section]
    await storeService.form(`/homemarking/${path}`, { homemakingIds: id, ...fields(draft) })
  }
}

/** Creates an item and puts it on the shelf or not; after a failure another try goes on there. */
export async function createService(draft: ServiceDraft, kindName: string, operation: 1 | 2) {
  if (draft.made) await changeService(draft.made, draft, sections)
  // The number of the new item travels as the message.
  draft.made ??= (
    await storeService.post(
      '/goods/addhomemaking',
      {
        ...basics(draft),
        ...sale(draft),
        ...pictures(draft),
        merchantId: session.shid,
        mainCategoryName: draft.path[0]!.TEXT,
        subCategoryName: draft.path[1]!.TEXT,
        unitName: draft.unit!.targetName,
        repertoryPropertiesName: kindName,
      },
      { once: draftName(draft) },
    )
  ).msg
  draft.madeAs = draftName(draft)
  const reply = await shelve(operation, { productIds: draft.made, cpid: draft.made })
  draft.made = undefined
  return reply
}
