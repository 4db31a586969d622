import { sum } from '@/common/amount'
import type { Label, LabelText } from '@/common/labels/label'

/** What the service sends for the receipts of an order. */
export interface MerchantReceipt {
  smallTicket?: {
    orderProductList?: Product[] | null
    payTime?: string | null
    productNum?: number | string
  } | null
  orderMenu?: {
    /** The order's place among those of the day. */
    sort?: number | string
    orderNo?: string
    expectDate?: string | null
    expectTime?: string | null
    notes?: string | null
  } | null
}

/** As many signs of a name have room in its two rows. */
const ROOM = 26

interface OrderedLine {
  productName: string
  num: number | string
  norms?: string
  status?: string
}
/** What the status of a line says once its buyer has the money back. */
export const REFUNDED = '已退款'

interface Product {
  productName?: string | null
  num: number | string
  unit?: string
}
/** The service counts portions, whatever their size: five buckets that are sold as one would read 1桶. */
function withSize(product: Product, norms?: string): Product {
  const { productName, num, unit = '' } = product
  if (!norms || norms === `1${unit}`) return product
  // What a long name loses must not be the size.
  const name = Array.from(productName ?? '').slice(0, ROOM - 1 - norms.length)
  return { num, unit: '份', productName: `${name.join('')} ${norms}` }
}

/** The receipt as the lines of its order tell more of it. */
export function withSizes(receipt: MerchantReceipt, lines: OrderedLine[]): MerchantReceipt {
  // Those that were cancelled come last: the receipt may leave them out, and another size must not read like theirs.
  const isRefunded = ({ status }: OrderedLine) => Number(status === REFUNDED)
  const open = [...lines].sort((one, other) => isRefunded(one) - isRefunded(other))
  const orderProductList = receipt.smallTicket?.orderProductList?.map(product => {
    const place = open.findIndex(
      ({ productName, num }) =>
        productName === product.productName && Number(num) === Number(product.num),
    )
    const line = place < 0 ? undefined : open.splice(place, 1)[0]
    const sized = withSize(product, line?.norms)
    // Nobody may pack or cook what is listed all the same.
    return line?.status === REFUNDED ? { ...sized, num: REFUNDED, unit: '' } : sized
  })
  const smallTicket = { ...receipt.smallTicket, orderProductList }
  // Whoever packs counts by the sum: it must not hold what was cancelled.
  if (orderProductList?.some(({ num }) => num === REFUNDED))
    smallTicket.productNum = sum(orderProductList.map(({ num }) => num))
  return { ...receipt, smallTicket }
}

const RULE = '—'.repeat(66)
const DOTS = 8

/** The list of an order's goods, as long as its remark needs, and `to` whom somebody brings them. */
export function receiptLabel(receipt: MerchantReceipt, title = '清单', to = ''): Label {
  const smallTicket = receipt.smallTicket ?? {}
  const orderMenu = receipt.orderMenu ?? {}
  const products = smallTicket.orderProductList ?? []
  const line = (x: number, y: number, text: string): LabelText => [x, y, 1, 1, text]
  /** Without the year. */
  const day = (text?: string | null) => (text ?? '').slice(5)
  const more = Math.max(0, products.length - 1)
  const foot = 95 * more

  const goods = products.flatMap(({ productName, num, unit }, place) => {
    const y = 350 + 80 * place
    const name = Array.from(productName ?? '')
    // Between two rows, unless the second one is so long that it would run into the quantity.
    const isBetween = name.length >= 10 && name.length <= 24
    return [
      line(10, y, `${place + 1}、`),
      line(60, y, name.slice(0, 10).join('')),
      line(10, y + 25, name.slice(10, ROOM).join('')),
      line(350, isBetween ? y + 15 : y, `${num ?? ''}${unit ?? ''}`),
    ]
  })
  let end = 520 + foot
  const block = (name: string, text: string) => {
    const rows = text.match(/.{1,12}/gsu) ?? ['']
    const start = end
    end += 30 * rows.length
    return [line(10, start, name), ...rows.map((row, place) => line(100, start + 30 * place, row))]
  }
  const tail = [...block('备注:', orderMenu.notes ?? ''), ...(to ? block('送到:', to) : [])]
  const expected = `${day(orderMenu.expectDate)}${orderMenu.expectTime ?? ''}`
  return {
    size: [60, Math.max(115 + 10 * more, Math.ceil(end / DOTS) + 2)],
    texts: [
      [140, 70, 2, 2, title],
      line(0, 140, RULE),
      line(10, 170, `今日到店第 ${orderMenu.sort ?? ''} 单`),
      line(10, 200, `订单号:${orderMenu.orderNo ?? ''}`),
      line(10, 230, to ? expected && `送达时间:${expected}` : `预计到店时间:${expected}`),
      line(10, 260, `接单时间:${day(smallTicket.payTime)}`),
      line(0, 290, RULE),
      ...goods,
      line(0, 400 + foot, RULE),
      line(10, 440 + foot, '合计'),
      line(350, 440 + foot, `${smallTicket.productNum ?? ''}份`),
      line(0, 490 + foot, RULE),
      ...tail,
    ],
  }
}
