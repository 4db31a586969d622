import type { AccountName } from './records/accounts'

const panels = import.meta.glob('../src/fields/*/panels/*.vue', {
  query: '?raw',
  import: 'default',
}) as Record<string, () => Promise<string>>

interface MenuEntry {
  /** The panel's name. */
  component: string
  title: string
  group: string
  accounts: AccountName[]
}

/** What people do all day comes first; a section can stand before the rest of its group. */
const order = `采购 自助店/收银 自助店 商品/货架 商品 价格 订单 补货 调拨 仓库 标签 配送/司机
  配送/调度 配送 售后 客户 商户 商户汇总 活动 推广 财务 报表 组织 我的 平台设置`.split(/\s+/)
const rank = ({ group }: MenuEntry) => {
  const [name] = group.split('/') as [string]
  const place = order.indexOf(order.includes(group) ? group : name)
  return place < 0 ? order.length : place
}

/** What the panels say of themselves: `<menu title="…" group="…" accounts="sales manager" />`. */
export async function panelMenus(): Promise<MenuEntry[]> {
  const entries = Object.entries(panels).map(async ([file, read]) => {
    const [, attributes = ''] = /^<menu\s([^>]*)\/>/m.exec(await read()) ?? []
    const {
      title,
      group = '其他',
      accounts = '',
    } = Object.fromEntries(
      [...attributes.matchAll(/(\w+)="([^"]*)"/g)].map(([, name, value]) => [name, value]),
    )
    const component = file.slice(file.lastIndexOf('/') + 1, -'.vue'.length)
    return { component, title, group, accounts: accounts.split(' ') as AccountName[] }
  })
  return (await Promise.all(entries))
    .filter(entry => entry.title)
    .sort((one, other) => rank(one) - rank(other))
}
