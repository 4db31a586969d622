import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { relaunch } from '@/common/navigation'
import { reportCalls } from '@/common/requests'
import { receivingsOf, TO_RECEIVE } from '../../../backend/records/receivings'
import { storeGoodsOf } from '../../../backend/records/storeGoods'

const all = (screen: OpenedScreen, selector: string) => [
  ...screen.root.querySelectorAll(`[data-page]:not([inert]) ${selector}`),
]
const texts = (screen: OpenedScreen, selector: string) =>
  all(screen, selector).map(one => one.textContent!.trim())
async function show(screen: OpenedScreen, component: string) {
  await relaunch('/pages/jinhuodan/yemian', { componentDetail: { component, name: component } })
  await screen.settle()
}

test('what is bought for the stores is priced goods by goods, and of the deliveries one is confirmed', async () => {
  const screen = await openScreen('shoppinglist')
  const [, second] = texts(screen, 'article b')
  await screen.type(`${second}采购数量`, '21')
  await screen.type(`${second}采购价`, '63.5')
  await screen.tap('选择商户')
  await screen.tap('老周鲜肉铺')
  await screen.tap('开始采购')
  await screen.tap('确定')
  await screen.tap('已完成 3')
  const bought = ['采购数量', '采购价'].map(
    label => screen.root.querySelector<HTMLInputElement>(`[aria-label=${second}${label}]`)!,
  )
  expect(bought.map(({ value, disabled }) => [value, disabled])).toEqual([
    ['21', true],
    ['63.5', true],
  ])

  await show(screen, 'laihuoqueren')
  const [first, confirmed, third] = texts(screen, 'article b')
  await screen.tap(confirmed!)
  await screen.tap('确认来货')
  await screen.tap('确定')
  expect(texts(screen, 'article b')).toEqual([first, third])
  await screen.tap('已确认 1')
  expect(texts(screen, 'article b')).toEqual([confirmed])
  await screen.tap('异常汇总')
  expect(screen.sentTo('offline/confirm/abnormalSummary')).toMatchObject([{ date: '2026-12-22' }])
})

test('what a colleague has confirmed meanwhile is no longer offered', async () => {
  const screen = await openScreen('laihuoqueren', { as: 'warehouse' })
  await screen.tap(all(screen, 'article button')[0]!)
  const [{ orderId }] = screen.sentTo('offline/confirm/orderDetail')
  await reportCalls.post('offline/confirm/confirmOrder', { orderId })
  await screen.tap('确认来货')
  await screen.tap('确定')
  expect(screen.text).toContain('已经确认过了')
  expect(screen.text).not.toContain('确认来货')
})

test('a store receives two goods, puts one of them on its shelf and counts another', async () => {
  const screen = await openScreen('tiyandianshouhuo', { as: 'store' })
  const [, second, third] = texts(screen, 'article h3 b').map(text => text.split('·')[1]!)
  for (const place of [1, 2]) await screen.tap(all(screen, 'article .van-checkbox')[place]!)
  await screen.tap('提交收货')
  await screen.tap('确定')
  await relaunch('/pages/shangpinchenlie/shangpinchenlie', { tiyandianid: 6001 })
  await screen.settle()
  expect(texts(screen, 'article b').sort()).toEqual([second, third].sort())
  const displayed = texts(screen, 'article b')[1]!
  await screen.tap('完成', 1)
  const done = all(screen, 'article').filter(one => one.textContent!.includes('已陈列'))
  expect(done.map(one => one.querySelector('b')!.textContent)).toEqual([displayed])

  await show(screen, 'dianjinxiaocun')
  const sizes = storeGoodsOf(screen.backend)
    .at(6001)
    .filter(({ name }) => name === '盛湘丝苗米')
  const before = sizes.map(({ stock }) => stock)
  await screen.type('盛湘丝苗米箱', '2')
  await screen.type('盛湘丝苗米件', '3')
  await screen.tap('保存', 1)
  expect(screen.sentTo('offline/inventory/updateStreamRecord')).toEqual([
    { n000115Id: sizes[2]!.n000069, notes: '', receiveNum: 24, inventoryNum: 27 },
  ])
  expect(sizes.map(({ stock }) => stock)).toEqual([...before.slice(0, 2), 27])
})

test('how much more than ordered a store takes in is what is set for the goods, in percent, too', async () => {
  const screen = await openScreen('tiyandianshouhuo', { as: 'store' })
  const line = receivingsOf(screen.backend)
    .lines()
    .find(({ line, state }) => line.num === 2.5 && state === TO_RECEIVE)!
  const { goods } = line
  const settings = '/experienceshopreceivingset'
  await reportCalls.post(`${settings}/save1`, [{ cphtId: goods.cphtid, duo: '20' }])
  await reportCalls.post(`${settings}/setszlx`, { lx: 30011, szlx: 2 })
  await show(screen, 'tiyandianshouhuo')
  await screen.type(`${goods.name}实收`, '3.1')
  expect(screen.text).toContain('不能大于补货数')
  await screen.type(`${goods.name}实收`, '3')
  expect(line.received).toBe(3)
})
