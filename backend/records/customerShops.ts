/** Where a member's goods go: a shop, or a private address. */
export interface CustomerShop {
  /** The contract, by which every service knows the shop. */
  htid: number
  dprid: number
  kind: '企业地址' | '个人地址'
  dpmc: string
  lxr: string
  lxdh: string
  gender: string
  shdz: string
  jd: number | ''
  wd: number | ''
  shenid: number | ''
  shiid: number | ''
  xid: number | ''
  cfwz: string
  pssj: string
  zdmj: string
  mtz: string
}

/** The member sees the shop in the list of their own; one of these is current. */
export interface Binding {
  id: number
  memberId: number
  htid: number
  current: boolean
}

const place = { shenid: 430000, shiid: 430100 } as const

export const demoCustomerShops = (): CustomerShop[] => [
  {
    ...place,
    htid: 4001,
    dprid: 7001,
    kind: '企业地址',
    dpmc: '湘味小馆(麓谷店)',
    lxr: '刘姐',
    lxdh: '13800000001',
    gender: '',
    shdz: '岳麓区麓谷大道 27 号 湘味小馆(麓谷店)',
    jd: 112.881,
    wd: 28.212,
    xid: 430104,
    cfwz: '后门冷柜',
    pssj: 'AM:09:00-12:00',
    zdmj: '麓谷大道加油站旁边的巷子进来，第二个铁门',
    mtz: '🏮',
  },
  {
    ...place,
    htid: 4011,
    dprid: 7011,
    kind: '企业地址',
    dpmc: '湘味小馆(五一店)',
    lxr: '刘勇',
    lxdh: '13800001101',
    gender: '',
    shdz: '天心区黄兴中路 88 号 负一楼 B12',
    jd: 112.9765,
    wd: 28.1948,
    xid: 430103,
    cfwz: '厨房',
    pssj: 'PM:13:00-18:00',
    zdmj: '货梯在东侧，报店名放行',
    mtz: '',
  },
  {
    ...place,
    htid: 4012,
    dprid: 7012,
    kind: '个人地址',
    dpmc: '陈静',
    lxr: '陈静',
    lxdh: '13800000002',
    gender: '708',
    shdz: '开福区林语路 88 号 河畔花园 3 栋 1204',
    jd: 112.9836,
    wd: 28.2041,
    xid: 430105,
    cfwz: '门口鞋柜',
    pssj: '1',
    zdmj: '',
    mtz: '',
  },
  {
    ...place,
    htid: 4013,
    dprid: 7013,
    kind: '企业地址',
    dpmc: '老街牛肉粉(洞井店)',
    lxr: '周师傅',
    lxdh: '13900004013',
    gender: '',
    shdz: '雨花区洞井路 45 号',
    jd: 113.0162,
    wd: 28.1018,
    xid: 430106,
    cfwz: '门口',
    pssj: 'AM:09:00-12:00',
    zdmj: '',
    mtz: '',
  },
]

export const demoBindings = (): Binding[] => [
  { id: 801, memberId: 1001, htid: 4001, current: true },
  { id: 802, memberId: 1001, htid: 4011, current: false },
  { id: 803, memberId: 1001, htid: 4012, current: false },
  { id: 804, memberId: 1002, htid: 4012, current: true },
  { id: 805, memberId: 1009, htid: 4011, current: true },
  { id: 806, memberId: 1009, htid: 4013, current: false },
]
