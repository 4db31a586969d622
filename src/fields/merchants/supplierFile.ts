import { accountNumber } from '@/common/accountField'
import { patiently } from '@/common/patiently'
import { storeCalls, tellBelow } from '@/common/requests'
import { spaced } from '@/common/spaced'
import { toldApart } from '@/common/toldApart'
import { agreed, merchantDetail, picturesOfKind, shareOf } from './record'
import { regionOf } from './region'

/** What staff keep about a supplier, as the form holds it. */
export interface SupplierFile {
  gysmc: string
  shjc: string
  lxr: string
  lxrdh: string
  sssc: string
  address: string
  province_id: string | number
  city_id: string | number
  county_id: string | number
  hyid: string | number
  big_type_id: string | number
  fzr: string | number
  gyslxid: string
  platform_ids: string
  sfykc: string
  jgsdq: string
  hzflx: string
  hzfsz: string
  sfbh: string
  gzdIsJs: string
  zydIsJs: string
  jszq: string
  kssj: string
  jssj: string
  sxf: string
  yhmc: string
  yhzh: string
  dkqc: string
  lhh: string
}
export interface Choice {
  id: string | number
  name: string
}
/**
 * What is chosen from lists of the service: their paths, what their rows' fields begin with, and what narrows them
 * down.
 */
export const lists = {
  hyid: { title: '行业', path: 'industrylist', row: 'city', by: [] },
  big_type_id: { title: '大类', path: 'big_type/list', row: 'big_type', by: ['city_id', 'hyid'] },
  fzr: { title: '负责人', path: 'attract_investment_user/list', row: 'user', by: [] },
  platform_ids: { title: '平台', path: 'platform/list', row: 'platform', by: [] },
  smallTypes: { title: '小类', path: 'small_type/list', row: 'small_type', by: ['big_type_id'] },
  warehouses: { title: '仓库', path: 'warehouse/list', row: 'warehouse', by: ['province_id'] },
} as const
export type List = keyof typeof lists

export async function choicesOf(list: List, file: SupplierFile): Promise<Choice[]> {
  const { path, row, by } = lists[list]
  const asked = Object.fromEntries(by.map(field => [field, file[field]]))
  // A list may be opened right after it has named what the file holds.
  const { data } = await patiently(() =>
    storeCalls.post<Record<string, string>[] | null>(`/merchant/base/${path}`, asked),
  )
  const choices = (data ?? []).map(one => ({ id: one[`${row}_id`]!, name: one[`${row}_name`]! }))
  return toldApart(choices, 'name', 'id')
}

/** Everything that one save sends belongs to one file. */
export interface LoadedFile {
  id?: string | number
  fields: SupplierFile
  /** What the chosen ids are called. */
  names: Partial<Record<List | 'region', string>>
  smallTypes: Choice[]
  warehouses: Choice[]
  yyzz: string[]
  sfz: string[]
  qt: string[]
  discount?: string
}

export const newFile = (): LoadedFile => ({
  fields: {
    gysmc: '',
    shjc: '',
    lxr: '',
    lxrdh: '',
    sssc: '',
    address: '',
    province_id: '',
    city_id: '',
    county_id: '',
    hyid: '',
    big_type_id: '',
    fzr: '',
    gyslxid: '2132',
    platform_ids: '',
    sfykc: '100',
    jgsdq: '2140',
    hzflx: '2134',
    hzfsz: '0.00',
    sfbh: '101',
    gzdIsJs: '101',
    zydIsJs: '101',
    jszq: '',
    kssj: '',
    jssj: '',
    sxf: '0.006',
    yhmc: '',
    yhzh: '',
    dkqc: '',
    lhh: '',
  },
  names: {},
  smallTypes: [],
  warehouses: [],
  yyzz: [],
  sfz: [],
  qt: [],
})

type Section = Record<string, unknown>
interface Detail {
  basic?: Section | null
  cooperation?: Section | null
  payment?: Section | null
  qualification?: { type: number | string; img: string }[] | null
}

/** The share of the price that members pay, whichever way the service writes it. */
function memberDiscount(stored: unknown) {
  const share = Number(shareOf(stored))
  return share ? share.toFixed(2) : ''
}

/** Whoever saves right after the search has it read again. */
async function detailOf(id: string | number) {
  const path = '/merchant/desktop/info/detail'
  return (await patiently(() => storeCalls.post<Detail | null>(path, { id }))).data
}

/** The suppliers of exactly this name, or else the first ten whose names hold it. */
export async function findSuppliers(key: string) {
  const all = { ht_end_time: '', ht_start_time: '', ht_status: '', purchase_type: '' }
  const { data: rows } = await storeCalls.post<{ id: number }[] | null>(
    '/merchant/desktop/info/list',
    { key, ...all, small_type: '', status: '', type: '' },
  )
  const found = await Promise.all(
    (rows ?? []).slice(0, 10).map(async ({ id }) => ({ id, detail: await detailOf(id) })),
  )
  // A branch is called like its company, and may come before it.
  const same = found.filter(({ detail }) => detail?.basic?.gysmc === key)
  return same.length ? same : found
}

