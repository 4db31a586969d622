import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { getStored } from '@/common/storage'

const page = '/pages/goodsshelves/addgoods'

test('ten boxes never become ten of another model; a restored form keeps its figure', async () => {
  const screen = await openScreen(page, { as: 'supplier' })
  const size = (root = screen.root) =>
    [...root.querySelectorAll('.van-cell')]
      .find(cell => cell.querySelector('.van-field__label')?.textContent === '规格')!
      .querySelector('input')!
  const choose = async (place: number) => {
    await screen.tap(
      [...screen.root.querySelectorAll('.van-cell')].find(
        cell => cell.querySelector('.van-field__label')?.textContent === '规格型号',
      )!,
    )
    const sheet = [...screen.root.querySelectorAll('.sheet')].find(
      one => one.getAttribute('aria-label') === '规格型号',
    )!
    await screen.tap(sheet.querySelectorAll('li')[place]!)
  }
  expect(size().disabled).toBe(true)
  await choose(1)
  await screen.tap('大规格')
  await screen.type('规格', '10')
  // It comes in 斤, and isn't weighed all the same.
  await choose(0)
  await screen.tap('不称重')
  await screen.type('规格', '10')
  const drafts = getStored('drafts')
  await choose(2)
  expect(size().value).toBe('')

  const again = await openScreen(page, { as: 'supplier', stored: { drafts } })
  await again.tap('继续填写')
  expect(size(again.root).value).toBe('10')
  const chosen = [...again.root.querySelectorAll('[role=radio][aria-checked=true]')]
  expect(chosen.map(one => one.textContent)).toContain('不称重')
})
