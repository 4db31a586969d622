import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { storeCalls } from '@/common/requests'

interface Terms {
  mcid: number
  jdlx: number
  bili: number
}

test('a new ratio leaves the competitor as a colleague has chosen it meanwhile', async () => {
  const screen = await openScreen('fuWuBiLiSheZhe', { as: 'supplier' })
  const asked = screen.sentTo('business/productsetchanpin').at(-1)
  const second = async () =>
    (await storeCalls.form<Terms[]>('/business/productsetchanpin', asked)).data[1]!
  const { mcid } = await second()
  const input = screen.root.querySelectorAll('article')[1]!.querySelector('input')!
  input.value = '5'
  for (const event of ['input', 'blur']) input.dispatchEvent(new Event(event))
  await screen.settle()
  const colleague = { mcids: mcid, jdlxs: 20_041, ccfss: 1, bilis: 8 }
  await storeCalls.form('/business/productsetdo', colleague)
  await screen.tap('下架 13')
  await screen.tap('保存（1）')
  expect(await second()).toMatchObject({ jdlx: 20_041, bili: 5 })
})
