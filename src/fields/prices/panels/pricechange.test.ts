import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('typed prices outlast a refusal elsewhere, and count as typed until they are saved', async () => {
  const screen = await openScreen('pricechange', {
    as: 'supplier',
    answer: (response, path) =>
      path.endsWith('/dostate') ? Response.json({ code: 500, msg: '库存不够' }) : response,
  })
  await screen.type('不变', '2.5')
  await screen.tap('下架', 2)
  expect(screen.text).toContain('库存不够')
  expect(screen.root.querySelector<HTMLInputElement>('.inputs input')!.value).toBe('2.5')
  await screen.tap('保存（1）')
  await screen.tap('确定')
  expect(screen.text).not.toContain('保存（')
})
