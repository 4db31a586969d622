import { computed, type Ref, ref } from 'vue'
import { type GoodsItem, type GoodsSpec, goodsOrders, type Mode, specsOf } from '@/fields/ordering'

/** By the prices that are shown: folded up, a row shows its first size. */
const ordersBy = (unitPrice: (spec: GoodsSpec) => number) =>
  goodsOrders(row => Number(unitPrice(specsOf(row)[0]!)) || 0)
const orders = {
  生鲜: ordersBy(({ ydvipmx, ydvip }) => ydvipmx ?? ydvip),
  餐馆买菜: ordersBy(
    ({ supplierPriceDetail, supplierPrice }) => supplierPriceDetail ?? supplierPrice,
  ),
}
const kinds = ['精选', '普通', '通货']
/** Some services write the grade behind the name. */
const isOfKind = ({ djname, mcname }: GoodsItem, kind: string | number) =>
  djname ? djname === kind : String(mcname).endsWith(` ${kind}`)
const sizeOf = ({ smdw }: GoodsSpec) => (['件', '箱'].includes(smdw) ? '大规格' : '小规格')
const sizes = ['小规格', '大规格']

/** Sorts a shop's goods and narrows them down here, since its service sends all of a class at once. */
export function useGoodsChoices(rows: () => GoodsItem[], mode: () => Mode = () => '生鲜') {
  const chosen: Ref<Record<string, string | number>> = ref({ order: '', kind: '', size: '' })
  const fits = (row: GoodsItem) =>
    (!chosen.value.kind || isOfKind(row, chosen.value.kind)) &&
    (!chosen.value.size || specsOf(row).some(spec => sizeOf(spec) === chosen.value.size))
  /** A row that is folded up sells its first size: it has to be one that was asked for. */
  const byChoice = (row: GoodsItem) => {
    const isOther = (spec: GoodsSpec) => Number(sizeOf(spec) !== chosen.value.size)
    return { ...row, list: [...row.list].sort((one, other) => isOther(one) - isOther(other)) }
  }
  const shown = computed(() => {
    const order = orders[mode()][chosen.value.order!]
    const found = rows().filter(fits)
    const sold = chosen.value.size ? found.map(byChoice) : found
    return order ? sold.sort(order) : sold
  })

  const option = (text: string, value = text) => ({ text, value })
  const filter = (name: string, title: string, all: string, texts: string[]) => ({
    name,
    title: String(chosen.value[name] || title),
    options: [option(all, ''), ...texts.map(text => option(text))],
  })
  /** Only what tells these goods apart. */
  const filters = computed(() => {
    const specs = rows().flatMap(specsOf)
    const grades = kinds.filter(kind => rows().some(row => isOfKind(row, kind)))
    const packs = sizes.filter(size => specs.some(spec => sizeOf(spec) === size))
    return [
      filter('order', '排序', '默认', Object.keys(orders.生鲜)),
      ...(grades.length > 1 || chosen.value.kind ? [filter('kind', '品级', '全部', grades)] : []),
      ...(packs.length > 1 || chosen.value.size ? [filter('size', '规格', '全部', packs)] : []),
    ]
  })
  return { chosen, shown, filters }
}
