/*
 * Opens the panel on which a supplier keeps goods from a customer, and checks that the chosen
 * customer holds from one goods to the next and that entries which look alike can be told apart.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('after goods are kept from a customer, the next ones are still about the same', async () => {
  const screen = await openScreen('LaHeiKeHu', { as: 'supplier' })
  await screen.tap('辣妹子家常菜')
  for (const place of [2, 3]) {
    await screen.tap('拉黑', place)
    expect(screen.text).toContain('确定不再向辣妹子家常菜出售')
    await screen.tap('确定')
  }
  const [first, second] = screen.sentTo('business/BlockOperate')
  expect(second.htId).toBe(first.htId)
  expect(second.cpId).not.toBe(first.cpId)
})

test('branches of one name and one phone are told apart, and so are two grades of one goods', async () => {
  const branch = { dpmc: '湘味小馆', sjh: '13900001002' }
  const screen = await openScreen('LaHeiKeHu', {
    as: 'supplier',
    data: {
      'business/SelectBlock': [4001, 4002].map(htId => ({ ...branch, htId })),
      'business/SelectBlockByHtID': [11, 12].map(cpId => ({ cpId, cpname: '银耳' })),
    },
  })
  // The last four digits of the phone, 1002, are the same for both branches, so the number of the
  // customer is added.
  await screen.tap('湘味小馆 1002 编号 4002')
  await screen.tap('拉黑', 1)
  expect(screen.text).toContain('确定不再向湘味小馆 1002 编号 4002出售银耳 编号 12吗')
})