/** `detail` is what is known of it already. */
export async function readFile(
  id: string | number,
  detail?: Detail | null,
): Promise<LoadedFile | undefined> {
  const [data, discount, merchant] = await Promise.all([
    detail ?? detailOf(id),
    storeCalls.get('/eating/vipPriceParamNew', { merchantId: id }).then(
      reply => memberDiscount(reply.data),
      () => '',
    ),
    // Its fee is saved with the rest: without it nothing may be.
    merchantDetail(id),
  ])
  if (!data || !merchant) return undefined
  const { basic = {}, cooperation = {}, payment = {}, qualification } = data
  const from = { ...cooperation, ...payment, ...basic } as Record<string, unknown>
  const file = newFile()
  const { fields } = file
  const read = (name: string) => (from[name] === undefined || from[name] === null ? '' : from[name])
  for (const name of Object.keys(fields) as (keyof SupplierFile)[])
    if (from[name] !== undefined && from[name] !== null) fields[name] = String(from[name])
  Object.assign(fields, {
    shjc: String(read('gysjc')),
    hyid: read('tradeId'),
    fzr: read('peopleId'),
    yhzh: accountNumber(from.yhzh),
    lhh: accountNumber(from.lhh),
    sxf: String(agreed(merchant.sxf, fields.sxf)),
    // Nobody says which platform it is on: whoever saves has to.
    platform_ids: '',
  })
  const nameOf = async (list: 'hyid' | 'big_type_id' | 'fzr') => {
    if (!fields[list]) return undefined
    const choices = await choicesOf(list, fields).catch(problem => {
      tellBelow(problem)
      return []
    })
    return choices.find(one => String(one.id) === String(fields[list]))?.name
  }
  const [hyid, big_type_id, fzr] = await Promise.all([
    nameOf('hyid'),
    nameOf('big_type_id'),
    nameOf('fzr'),
  ])
  const pictures = (kind: number) => picturesOfKind(qualification, kind)
  const list = (name: string, kind: string) =>
    ((from[name] ?? []) as Section[]).map(row => ({
      id: row[`${kind}_id`] as number,
      name: String(row[`${kind}_name`]),
    }))
  return {
    id,
    fields,
    names: { hyid, big_type_id, fzr, region: regionOf(merchant).name },
    smallTypes: list('small_type_list', 'small_type'),
    warehouses: list('warehouse_list', 'warehouse'),
    yyzz: pictures(1),
    sfz: pictures(2),
    qt: pictures(3),
    discount,
  }
}

const idsOf = (choices: Choice[]) => choices.map(({ id }) => id).join(',')

export function saveFile({ id, fields, smallTypes, warehouses, yyzz, sfz, qt }: LoadedFile) {
  const { shjc, lxrdh, address, province_id, city_id, county_id, hyid, ...same } = fields
  const shared = {
    ...same,
    small_type_ids: idsOf(smallTypes),
    warehouse_ids: idsOf(warehouses),
    yyzz: yyzz[0],
    sfz: sfz[0],
  }
  if (!id)
    return storeCalls.post(
      '/merchant/desktop/info/add',
      {
        ...shared,
        shjc,
        lxrdh,
        address,
        province_id,
        city_id,
        county_id,
        hyid,
        qt: qt[0],
      },
      { once: spaced(fields.gysmc, shjc) },
    )
  return storeCalls.post(
    '/merchant/desktop/997203',
    {
      ...shared,
      gysid: id,
      gysjc: shjc,
      lxdh: lxrdh,
      dzms: address,
      sheng: province_id,
      shi: city_id,
      qu: county_id,
      tradeId: hyid,
      jyxkz: qt[0],
      store: '',
    },
    // A procedure that has done nothing gives a reason.
    { success: ({ code, reason }) => Number(code) === 200 && !reason },
  )
}

/** What a file can't do without, in the order in which it is told. */
const needed = {
  gysmc: '请输入供应商全称',
  shjc: '请输入商城简称',
  lxr: '请输入联系人',
  lxrdh: '请输入联系电话',
  sssc: '请输入所属市场',
  address: '请输入地址描述',
  city_id: '请选择省市区',
  warehouses: '请选择仓库',
  big_type_id: '请选择大类',
  hyid: '请选择行业',
  smallTypes: '请选择小类',
  fzr: '请选择负责人',
  platform_ids: '请选择平台',
  jszq: '请输入结算周期',
  hzfsz: '请输入合作费数值',
  kssj: '请选择开始时间',
  jssj: '请选择结束时间',
  yyzz: '请上传营业执照',
  sfz: '请上传身份证',
  qt: '请上传其他文件',
}
export function fileChecks(file: () => LoadedFile) {
  const held = (): Record<string, unknown> => ({ ...file(), ...file().fields })
  // An empty list is an empty text, too.
  const checks = Object.entries(needed).map(([field, text]) => [
    field,
    () => !String(held()[field] ?? '') && text,
  ])
  return Object.fromEntries(checks) as Record<string, () => string | false>
}
