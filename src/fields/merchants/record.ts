import { accountNumber } from '@/common/accountField'
import { flagOf, isYes } from '@/common/flags'
import { isSameFigure } from '@/common/mayReplace'
import { patiently } from '@/common/patiently'
import { dateText } from '@/common/period'
import { refusalOf, storeCalls, tell } from '@/common/requests'
import { type RegionChoice, type RegionFields, regionOf, regionParts } from './region'

/** Somebody who works for a merchant or has brought it in. */
export interface Person {
  name: string
  /** Their member number. */
  ccno: string
  tel?: string
  attractRyId?: string | number
}

/** An entry of a list of the service; names that occur twice stand for both ids. */
export interface Named {
  name: string
  /** Joined by ",". */
  ids: string
}

export interface MapPoint {
  latitude: number | string
  longitude: number | string
  address: string
}

/** What the forms fill in, whichever of them; pictures are stored names. */
export interface MerchantForm {
  industry?: Named
  category?: Named
  smallTypes: string
  gysmc: string
  shjc: string
  lxr: string
  lxrdh: string
  region: RegionChoice
  point?: MapPoint
  address: string
  yyzz: string[]
  spjyxkz: string[]
  sfz: string[]
  qt: string[]
  htfj: string[]
  /** 100 keeps stock. */
  sfykc: 100 | 101
  kssj: string
  jssj: string
  jszq: string
  sxf: string
  hzflx: 2134 | 2135
  hzfsz: string
  discount: string
  dkqc: string
  yhmc: string
  yhzh: string
  lhh: string
  members: Person[]
  recruiters: Person[]
  /** Further places where it sells; undefined where its record doesn't tell: none sent would delete them. */
  locations?: MapPoint[]
  /** Fee and discount as the service holds them, and as they were shown. */
  stored?: {
    fee: string
    discount: string
    shown: Pick<MerchantForm, 'hzflx' | 'hzfsz' | 'discount'>
  }
}

/** The contract starts today and ends a year later. */
function contractDates() {
  const now = new Date()
  const end = new Date(now.getFullYear() + 1, now.getMonth(), now.getDate())
  return { kssj: dateText(now), jssj: dateText(end) }
}

export const newForm = (): MerchantForm => ({
  smallTypes: '',
  gysmc: '',
  shjc: '',
  lxr: '',
  lxrdh: '',
  region: {},
  address: '',
  yyzz: [],
  spjyxkz: [],
  sfz: [],
  qt: [],
  htfj: [],
  sfykc: 101,
  ...contractDates(),
  jszq: '1',
  sxf: '0.006',
  hzflx: 2134,
  hzfsz: '',
  discount: '',
  dkqc: '',
  yhmc: '',
  yhzh: '',
  lhh: '',
  members: [],
  recruiters: [],
  locations: [],
})

/** What every application says, whoever sends it in; a merchant that has joined has its own. */
export const fixedValues = {
  sssc: '',
  store: '',
  jiesuan: '',
  warehouse_ids: '6',
  gyslxid: 2132,
  jgsdq: 2140,
  platform_ids: '2143',
  zydIsJs: 101,
  gzdIsJs: 101,
  sfbh: 101,
}

/** Industry, names, contact, place and licences. */
export function basicFields(form: MerchantForm) {
  const [province_id, city_id, county_id] = regionParts(form.region)
  return {
    hyid: form.industry?.ids ?? '',
    big_type_id: form.category?.ids ?? '',
    small_type_ids: form.smallTypes,
    gysmc: form.gysmc,
    shjc: form.shjc,
    lxr: form.lxr,
    lxrdh: form.lxrdh,
    province_id,
    city_id,
    county_id,
    latitude: form.point?.latitude ?? '',
    longitude: form.point?.longitude ?? '',
    address: form.address,
    yyzz: form.yyzz.join(),
    spjyxkz: form.spjyxkz.join(),
    kssj: form.kssj,
    jssj: form.jssj,
  }
}

/** What is sent of the fee and the discount: what was not touched goes back as it came. */
export function feeOf({ hzfsz, hzflx, stored }: MerchantForm) {
  const same = hzfsz === stored?.shown.hzfsz && hzflx === stored.shown.hzflx
  return same ? stored!.fee : feeToSend(hzfsz, hzflx)
}
export const discountOf = ({ discount, stored }: MerchantForm) =>
  discount === stored?.shown.discount ? shareOf(stored.discount) : discountToSend(discount)

/** Contract, fees, bank, people, further places and the other pictures. */
export function termsFields(form: MerchantForm) {
  const { recruiters } = form
  return {
    sfykc: form.sfykc,
    jszq: form.jszq,
    sxf: form.sxf,
    hzflx: form.hzflx,
    hzfsz: feeOf(form),
    discount: discountOf(form),
    dkqc: form.dkqc,
    yhmc: form.yhmc,
    yhzh: form.yhzh,
    lhh: form.lhh,
    sfz: form.sfz.join(),
    qt: form.qt.join(),
    htfj: form.htfj.join(),
    merchantRys: form.members.map(({ ccno }) => ccno).join(),
    locations: form.locations,
    ...(recruiters.length && {
      attractMerchantRys: recruiters.map(({ ccno }) => ccno).join(),
      attractRyId: recruiters.map(({ attractRyId }) => attractRyId ?? '').join(),
    }),
  }
}

