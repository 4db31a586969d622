import { allScreens, menuLine } from '../tools/vite/screenNames'
import type { AccountName } from './records/accounts'

interface MenuEntry {
  /** The panel's name. */
  component: string
  title: string
  group: string
  accounts: AccountName[]
  field: string
}

/** What people do all day comes first; a section can stand before the rest of its group. */
const order = `采购 自助店/收银 自助店 商品/货架 商品 价格 订单 补货 调拨 仓库 标签 配送/司机
  配送/调度 配送 售后 客户 商户 商户汇总 活动 推广 财务 报表 组织 我的 平台设置`.split(/\s+/)
const rank = ({ group }: MenuEntry) => {
  const [name] = group.split('/') as [string]
  const place = order.indexOf(order.includes(group) ? group : name)
  return place < 0 ? order.length : place
}

const placeOf = ({ field, component }: MenuEntry) => `${field}/${component}`

/** What the panels say of themselves: `<menu title="…" group="…" accounts="sales manager" />`. */
export function panelMenus(): MenuEntry[] {
  const entries = [...allScreens()].flatMap(([claim, [file]]) => {
    const [, component] = /^panel (.+)/.exec(claim) ?? []
    if (!component) return []
    const attributes = menuLine(file!)?.matchAll(/(\w+)="([^"]*)"/g) ?? []
    const {
      title,
      group = '其他',
      accounts = '',
    } = Object.fromEntries([...attributes].map(([, name, value]) => [name, value]))
    const field = file!.split('/')[0]!
    if (!title) return []
    return { component, title, group, accounts: accounts.split(' ') as AccountName[], field }
  })
  return entries.sort(
    (one, other) => rank(one) - rank(other) || (placeOf(one) < placeOf(other) ? -1 : 1),
  )
}
