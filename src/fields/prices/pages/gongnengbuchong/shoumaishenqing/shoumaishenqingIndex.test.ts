/*
 * Files applications for how goods are sold and for their least quantity, then checks the requests
 * and what the screen says afterwards. Choices are made per goods and have to outlast a change of
 * class, a slow reload and an answer that never came. One request carries many goods as lists
 * joined by commas, in which the same place in each list means the same goods. `answer` and `data`
 * bend single replies of the backend to bring about the awkward cases.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('a quantity with a comma moves no other one, and an application without an answer is filed once', async () => {
  let lost = true
  const screen = await openScreen('shoumaishenqingIndex', {
    as: 'supplier',
    answer(response, path) {
      // Loses the answer to the first application alone. The backend has already handled it by
      // then, so the application is filed although the screen sees a 502.
      if (!lost || path !== '/apply/submitSellApply') return response
      lost = false
      return new Response('', { status: 502 })
    },
  })
  const filed = () => screen.sentTo('apply/submitSellApply')
  const second = screen.root.querySelectorAll('article')[1]!
  const least = [...second.querySelectorAll('input.boxed')].at(-1) as HTMLInputElement
  async function submit(quantity: string) {
    least.value = quantity
    for (const event of ['input', 'blur']) least.dispatchEvent(new Event(event))
    await screen.tap('提交申请')
  }
  // A comma inside one quantity would shift those of all goods after it in the joined list, so it
  // is refused by the name of the goods and nothing is sent.
  await submit('1,5')
  expect(screen.text).toContain(`${second.querySelector('b')!.textContent}：请输入正确的数量`)
  await submit('15')
  await screen.tap('确定')
  expect(filed()).toMatchObject([{ lowSellNum: '15' }])
  await screen.tap('提交申请')
  await screen.tap('确定')
  // With the first outcome unknown, the screen offers to check first. Taking that offer must leave
  // the count of applications at one.
  await screen.tap('先核对')
  expect(filed()).toHaveLength(1)
})

test('what is chosen for one goods outlives a search, and is asked for that goods', async () => {
  const screen = await openScreen('shoumaishenqingIndex', { as: 'supplier' })
  const second = () => screen.root.querySelectorAll('article')[1]!
  await screen.tap(second().querySelector('button')!)
  await screen.tap('敞开卖')
  await screen.tap('根茎类')
  await screen.tap('叶菜类')
  expect(second().querySelector('button')!.textContent).toContain('敞开卖')
  await screen.tap('全选')
  await screen.tap('提交申请')
  await screen.tap('确定')
  const [{ way }] = screen.sentTo('apply/submitSellApply')
  // 1683 goes with 敞开卖 and stays at the second place after leaving the class and coming back; its
  // neighbours, ticked by 全选, carry 1684.
  expect(way.split(',').slice(0, 3)).toEqual(['1684', '1683', '1684'])
  // Nothing waits to be granted: the others are sold as before.
  expect(screen.text).not.toContain('已申请')
})

test('what is chosen in one class is applied for with the goods of the next one', async () => {
  const screen = await openScreen('shoumaishenqingIndex', { as: 'supplier' })
  async function sellOpenly() {
    const second = screen.root.querySelectorAll('article')[1]!
    await screen.tap(second.querySelector('button')!)
    await screen.tap('敞开卖')
    return second.querySelector('b')!.textContent
  }
  const first = await sellOpenly()
  await screen.tap('根茎类')
  const second = await sellOpenly()
  expect(screen.text).toContain('已选 2')
  await screen.tap('提交申请')
  // The first goods is in a class that isn't shown any more, so the question names it separately
  // before it is applied for.
  expect(screen.text).toContain(`提交2个商品的售卖方式申请?\n包括其他列表里的 ${first} 敞开卖`)
  await screen.tap('确定')
  const [{ cpmcId, way }] = screen.sentTo('apply/submitSellApply')
  const nameOf = (id: string) =>
    screen.backend.shop.goods.find(({ mcid }) => mcid === Number(id))!.name
  expect([cpmcId.split(',').map(nameOf), way]).toEqual([[first, second], '1683,1683'])
  expect(screen.text).toContain('已选 0')
})

test('a mode that is chosen while the list is still read again counts', async () => {
  let isFiled = false
  let isRead = false
  let arrive = () => {}
  const late = new Promise<void>(resolve => {
    arrive = resolve
  })
  const screen = await openScreen('shoumaishenqingIndex', {
    as: 'supplier',
    async answer(response, path) {
      isFiled ||= path === '/apply/submitSellApply'
      // True just for a read of the list that follows the application; the reads before it are not
      // held back.
      isRead = isFiled && path === '/apply/sellApplyDetail'
      if (isRead) await late
      return response
    },
  })
  const mode = (place: number) =>
    screen.root.querySelectorAll('article')[place]!.querySelector('button')!
  await screen.tap(mode(1))
  await screen.tap('敞开卖')
  await screen.tap('提交申请')
  // Not awaited here: the tap can't finish while the read is held, and `arrive()` comes further
  // down.
  const filing = screen.tap('确定')
  while (!isRead) await new Promise(resolve => setImmediate(resolve))
  // A plain click, since the screen can't settle yet. The mode is chosen in the dialog after the
  // list has arrived, and it must still count for the third goods.
  mode(2).click()
  arrive()
  await filing
  await screen.tap('指定数量')
  expect(mode(2).textContent).toContain('指定数量')
})

test('another quantity does not take back a mode that was applied for and is still to be granted', async () => {
  const screen = await openScreen('shoumaishenqingIndex', {
    as: 'supplier',
    data: { 'apply/submitSellApply': null },
  })
  const second = () => screen.root.querySelectorAll('article')[1]!
  await screen.tap(second().querySelector('button')!)
  await screen.tap('敞开卖')
  await screen.tap('提交申请')
  await screen.tap('确定')
  expect(second().textContent).toMatch(/现在:库存售卖.*已申请敞开卖/)
  const least = second().querySelector<HTMLInputElement>('input.boxed')!
  least.value = '15'
  least.dispatchEvent(new Event('input'))
  await screen.tap('提交申请')
  await screen.tap('确定')
  const [, { way, lowSellNum }] = screen.sentTo('apply/submitSellApply')
  // The second application was made for the quantity alone, yet it must repeat the mode applied
  // for. Sending the present one would withdraw the first application.
  expect([way, lowSellNum]).toEqual(['1683', '15'])
})