const isNumber = (text: string) => /^-?\d+(\.\d+)?$/.test(text)

/** Two decimals, halves down. */
const hundredths = (value: number) =>
  (Math.ceil(Number((value * 100).toFixed(6)) - 0.5) / 100).toFixed(2)

/** The share of the price that members pay: 0.85, 8.5 and 85 are one. */
export function discountToSend(typed: string) {
  const value = Number(typed)
  return hundredths(value < 1 ? value : value <= 10 ? value / 10 : value / 100)
}

/** A stored discount as a share of the price: once "9" stood for nine tenths, too. */
export const shareOf = (stored: unknown) =>
  Number(stored) > 1 ? discountToSend(String(stored)) : String(stored ?? '')

/** The same as a whole percentage. */
export function discountShown(stored: unknown) {
  const share = Number(shareOf(stored))
  return share ? String(Math.round(share * 100)) : ''
}

export const VALUE = 2134
export const RATIO = 2135

/** A ratio is typed in percent. A value typed without a point is in hundredths. */
export function feeToSend(typed: string, kind: number) {
  const value = Number(typed)
  const inHundredths = kind === RATIO ? value >= 1 : !typed.includes('.')
  return (inHundredths ? value / 100 : value).toFixed(2)
}

export function discountProblem(typed: string) {
  if (!typed) return '请输入会员折扣'
  if (!isNumber(typed)) return '请输入正确的会员折扣,不要包含符号/中文'
  return (Number(typed) <= 0 || Number(typed) > 100) && '会员折扣要大于0，不超过100'
}

export function feeProblem(typed: string) {
  if (!typed) return '请输入推广费'
  if (!isNumber(typed)) return '请输入正确的推广费,不要包含符号/中文'
  return Number(typed) < 0 && '推广费不能小于0'
}

/** Whoever sells food shows a permit besides the licence. */
const foodIndustries = [
  '吃饭',
  '生鲜',
  '烘焙',
  '烘焙店',
  '咖啡茶吧',
  '农家乐',
  '农家乐2',
  '酒吧',
  '水果店',
]
export const needsPermit = ({ industry }: MerchantForm) =>
  foodIndustries.includes(industry?.name ?? '')

/** What is asked of the fields, in the order in which it is told. */
export type Checks = { [Field in keyof MerchantForm]?: (form: MerchantForm) => string | false }
/** What is wrong with the fields. */
export type Problems = { [Field in keyof MerchantForm]?: string }

export const shopChecks: Checks = {
  industry: ({ industry }) => !industry && '请选择行业',
  gysmc: ({ gysmc }) => !gysmc && '请输入企业全称',
  shjc: ({ shjc }) => !shjc && '请输入店铺名称',
  category: ({ category }) => !category && '请选择店铺分类',
  lxr: ({ lxr }) => !lxr && '请输入联系人姓名',
  lxrdh: ({ lxrdh }) => !lxrdh && '请输入联系人联系电话',
  region: ({ region }) => !region.id && '请选择所在省市区',
  point: ({ point }) => !point && '请选择门店位置',
  address: ({ address }) => !address && '请输入详细地址',
}

export const licenceChecks: Checks = {
  yyzz: ({ yyzz }) => !yyzz.length && '请上传营业执照',
  spjyxkz: form => needsPermit(form) && !form.spjyxkz.length && '请上传食品许可证',
}
export const contractPictures: Checks = {
  htfj: ({ htfj }) => !htfj.length && '请上传合同附件',
}
export const identityPictures: Checks = {
  sfz: ({ sfz }) => !sfz.length && '请上传身份证图片',
}

export const bankChecks: Checks = {
  dkqc: ({ dkqc }) => !dkqc && '请输入开户名全称',
  yhmc: ({ yhmc }) => !yhmc && '请输入开户行',
  yhzh: ({ yhzh }) => !yhzh && '请输入银行卡账号',
  lhh: ({ lhh }) => !lhh && '请输入联行号',
}

export const feeChecks: Checks = {
  hzfsz: ({ hzfsz }) => feeProblem(hzfsz),
  discount: ({ discount }) => discountProblem(discount),
}
export const contractChecks: Checks = {
  kssj: ({ kssj, jssj }) => !(kssj && jssj) && '请选择合同起始日期',
}

/** The checks as an action takes them. */
export const checksOf = (form: MerchantForm, checks: Checks) =>
  Object.fromEntries(
    Object.entries(checks).map(([field, check]) => [field, () => check(form)]),
  ) as Record<keyof MerchantForm, () => string | false>

