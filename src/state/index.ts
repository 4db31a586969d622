import { shallowReactive, shallowReadonly } from 'vue'

type Id = string | number
// biome-ignore lint/suspicious/noExplicitAny: a record as its service sent it; the panels that hand it over know it.
type Row = any

/**
 * What panels hand to one another: a panel commits a value and switches, the next one reads it when
 * it is created. Nothing outlives the run.
 */
const start = () => ({
  // The panel that each container shows.
  selectedComponent: '',
  selectedComponent2: '',
  selectedComponent4: '',

  /** Who is signed in, and for whom they act, as this window knows it: other windows write to the same storage. */
  acting: undefined as { ccno: string; own: Id; chosen?: Id; name?: string } | undefined,

  /** The last known position: longitude "|" latitude. */
  latOrlongitude: '',

  // Merchants, goods and shelves
  jygysid: '' as Id,
  huojiaindexId: '' as Id,
  huojiashezhiobj: {} as Row,
  kucunmxid: '' as Id,

  // Delivery
  smfhid: '' as Id,
  smfhname: '',
  /** Where they were chosen: the departures, or those with short goods. */
  smfhpanel: 'facheindex',
  shzt: '' as Id,
  psState: '' as Id,
  saomaopeisid: '' as Id,
  saomaopeisname: '',
  qshshid: '' as Id,
  shqhid: '' as Row,
  /** Where it was chosen: the list, or the map. */
  shqhpanel: 'shouhouquhuiindex',
  detailidd: '' as Id,
  selectnum: '' as Id,
  paidanck: '' as Row,
  xqdataList1: [] as Row,
  xqdataList2: [] as Row,

  // Warehouse and labels
  gettoukuangsj: {} as Row,
  detailobj: {} as Row,
  jihuajiluId: '' as Id,
  jihuajiluCity: '',
  jihuajiluTime: '',
  jihuajiluRuku: {} as Row,
  dybtnstate: '' as Id,
  gcidetaild: '' as Row,

  // Sales, campaigns, after-sales and reports
  lbrid: '' as Id,
  lbneironghead: {} as Row,
  xsbtnshow: '' as Id,
  xsdetailid: '' as Id,
  xshtid: '' as Id,
  shouhouxqobj: {} as Row,
  ddplanId: '' as Id,
  xdmxobj: {} as Row,
})

type State = ReturnType<typeof start>

/** Which field each mutation sets. */
const fields = {
  SET_SELECTED_COMPONENT: 'selectedComponent',
  SET_SELECTED_COMPONENT2: 'selectedComponent2',
  SET_SELECTED_COMPONENT4: 'selectedComponent4',
  getLatOrlongitude: 'latOrlongitude',
  getjyshid: 'jygysid',
  getsmfhid: 'smfhid',
  getshzt: 'shzt',
  psState: 'psState',
  getsaomaopeisid: 'saomaopeisid',
  getshid: 'qshshid',
  getshqhid: 'shqhid',
  getdetailId: 'detailidd',
  getselectnum: 'selectnum',
  getpaidanck: 'paidanck',
  fuzhidata1: 'xqdataList1',
  fuzhidata2: 'xqdataList2',
  gettoukuangSj: 'gettoukuangsj',
  getdybtnstate: 'dybtnstate',
  getgcidetaild: 'gcidetaild',
  getlbrid: 'lbrid',
  getlbneironghead: 'lbneironghead',
  getxsbtnshow: 'xsbtnshow',
  getxshtid: 'xshtid',
  getxuansId: 'xsdetailid',
} satisfies Record<string, keyof State>

const writable = shallowReactive(start())

export const state: Readonly<State> = shallowReadonly(writable)

/** A mutation, or a value's own name. */
export type Mutation = keyof typeof fields | keyof State
type Value<M extends Mutation> = State[M extends keyof typeof fields
  ? (typeof fields)[M]
  : M extends keyof State
    ? M
    : never]

/** The only way to change the store. */
export function commit<M extends Mutation>(mutation: M, value: Value<M>) {
  const field = mutation in fields ? fields[mutation as keyof typeof fields] : mutation
  writable[field as keyof State] = value as never
}

/** Back to the values of a fresh start. */
export const resetStore = () => Object.assign(writable, start())
