import { openScreen } from '@tests/screen'
import { expect, onTestFinished, test, vi } from 'vitest'
import { pageStack } from '@/common/navigation'
import { getStored } from '@/common/storage'
import { type Candidate, chosenFirst, planRefusal } from './goodsPlans'

test.each([
  [[], '请至少勾选一条数据'],
  [['1.5'], '退货数量不能为小数'],
  [['0'], '退货数量不能小于1'],
  [['2', ''], false],
])('returning %j: %j', (quantities, refusal) => {
  expect(
    planRefusal(
      quantities.map(thNum => ({ thNum })),
      '退货数量',
    ),
  ).toBe(refusal)
})

test('goods chosen elsewhere stand ticked on top and go back with a time and a note', async () => {
  const page = '/pages/shanghu/ZengKu/diaohuijihua'
  const screen = await openScreen(page, { as: 'supplier', query: { idlist: '10003,10005' } })
  const [first, second, third] = [...screen.root.querySelectorAll('.card')]
  expect([first, second, third].map(card => card!.querySelector('[aria-checked=true]'))).toEqual([
    expect.anything(),
    expect.anything(),
    null,
  ])
  await screen.tap('提交')
  await screen.tap('确定')
  expect(screen.text).toContain('请填写完整信息')
  expect(screen.sentTo('plan/insertRecallPlan')).toEqual([])
  for (const [place, quantity] of ['2', '3'].entries()) {
    const field = screen.root.querySelectorAll<HTMLInputElement>('.card input')[place]!
    field.value = quantity
    field.dispatchEvent(new Event('input'))
  }
  await screen.type('备注', '快过期')
  await screen.tap('选择取货时间')
  await screen.tap('下一步')
  await screen.tap('确认')
  await screen.tap('确定')
  expect(screen.sentTo('plan/insertRecallPlan')).toMatchObject([
    { cpIds: '10005,10003', nums: '2,3' },
  ])
})

test('a search keeps what was ticked and typed before it', async () => {
  const screen = await openScreen('/pages/shanghu/ZengKu/diaohuijihua', { as: 'supplier' })
  const fields = () => [...screen.root.querySelectorAll<HTMLInputElement>('.card input')]
  const fill = (field: HTMLInputElement, quantity: string) => {
    field.dispatchEvent(new FocusEvent('focus'))
    field.value = quantity
    field.dispatchEvent(new Event('input'))
  }
  expect(screen.root.querySelectorAll('.card')[1]!.textContent).toContain('小白菜')
  // The same list has come once more by itself.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 120_000 })
  onTestFinished(() => void vi.useRealTimers())
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  fill(fields()[1]!, '4')
  await screen.type('输入商品名称搜索', '菜心')
  await screen.tap('搜索')
  fill(fields()[1]!, '7')
  await screen.settle()
  expect(fields().map(({ value }) => value)).toEqual(['4', '7', '', ''])
  expect(screen.text).toMatch(/小白菜.*已选 2 种/)
})

test('what is typed for a plan stands there after a look at other pages, and not twice', async () => {
  const screen = await openScreen('/pages/shanghu/ZengKu/ZengKuIndex', { as: 'supplier' })
  await screen.type('送货数量', '4')
  for (const page of ['同行价', '售卖计划', '增库']) await screen.tap(page)
  expect(screen.root.querySelector<HTMLInputElement>('.card input')?.value).toBe('4')
  expect(pageStack.pages).toHaveLength(1)
})

