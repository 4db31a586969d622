import { panelMenus } from '../menus'
import { type Platform, refuse } from '../platform'
import { type AccountName, accountNames, type Member } from './accounts'

/** An entry of the services menu, or a right to one of the services' paths. */
export interface FunctionNode {
  id: string
  name: string
  component: string
  iconName: string
  parentId: string
  sort: number
  /** An event's path, written with ":". */
  code: string
  children: FunctionNode[]
}

/** A bundle of functions. */
export interface PermissionGroup {
  id: number
  name: string
  pid: number
  /** Whose functions it holds until somebody chooses others. */
  account?: AccountName
  functions?: Set<string>
}
export interface Role {
  c1: number
  roleName: string
  dictId: number
  groups: number[]
  members: number[]
}

export const businessTypes = [
  { id: 30101, name: '平台' },
  { id: 30102, name: '商户' },
]
const titles: Record<AccountName, [name: string, type: number]> = {
  restaurant: ['餐馆', 30102],
  member: ['会员', 30102],
  supplier: ['供应商', 30102],
  store: ['自助店店员', 30102],
  driver: ['司机', 30101],
  warehouse: ['仓库', 30101],
  sales: ['业务员', 30101],
  service: ['客服', 30101],
  manager: ['运营经理', 30101],
}

const icons: [RegExp, string][] = [
  [/购物车/, 'shopping-cart-o'],
  [/优惠券|红包/, 'coupon-o'],
  [/悬赏/, 'medal-o'],
  [/赠送|福利|礼包/, 'gift-o'],
  [/审核|核对|确认/, 'passed'],
  [/报表|统计|汇总|分析|数据/, 'bar-chart-o'],
  [/订单|清单|记录/, 'orders-o'],
  [/打印|标签/, 'printer'],
  [/配送|发车|司机|派单/, 'logistics'],
  [/地址|位置|地图|停靠/, 'location-o'],
  [/价|费|结算|收银/, 'balance-o'],
  [/设置|参数/, 'setting-o'],
  [/广告|弹窗|活动/, 'volume-o'],
  [/申请|添加|新增/, 'add-o'],
  [/会员|客户|人员|员工/, 'friends-o'],
  [/商户|店/, 'shop-o'],
  [/货|商品|库存/, 'goods-collect-o'],
  [/售后|客服/, 'service-o'],
  [/权限|角色/, 'shield-o'],
  [/企业|部门|成员/, 'cluster-o'],
  [/日清|打烊/, 'todo-list-o'],
  [/账单/, 'bill-o'],
  [/推广|分享/, 'share-o'],
]

/** For sections that hold more functions of one kind than there are signs for it. */
const others =
  'star-o clock-o photo-o search edit filter-o flag-o bookmark-o cart-o bag-o points records-o description-o notes-o label-o fire-o diamond-o certificate guide-o hot-o home-o apps-o'.split(
    ' ',
  )

export const functionNode = (
  id: string,
  name: string,
  component = '',
  more: Partial<FunctionNode> = {},
): FunctionNode => ({
  id,
  name,
  component,
  iconName: component && (icons.find(([words]) => words.test(name))?.[1] ?? 'apps-o'),
  parentId: '',
  sort: 0,
  code: '',
  children: [],
  ...more,
})

/** Functions that are pages of their own; every menu holds them. */
const purchase = functionNode('g-采购', '采购', '', {
  children: [
    functionNode('p1', '我的订单', 'myOrders'),
    functionNode('p2', '购物车', 'jinhuodan'),
    functionNode('p3', '店铺资料', 'xiugaixinxi'),
    functionNode('p4', '收货地址', 'xiugaixinxiNew'),
    functionNode('p5', '售后服务', 'shouhoufuwu'),
  ],
})

/** The role of everybody who has a merchant. */
const MERCHANT = 201 + accountNames.indexOf('supplier')

