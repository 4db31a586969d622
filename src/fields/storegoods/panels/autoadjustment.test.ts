/*
 * Changes a store's prices in the backend while the screen is open, and checks that saving goes by
 * what stands there then. `one` is the backend's own row: writing to it plays a colleague, reading
 * it shows what was saved.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { storeGoodsOf } from '../../../../backend/records/storeGoods'

test("a store's new member price leaves the original one as a colleague has set it, and asks for its own", async () => {
  const screen = await openScreen('autoadjustment')
  // Looks for a spec whose second field, the original price, is filled in: the test needs one to
  // overwrite.
  const [section] = [...screen.root.querySelectorAll('.card section')].filter(
    one => one.querySelectorAll('input')[1]!.value !== '',
  )
  const [member, original] = section!.querySelectorAll('input')
  const name = section!.closest('.card')!.querySelector('h3')!.textContent
  const spec = section!.querySelector('b')!.textContent
  const one = storeGoodsOf(screen.backend).all.find(
    goods => goods.storeId === 6001 && goods.name === name && goods.spec === spec,
  )!
  expect(Number(original!.value)).toBeGreaterThan(0)
  one.original = 777
  member!.value = '3'
  member!.dispatchEvent(new Event('input'))
  // A label would still say the old price.
  await screen.tap(section!.querySelector('button')!)
  expect(screen.text).toContain('新价格还没有保存')
  await screen.tap([...section!.querySelectorAll('button')].at(-1)!)
  await screen.tap('确定')
  // The 777 was not typed; it has to be read just before saving.
  expect(screen.sentTo('shopprice/doTiaoJia')).toMatchObject([{ yuanjia: 777 }])
  expect(one.original).toBe(777)

  one.member = 888
  member!.value = '4'
  member!.dispatchEvent(new Event('input'))
  await screen.tap([...section!.querySelectorAll('button')].at(-1)!)
  expect(screen.text).toMatch(/注意：会员价 888.00元 → \S+元\s.*仍改为 4 吗/)
  await screen.tap('取消')
  expect(one.member).toBe(888)

  // Nobody should pay more for being a member.
  one.original = 1
  // The 4 is still typed, and the original price of 1 is now below it.
  await screen.tap([...section!.querySelectorAll('button')].at(-1)!)
  expect(screen.text).toContain('高于原价 1.00元')
})