test('what is left of a plan that got no answer is not planned again unasked', async () => {
  const page = '/pages/shanghu/ZengKu/diaohuijihua'
  const screen = await openScreen(page, { as: 'supplier' })
  const fields = () => [...screen.root.querySelectorAll<HTMLInputElement>('.card input')]
  const fill = (field: HTMLInputElement, quantity: string) => {
    field.dispatchEvent(new FocusEvent('focus'))
    field.value = quantity
    field.dispatchEvent(new Event('input'))
  }
  fill(fields()[0]!, '4')
  fill(fields()[1]!, '')
  await screen.tap('提交')
  const names = [...screen.root.querySelectorAll('.card h3')].map(one => one.textContent)
  expect(screen.text).toContain(`没有填退货数量：${names[1]}`)
  fill(fields()[1]!, '5')
  await screen.type('备注', '快过期')
  await screen.tap('选择取货时间')
  await screen.tap('下一步')
  await screen.tap('确认')
  screen.network.down = true
  await screen.tap('确定')
  screen.network.down = false
  await screen.tap(screen.root.querySelector('.card [role=checkbox]')!)
  await screen.tap('确定')
  expect(screen.text).toContain(`上次没有收到“${names[1]} 10斤的调回计划”的结果`)
  expect(screen.sentTo('plan/insertRecallPlan')).toHaveLength(1)
  await screen.tap('再来一次')
  // The next one begins with the same words.
  await screen.tap(screen.root.querySelector('.card [role=checkbox]')!)
  await screen.tap('提交')
  expect(screen.root.querySelector('textarea')!.value).toBe('快过期')
  // So does its time, which has passed by the next day.
  fill(fields()[0]!, '6')
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 86_400_000 })
  onTestFinished(() => void vi.useRealTimers())
  const { length } = screen.sentTo('plan/insertRecallPlan')
  await screen.tap('确定')
  expect(screen.text).toContain('取货时间已过，请重新选择')
  expect(screen.sentTo('plan/insertRecallPlan')).toHaveLength(length)
})

test('a word that is only typed narrows nothing down; the next plan has no time that is over', async () => {
  const screen = await openScreen('/pages/shanghu/ZengKu/diaohuijihua', { as: 'supplier' })
  const before = screen.root.querySelectorAll('.card').length
  await screen.tap(screen.root.querySelectorAll('.card [role=checkbox]')[1]!)
  await screen.tap('提交')
  await screen.tap('选择取货时间')
  for (const tap of ['下一步', '确认']) await screen.tap(tap)
  expect(screen.text).not.toContain('选择取货时间')
  await screen.tap(screen.root.querySelector('[aria-label=关闭]')!)
  await screen.tap('提交')
  expect(screen.text).not.toContain('选择取货时间')
  await screen.tap(screen.root.querySelector('[aria-label=关闭]')!)

  await screen.tap(screen.root.querySelectorAll('.card [role=checkbox]')[0]!)
  await screen.type('输入商品名称搜索', '菜心')
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 120_000 })
  onTestFinished(() => void vi.useRealTimers())
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  expect(screen.root.querySelectorAll('.card')).toHaveLength(before)
  await screen.tap(screen.root.querySelectorAll('.card [role=checkbox]')[1]!)
  await screen.tap('提交')
  expect(screen.text).toContain('选择取货时间')
})

test('a list that is read again keeps what was ticked and typed, and what was given up', () => {
  const goods = [1, 2, 3].map(mcid => ({ mcid }) as Candidate)
  const shown = chosenFirst(goods, ['3'])
  expect(shown.map(({ mcid }) => mcid)).toEqual([3, 1, 2])
  shown[0]!.checked = false
  Object.assign(shown[2]!, { checked: true, thNum: '4' })
  expect(chosenFirst(goods, ['3'], new Map(shown.map(row => [row.mcid, row])))).toMatchObject([
    { mcid: 2, checked: true, thNum: '4' },
    { mcid: 1, checked: false },
    { mcid: 3, checked: false },
  ])
})

test('a plan is gone on with after the app was closed; one that nobody has begun asks nothing', async () => {
  const open = () =>
    openScreen('/pages/shanghu/ZengKu/diaohuijihua', {
      as: 'supplier',
      stored: { drafts: getStored('drafts') },
    })
  await open()
  let screen = await open()
  expect(screen.text).not.toContain('继续填写')
  const field = screen.root.querySelectorAll<HTMLInputElement>('.card input')[1]!
  field.dispatchEvent(new FocusEvent('focus'))
  field.value = '4'
  field.dispatchEvent(new Event('input'))
  await screen.settle()
  screen.network.down = true
  await screen.tap('搜索')
  expect(screen.text).toContain('已选 1 种')
  screen = await open()
  await screen.tap('继续填写')
  expect(screen.root.querySelectorAll<HTMLInputElement>('.card input')[1]!.value).toBe('4')
  expect(screen.text).toContain('已选 1 种')
})