export interface MerchantDetail extends RegionFields {
  merchantId?: string | number
  /** The organisation that the shop joins. */
  organizeId?: string | number
  tradeId?: string | number
  bigCategoryId?: string | number
  gysmc?: string
  gysjc?: string
  lxr?: string
  lxrdh?: string
  address?: string
  latitude?: string | number
  longitude?: string | number
  locationAddress?: string
  /** 1 licence, 2 identity card, 3 other, 4 contract. */
  imgs?: { type: string | number; img: string }[] | null
  spjyxkz?: string | null
  stockFlag?: string | number
  jszq?: string | number
  sxf?: string | number
  hzflx?: string | number
  hzfsz?: string | number
  discount?: string | number
  beginTime?: string | null
  endTime?: string | null
  dkqc?: string
  yhmc?: string
  yhzh?: string
  lhh?: string
  merchantRys?: { id: string; name: string; tel?: string }[] | null
  peopleName?: string
  peopleId?: string
  peopleTel?: string
  attractRyId?: string | number
  locations?: MapPoint[] | null
  modifyMerchantRecord?: { time: string; name: string; notes: string }[] | null
}

export const merchantDetail = async (merchantId: string | number) =>
  (await storeCalls.get<MerchantDetail | null>(`/merchant/merchantDetail/${merchantId}`)).data

/** Services send all pictures of a merchant in one list. */
export const picturesOfKind = (
  pictures: readonly { type: number | string; img: string }[] | null | undefined,
  kind: number,
) => (pictures ?? []).filter(({ type }) => Number(type) === kind).map(({ img }) => img)

const text = (value: unknown) => String(value ?? '')

/** What was agreed with a merchant, 0 as well; `start` only where nothing is known of it. */
export const agreed = <Value>(value: Value | undefined, start: NonNullable<Value>) =>
  text(value) === '' ? start : value!

/**
 * A record as the forms hold it; industry and category come with their lists. What an application starts
 * with stands in for what is missing, unless the merchant has joined: there it stays missing.
 */
export function formOf(detail: MerchantDetail, joined = false): MerchantForm {
  const pictures = (kind: number) => picturesOfKind(detail.imgs, kind)
  const fresh = newForm()
  const starts = joined ? { kssj: '', jssj: '', jszq: '', sxf: '' } : fresh
  const shown = {
    hzflx: Number(detail.hzflx || VALUE) === VALUE ? VALUE : RATIO,
    hzfsz: text(detail.hzfsz),
    discount: discountShown(detail.discount),
  } as const
  return {
    ...fresh,
    gysmc: text(detail.gysmc),
    shjc: text(detail.gysjc),
    lxr: text(detail.lxr),
    lxrdh: text(detail.lxrdh),
    region: regionOf(detail),
    point:
      detail.locationAddress || Number(detail.latitude)
        ? {
            latitude: detail.latitude ?? '',
            longitude: detail.longitude ?? '',
            address: detail.locationAddress ?? '',
          }
        : undefined,
    address: text(detail.address),
    yyzz: pictures(1),
    sfz: pictures(2),
    qt: pictures(3),
    htfj: pictures(4),
    spjyxkz: detail.spjyxkz ? [detail.spjyxkz] : [],
    sfykc: flagOf(isYes(detail.stockFlag)),
    kssj: detail.beginTime?.split(' ')[0] || starts.kssj,
    jssj: detail.endTime?.split(' ')[0] || starts.jssj,
    jszq: text(detail.jszq) || starts.jszq,
    sxf: text(detail.sxf) || starts.sxf,
    ...shown,
    dkqc: text(detail.dkqc),
    yhmc: text(detail.yhmc),
    // What their fields take out must not count as typed.
    yhzh: accountNumber(detail.yhzh),
    lhh: accountNumber(detail.lhh),
    members: (detail.merchantRys ?? []).map(({ id, name, tel }) => ({ ccno: id, name, tel })),
    recruiters:
      detail.peopleName && detail.peopleId
        ? [
            {
              name: detail.peopleName,
              ccno: detail.peopleId,
              tel: detail.peopleTel,
              attractRyId: detail.attractRyId,
            },
          ]
        : [],
    locations: detail.locations ?? undefined,
    stored: { fee: text(detail.hzfsz), discount: text(detail.discount), shown },
  }
}

/** What was typed and is stored by now in other figures, such as 3 as 0.03, stays as it was typed. */
export function asTyped(found: MerchantForm, form: MerchantForm): MerchantForm {
  const isSameFee = found.hzflx === form.hzflx && isSameFigure(found.hzfsz, feeOf(form))
  const isSameDiscount = found.discount === discountShown(discountOf(form))
  return {
    ...found,
    ...(form.hzfsz && isSameFee && { hzfsz: form.hzfsz }),
    ...(form.discount && isSameDiscount && { discount: form.discount }),
  }
}

/** The signed-in user as recruiting staff. */
export const selfInfo = async () =>
  (await storeCalls.get<Person | null>('/merchant/selfInfo')).data ?? undefined

/** Whose phone number it is; a service may refuse one that nobody has. */
export async function ownerOf(tel: string) {
  const ask = () => storeCalls.get<Person | null>('/merchant/telInfo', { tel })
  try {
    return (await patiently(ask)).data
  } catch (problem) {
    if (!refusalOf(problem)) throw problem
    tell(problem)
    return null
  }
}
