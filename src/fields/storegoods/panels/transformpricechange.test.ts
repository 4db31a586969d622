import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { storeGoodsOf } from '../../../../backend/records/storeGoods'

test('a new member price leaves the original one as a colleague has set it', async () => {
  const screen = await openScreen('transformpricechange')
  const card = screen.root.querySelectorAll('.card')[1]!
  const title = card.querySelector('h3')!.textContent
  const sold = storeGoodsOf(screen.backend).all.filter(
    ({ name, spec, storeId }) => `${name} ${spec}` === title && storeId !== 6003,
  )
  async function saveMember(price: string) {
    const input = card.querySelector('input')!
    input.value = price
    input.dispatchEvent(new Event('input'))
    await screen.tap([...card.querySelectorAll('button')].at(-1)!)
    await screen.tap('确定')
  }
  // Where the stores differ, nobody knows which one is meant.
  sold[0]!.original = 66
  await saveMember('3')
  expect(screen.text).toContain('各店没有统一的原价')
  expect(screen.sentTo('business/updateShopPrice')).toEqual([])
  for (const one of sold) one.original = 77.77
  await saveMember('4')
  expect(sold.map(({ original }) => original)).toEqual(sold.map(() => 77.77))
  expect(sold[1]!.member).toBeGreaterThanOrEqual(4)
})
