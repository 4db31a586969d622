import type { Amount } from '@/common/amount'
import { patiently } from '@/common/patiently'
import { isRefusal, storeCalls, tellBelow } from '@/common/requests'
import { toldApart } from '@/common/toldApart'

/** A customer's shop as the common pool knows it. */
export interface PoolCustomer {
  id: string | number
  htid: string
  dpmc: string
  /** What it is called, with its phone, or else its number, where others in the list are called the same. */
  title: string
  phone?: string | null
  status?: string | null
  /** On how many of the last seven days it ordered. */
  yzlxds?: Amount
  /** 0: no order today. */
  jrwxd?: Amount
  customerContactInfos?: CustomerNote[] | null
  /** It stays in sight though the list's filters leave it out by now. */
  isKept?: boolean
}

export interface CustomerNote {
  date: string
  time: string
  ryName: string
  remarkMessage: string
}

/** Notes something on a customer's shop for all sales staff to read. */
export const noteOn = (
  { htid, phone, dpmc }: Pick<PoolCustomer, 'htid' | 'phone' | 'dpmc'>,
  beizhu: string,
) =>
  // Whoever has left no phone number gets an empty one: the service wants the field.
  storeCalls.get(
    'drainage/addbeizhu',
    { beizhu, htid, phone: phone ?? '' },
    { once: `${dpmc ?? ''}的记录`, onceAs: `note ${htid}` },
  )

export const POOL = 0
export const MINE = 1
export const TAKEN = 2

/** How `drainage/qiang` moves customers. No document says what the other direction is called. */
export const TAKE = 2
export const GIVE_BACK = 1

export interface Option {
  id: string | number
  text: string
}
/** What narrows the pool down: several of its options, or `one`. */
export interface OptionGroup {
  key: string
  title: string
  one?: boolean
  options: Option[]
  chosen: (string | number)[]
}

const EVERYTHING = '全部'

/** 全部 stands alone, and for nothing chosen; a list that comes without it gets one. */
function optionGroup(
  { key, title, one }: Pick<OptionGroup, 'key' | 'title' | 'one'>,
  rows: Option[],
  first: number[],
): OptionGroup {
  const all = { id: '', text: EVERYTHING }
  const options = rows.some(({ text }) => text === EVERYTHING) ? rows : [all, ...rows]
  const chosen = first.flatMap(place => rows[place]?.id ?? [])
  return { key, title, one, options, chosen: chosen.length ? chosen : [everything(options)] }
}
const everything = (options: Option[]) => options.find(({ text }) => text === EVERYTHING)!.id

/** What a group leaves over, in words; nothing while it is everything. */
export const narrowedTo = ({ options, chosen }: OptionGroup) =>
  options
    .filter(({ id, text }) => text !== EVERYTHING && chosen.includes(id))
    .map(({ text }) => text)
    .join('、')

export function toggled({ one, options, chosen }: OptionGroup, id: Option['id']) {
  if (one) return [id]
  const all = everything(options)
  if (id === all) return [id]
  const next = chosen.includes(id)
    ? chosen.filter(other => other !== id)
    : [...chosen.filter(other => other !== all), id]
  return next.length ? next : [all]
}

type Row = Record<string, string | number>

interface Narrowing extends Pick<OptionGroup, 'key' | 'title' | 'one'> {
  path: string
  /** The fields of a row. */
  id: string
  text: string
  /** Which rows are chosen at first, by place. */
  first: number[]
}
const narrowings: Narrowing[] = [
  {
    key: 'khzt',
    title: '客户状态',
    path: 'selectCustomerStatus',
    id: 'id',
    text: 'dpLx',
    first: [1, 2, 4],
  },
  {
    key: 'region',
    title: '区域',
    path: 'county/list',
    id: 'county_id',
    text: 'county_name',
    first: [0],
  },
  {
    key: 'ryId',
    title: '业务员',
    path: 'selectRyNum',
    id: 'ryId',
    text: 'ryName',
    first: [],
  },
  {
    key: 'sfzl',
    title: '自行领券',
    path: 'getzxlq',
    id: 'id',
    text: 'name',
    first: [2],
    one: true,
  },
]

/** A refused list narrows nothing down, and says why; without an answer nobody knows what would be left out. */
export const loadOptionGroups = () =>
  Promise.all(
    narrowings.map(async ({ path, first, text, id, ...group }) => {
      const ask = () => storeCalls.post<Row[] | null>(`drainage/${path}`)
      const reply = await patiently(ask).catch(problem => {
        if (!isRefusal(problem)) throw problem
        tellBelow(problem)
      })
      const rows = (reply?.data ?? []).map(row => ({ id: row[id]!, text: String(row[text]) }))
      // Two of the sales staff may share a name.
      return optionGroup(group, toldApart(rows, 'text', 'id'), first)
    }),
  )

/** A coupon package as the pool sees it. */
export interface PoolPackage {
  tcid: string | number
  /** The record of those who are to get it. */
  tchzid: string | number
  套餐名称: string
  人数?: Amount
  /** How many of its customers nobody has taken yet. */
  未抢?: Amount
}

/** The pool's filters while none of them narrows it down. */
export const unfiltered = {
  kefuchi: '',
  khzt: '',
  nameOrNumber: '',
  region: '',
  ryId: '',
  jrwf: '-1',
  jtDdh: '-1',
  xdzt: '-1',
}

/** Every package whose customers answer the pool's filters: sums cover all of them. */
export async function poolPackages(query: Record<string, unknown> = {}) {
  const asked = { ...unfiltered, ...query, tcid: '', page: 1, pageSize: 100_000 }
  const { data } = await storeCalls.post<PoolPackage[] | null>('drainage/GetKhTClist', asked)
  // One with better coupons often has the name of the former one.
  return toldApart(data ?? [], '套餐名称', 'tcid')
}
