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
  return (await Promise.all(entries)).filter(entry => entry.title)
}
