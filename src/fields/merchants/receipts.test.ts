/*
 * Checks the layout of a printed receipt and the sizes that are written into its goods. The small
 * builder `order` makes a receipt from names and a remark, `receiptLabel` turns it into texts with
 * x and y, and the tests look those up by column or by content. `withSizes` runs before
 * `receiptLabel` where an order's lines have to tell sizes or refunds apart.
 */
import { expect, test } from 'vitest'
import { receiptLabel, withSizes } from './receipts'

const order = (names: string[], notes: string) =>
  receiptLabel({
    smallTicket: {
      orderProductList: names.map(productName => ({ productName, num: 2, unit: '份' })),
      payTime: '2026-12-23 10:05:00',
      productNum: names.length * 2,
    },
    orderMenu: { sort: 3, orderNo: '88', expectDate: '2026-12-24', expectTime: '12:00', notes },
  })
/**
 * Finds the y of the first text that matches exactly, or undefined where none does.
 */
const heightOf = (label: ReturnType<typeof receiptLabel>, text: string) =>
  label.texts.find(one => one[4] === text)?.[1]

test('the foot of a receipt moves down with its lines', () => {
  const label = order(['土豆', '小炒黄牛肉配手工米粉', '青菜'], '不要辣')
  // Two goods beyond the first add 10 each to 115; the remark ends far above that.
  expect(label.size).toEqual([60, 135])
  expect(heightOf(label, '青菜')).toBe(510)
  expect(heightOf(label, '合计')).toBe(630)
  // Ten characters fill the first row, and the quantity stands between the two.
  expect(label.texts.filter(([x]) => x === 350).map(([, y]) => y)).toEqual([350, 445, 510, 630])
  expect(heightOf(label, '预计到店时间:12-2412:00')).toBe(230)
})

test('a name of two full rows leaves the quantity readable', () => {
  // 26 characters fill both rows, so the quantity stays at 350 and the second row starts at 375.
  // Put between them, at 365, it would run into that row.
  const name = '到店自提湘西土家风味手工腊肉炒蒜苗双人套餐含米饭两份'
  const { texts } = order([name], '')
  const [, quantityY] = texts.find(([x]) => x === 350)!
  const [, rowY] = texts.find(([, , , , text]) => text === name.slice(10, 26))!
  expect(quantityY + 24).toBeLessThanOrEqual(rowY)
})

test('a long remark is printed to its end, on the label', () => {
  // 156 characters make 13 rows of up to 12, from 520 to 880. The label grows from 115 to 116 for
  // them, which is 928 dots.
  const notes = '请把所有的菜都切好再送过来'.repeat(12)
  const { size, texts } = order(['土豆'], notes)
  const rows = texts.filter(([x]) => x === 100)
  expect(rows.map(([, , , , text]) => text).join('')).toBe(notes)
  expect(rows.at(-1)![1] + 24).toBeLessThan(size[1] * 8)
})

test('two sizes of one goods are told apart on the receipt', () => {
  const water = { productName: '山泉水', num: 1, unit: '桶' }
  const receipt = withSizes({ smallTicket: { orderProductList: [water, water] } }, [
    { ...water, norms: '1桶' },
    { ...water, norms: '5桶' },
  ])
  // Each line of the order is used up by one product, so equal goods get different sizes. 1桶 is
  // what the unit says already and changes nothing.
  expect(receipt.smallTicket?.orderProductList).toEqual([
    water,
    { productName: '山泉水 5桶', num: 1, unit: '份' },
  ])

  // The small one was cancelled: the receipt must not send it in place of the large one.
  const left = withSizes({ smallTicket: { orderProductList: [water] } }, [
    { ...water, norms: '1桶', status: '已退款' },
    { ...water, norms: '5桶' },
  ])
  expect(left.smallTicket?.orderProductList).toMatchObject([{ productName: '山泉水 5桶' }])

  // Where the receipt lists what was cancelled, too, nobody may pack it.
  const gone = withSizes({ smallTicket: { orderProductList: [water, water], productNum: 2 } }, [
    { ...water, norms: '5桶', status: '已退款' },
    { ...water, norms: '1桶' },
  ])
  expect(gone.smallTicket).toEqual({
    orderProductList: [water, { productName: '山泉水 5桶', num: '已退款', unit: '' }],
    productNum: 1,
  })

  // Of 33 characters 23 are kept, which leaves room for the space and the size within 26.
  const long = { ...water, productName: '家庭装天然弱碱性山泉水'.repeat(3) }
  const cut = withSizes({ smallTicket: { orderProductList: [long] } }, [{ ...long, norms: '5桶' }])
  expect(receiptLabel(cut).texts.some(([, , , , text]) => String(text).endsWith(' 5桶'))).toBe(true)
})

test('an order that lacks names and days is printed all the same', () => {
  const lines = [{ productName: null, num: 2 }]
  const orderMenu = { orderNo: '88', expectDate: null, expectTime: null, notes: null }
  const smallTicket = { orderProductList: lines, payTime: null }
  expect(heightOf(receiptLabel({ smallTicket, orderMenu }), '订单号:88')).toBe(200)
})

test('who brings an order reads where to, below its remark', () => {
  const to = '湖南省长沙市开福区林语路88号 陈静 13800000002'
  // The remark has 13 characters and so takes two rows, which moves the address down by 60.
  const orderMenu = {
    orderNo: '88',
    expectDate: '',
    expectTime: '',
    notes: '放在门卫那里就可以了，谢谢',
  }
  const label = receiptLabel({ orderMenu }, '商家联', to)
  const rows = label.texts.filter(([x, y]) => x === 100 && y >= heightOf(label, '送到:')!)
  expect(rows.map(([, , , , text]) => text).join('')).toBe(to)
  expect(heightOf(label, '送到:')).toBe(heightOf(label, '备注:')! + 60)
  expect(label.texts.some(([, , , , text]) => String(text).includes('到店时间'))).toBe(false)
})