function makeRights(platform: Platform) {
  const firstOf = new Map<string, AccountName[]>()

  /** All functions: groups, their sections, the panels. "仓库/盘点" names both levels. */
  function readPanels() {
    const roots: FunctionNode[] = []
    const under = (siblings: FunctionNode[], parentId: string, id: string, name: string) => {
      const found = siblings.find(one => one.id === id)
      if (found) return found
      siblings.push(functionNode(id, name, '', { parentId, sort: siblings.length }))
      return siblings.at(-1)!
    }
    for (const { component, title, group, accounts } of panelMenus()) {
      const [name = '', section] = group.split('/')
      const root = under(roots, '', `g-${name}`, name)
      const home = section ? under(root.children, root.id, `s-${group}`, section) : root
      const place = { parentId: home.id, sort: home.children.length }
      const node = functionNode(component, title, component, place)
      // Signs tell functions apart: none comes twice in a section.
      const taken = new Set(home.children.map(({ iconName }) => iconName))
      if (taken.has(node.iconName)) {
        const fitting = icons.filter(([words]) => words.test(title))
        const signs = [...fitting, ...icons].map(([, sign]) => sign)
        signs.splice(fitting.length, 0, ...others)
        node.iconName = signs.find(sign => !taken.has(sign)) ?? 'apps-o'
      }
      home.children.push(node)
      firstOf.set(component, accounts)
    }
    return roots
  }
  let tree: FunctionNode[] | undefined
  const functions = () => {
    tree ??= readPanels()
    return tree
  }

  const groups: PermissionGroup[] = [
    ...businessTypes.map(({ name }, place) => ({ id: 101 + place, name: `${name}权限`, pid: 0 })),
    ...accountNames.map((account, place) => ({
      id: 111 + place,
      name: `${titles[account][0]}权限组`,
      pid: titles[account][1] - 30000,
      account,
    })),
  ]
  const roles: Role[] = accountNames.map((account, place) => ({
    c1: 201 + place,
    roleName: titles[account][0],
    dictId: titles[account][1],
    groups: [111 + place],
    members: [platform.member(account).memberId],
  }))

  const heldBy = (group: PermissionGroup) =>
    group.functions ??
    new Set(
      [...firstOf].flatMap(([id, accounts]) =>
        group.account && accounts.includes(group.account) ? [id] : [],
      ),
    )
  const rights = {
    functions,
    groups,
    roles,
    heldBy,
    group: (id: unknown) =>
      groups.find(group => group.id === Number(id)) ?? refuse('没有这个权限组'),
    role: (id: unknown) => roles.find(({ c1 }) => c1 === Number(id)) ?? refuse('没有这个角色'),

    /** What a member finds in the services menu, by the groups of their roles. */
    async menuOf({ memberId, gysId, customerFlag }: Member) {
      const roots = await functions()
      const granted = new Set(
        roles
          .filter(({ members, c1 }) => members.includes(memberId) || (gysId && c1 === MERCHANT))
          .flatMap(role => role.groups)
          .flatMap(id => [...heldBy(rights.group(id))]),
      )
      const isGranted = ({ id, children }: FunctionNode): boolean =>
        granted.has(id) || children.some(isGranted)
      // Events below a panel are rights, and no entries of their own.
      const allowed = (nodes: FunctionNode[]): FunctionNode[] =>
        nodes.flatMap(node => {
          const children = allowed(node.children)
          const isEntry = children.length || (node.component && isGranted(node))
          return isEntry ? [{ ...node, children }] : []
        })
      const menu = allowed(roots)
      const own = menu.find(({ id }) => id === purchase.id)
      if (!own) return customerFlag === 100 ? [purchase, ...menu] : [...menu, purchase]
      own.children.push(...purchase.children)
      return menu
    },
  }
  return rights
}

/** Who may do what: functions in groups, groups in roles, roles of members. */
export const rightsOf = (platform: Platform) => platform.keep(makeRights)
