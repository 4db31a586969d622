/** One account for each kind of user; the name is what `--as` and the sign-in links take. */
export const accountNames = [
  'restaurant',
  'member',
  'supplier',
  'store',
  'driver',
  'warehouse',
  'sales',
  'service',
  'manager',
] as const
export type AccountName = (typeof accountNames)[number]

export interface Member {
  account: AccountName
  memberId: number
  ccno: string
  uname: string
  phone: string
  password: string
  avatarUrl: string
  /** 101 shows the services tab: staff and merchants, restaurants among them. */
  customerFlag: 100 | 101
  /** The member's own merchant, 0 without one. */
  gysId: number
  dpVipId: number
  /** Whether the member has a role of the platform's staff, once somebody has given or taken one. */
  employed?: boolean
}

const people: [AccountName, string, 100 | 101, number][] = [
  ['restaurant', '湘味小馆 刘姐', 101, 0],
  ['member', '陈静', 100, 0],
  ['supplier', '青禾蔬菜 周老板', 101, 2001],
  ['store', '河畔自助店 小吴', 101, 0],
  ['driver', '罗师傅', 101, 0],
  ['warehouse', '仓库 老谭', 101, 0],
  ['sales', '业务员 彭宇', 101, 0],
  ['service', '客服 唐敏', 101, 0],
  ['manager', '运营经理 何岚', 101, 0],
]

export const demoMembers = (): Member[] =>
  people.map(([account, uname, customerFlag, gysId], index) => ({
    account,
    memberId: 1001 + index,
    ccno: `VM${100001 + index}`,
    uname,
    phone: `1380000000${index + 1}`,
    password: '123456',
    avatarUrl: '',
    customerFlag,
    gysId,
    dpVipId: 5001 + index,
  }))

/** People of the platform: they look after everybody's orders, cases and files. */
export const isStaff = ({ account, memberId, employed }: Member) =>
  memberId > 0 && (employed ?? !['restaurant', 'member', 'supplier'].includes(account))

/** An anonymous device: each phone has a guest of its own. */
export const isGuest = ({ memberId }: Member) => memberId <= 0

/** Who an anonymous device is signed in as. */
export const guest: Member = {
  account: 'member',
  memberId: 0,
  ccno: '',
  uname: '',
  phone: '',
  password: '',
  avatarUrl: '',
  customerFlag: 100,
  gysId: 0,
  dpVipId: 0,
}
