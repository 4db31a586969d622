import { type Platform, refuse } from '../../platform'
import type { Member } from '../../records/accounts'
import { type FunctionNode, rightsOf } from '../../records/rights'

const leaves = (nodes: FunctionNode[]): FunctionNode[] =>
  nodes.flatMap(each => (each.children.length ? leaves(each.children) : [each]))

export default function functions(platform: Platform) {
  const menu = (member: Member) => (member.memberId ? rightsOf(platform).menuOf(member) : [])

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
    { merchantId: 2204, merchant: '春晖酒店', industryId: 3, industryName: '酒店' },
    { merchantId: 2205, merchant: '洁万家家政', industryId: 4, industryName: '家政' },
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
