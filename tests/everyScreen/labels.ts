import type { OpenedScreen } from '../screen'
import { texts } from '../texts'
import { shown } from './open'

/** What stands beside a label that ends so. */
const KINDS: [label: RegExp, value: RegExp][] = [
  [/(电话|手机号码?|联系方式)$/, /\d{7}/],
  [/(?<!自动收货)(时间|日期)$/, /\d(个?月|[-:.日天点时])/],
  // Money has two decimals, quantities only those that they need.
  [/(价|额|(?<!续)费|工资|应[付收]|实[付收])$/, /\d\.\d\d(?![斤件份天种%])|元/],
  [/(数|销量|库存)$/, /^[−+]?[\d,]+(\.(\d|\d{3}))?(\D|$)/],
  [/数量$/, /^[−+]?\d/],
  [/(名称|姓名|人|商户|商品|产品)$/, /^(?!.*(\d{7}|\d[-:]\d)).*\p{L}/u],
  [/(地址|住址)$/, /\p{L}/u],
  [/(编码|编号|单号)$/, /\d/],
]
/** Stands there until something is known, chosen or left. */
const NOTHING = /^(—|示例|选择时间|请输入|填写|自动计算|已售完|有库存无库存|考核.*|入库)?$/

const read = (element?: Element | null) => {
  const input = element?.querySelector<HTMLInputElement>('input, textarea')
  return input ? input.value : element ? texts(element).join('') : ''
}

/** Each label with what stands beside it. */
function labelled(screen: OpenedScreen) {
  const pairs = texts(screen.root).flatMap(text =>
    [...text.matchAll(/(\p{Script=Han}+)：([^\s，。；]+)/gu)].map(([, ...pair]) => pair),
  )
  for (const table of shown(screen, 'table')) {
    const titles = [...table.querySelectorAll('thead tr:not(.groups) th')].map(read)
    for (const { children } of table.querySelectorAll('tbody tr'))
      pairs.push(...[...children].map((cell, place) => [titles[place] ?? '', read(cell)]))
  }
  for (const value of shown(screen, 'dt + dd'))
    pairs.push([read(value.previousElementSibling), read(value)])
  for (const value of shown(screen, '.van-cell__title + .van-cell__value'))
    pairs.push([read(value.previousElementSibling), read(value)])
  return pairs.map(pair => pair.map(text => text.replace(/\s|：$|:$|\(元\)$/g, '')))
}

/** Headings of rows that name nothing: in none of those that look alike stands a word, a day or an order's number. */
function nameless(screen: OpenedScreen) {
  const alike = new Map<string, string[]>()
  for (const name of shown(screen, '.name:not(.price)')) {
    const kind = `${name.tagName} in ${name.parentElement!.className}`
    alike.set(kind, [...(alike.get(kind) ?? []), read(name)])
  }
  return [...alike.values()].filter(
    names => names.some(Boolean) && !names.some(name => /\p{L}|\*|\d[-/:]\d|\d{12}/u.test(name)),
  )
}

/** Labels beside which stands something of another kind: 电话 with a name, 单价 with a quantity. */
export const mislabelled = (screen: OpenedScreen) => [
  ...nameless(screen).map(names => `names: ${names.join()}`),
  ...labelled(screen)
    .filter(([label, value]) => {
      const [, expected] = KINDS.find(([ending]) => ending.test(label!)) ?? []
      return expected && !NOTHING.test(value!) && !expected.test(value!)
    })
    .map(pair => pair.join(': ')),
]
