import { panelMenus } from '../../menus'
import { type Platform, refuse } from '../../platform'
import type { AccountName, Member } from '../../records/accounts'

interface FunctionNode {
  id: string
  name: string
  component: string
  iconName: string
  children: FunctionNode[]
}

const node = (id: string, name: string, component = '', children: FunctionNode[] = []) => ({
  id,
  name,
  component,
  iconName: component && (icons.find(([words]) => words.test(name))?.[1] ?? 'apps-o'),
  children,
})

const icons: [RegExp, string][] = [
  [/审核|核对|确认/, 'passed'],
  [/报表|统计|汇总|分析/, 'bar-chart-o'],
  [/订单|清单|记录/, 'orders-o'],
  [/打印|标签/, 'printer'],
  [/配送|发车|司机/, 'logistics'],
  [/地址|位置|地图|停靠/, 'location-o'],
  [/价|费|结算|收银/, 'balance-o'],
  [/设置|参数/, 'setting-o'],
  [/广告|弹窗|活动/, 'volume-o'],
  [/申请|添加|新增/, 'add-o'],
  [/会员|客户|人员|员工/, 'friends-o'],
  [/商户|店/, 'shop-o'],
  [/货|商品|库存/, 'goods-collect-o'],
  [/售后|客服/, 'service-o'],
]

/** Functions that are pages of their own. */
const pages = [
  node('p1', '我的订单', 'myOrders'),
  node('p2', '购物车', 'jinhuodan'),
  node('p3', '店铺资料', 'xiugaixinxi'),
  node('p4', '收货地址', 'xiugaixinxiNew'),
  node('p5', '售后服务', 'shouhoufuwu'),
]

/** The menu of an account: groups, their sections, the functions. "仓库/盘点" names both levels. */
async function menuOf(account: AccountName) {
  const groups = new Map<string, FunctionNode>()
  const under = (nodes: FunctionNode[], id: string, name: string) => {
    const found = nodes.find(other => other.name === name)
    if (found) return found
    nodes.push(node(id, name))
    return nodes.at(-1)!
  }
  for (const { component, title, group, accounts } of await panelMenus()) {
    if (!accounts.includes(account)) continue
    const [name = '', section] = group.split('/')
    if (!groups.has(name)) groups.set(name, node(`g-${name}`, name))
    const parent = groups.get(name)!.children
    const home = section ? under(parent, `s-${group}`, section).children : parent
    home.push(node(component, title, component))
  }
  return [...groups.values(), node('g-采购', '采购', '', pages)]
}

const leaves = (nodes: FunctionNode[]): FunctionNode[] =>
  nodes.flatMap(each => (each.children.length ? leaves(each.children) : [each]))

export default function functions(platform: Platform) {
  const menu = ({ memberId, account }: Member) => (memberId ? menuOf(account) : [])

  platform.on('member/menuList', async ({ member }) => menu(member))
  platform.on('member/menu/tree', async ({ member }) => menu(member))
  platform.on('member/menuDetail', async ({ data, member }) => {
    const groups = await menu(member)
    return groups.find(({ id }) => id === data.functionId)?.children ?? []
  })
  // Not those of the group that the tab opens with.
  platform.on('member/commonFunctions', async ({ member }) =>
    (await menu(member))
      .slice(1)
      .map(({ children }) => leaves(children)[0])
      .slice(0, 4),
  )
  platform.on('member/menuSearch', async ({ data, member }) => {
    if (!data.keyword) refuse('请输入服务功能名称')
    return leaves(await menu(member)).filter(({ name }) => name.includes(data.keyword))
  })

  const merchants = [
    { merchantId: 2001, merchant: '青禾蔬菜', industryId: 1, industryName: '生鲜' },
    { merchantId: 2002, merchant: '老周鲜肉铺', industryId: 1, industryName: '生鲜' },
    { merchantId: 2201, merchant: '湘味小馆', industryId: 2, industryName: '餐饮' },
    { merchantId: 2206, merchant: '邻里百货', industryId: 5, industryName: '百货' },
  ]
  const merchantsOf = ({ account }: Member) =>
    ['supplier', 'manager'].includes(account) ? merchants : []
  const merchant = (id: unknown) => merchants.find(({ merchantId }) => merchantId === Number(id))

  platform.on('business/switchMerchant', ({ member }) => merchantsOf(member))
  platform.on('business/selectInformation', ({ data }) => {
    const found = merchant(data.shId)
    return found ? [{ ...found, organizeId: 300 + found.merchantId }] : []
  })
  platform.on('member/merchantSaleData', ({ data }) =>
    merchant(data.merchantId) ? { todaySales: 3842.6, pendingOrders: 12, shortGoods: 3 } : null,
  )
  platform.on('storedealermanage/getmerchantbusinessreport', ({ data }) =>
    merchant(data.supplierId)
      ? [
          { name: '本月销售', value: '86,214.50' },
          { name: '本月订单', value: '412' },
          { name: '售后率', value: '0.7%' },
        ]
      : [],
  )
}
