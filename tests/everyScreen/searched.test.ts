import { expect, test } from 'vitest'
import { openScreen } from '../screen'

/** What is searched for may well stand under another tab, day or class: nobody is told that there is nothing. */
test.each([
  ['pandanchakan', 'manager'],
  ['merchantManage', 'manager'],
  ['transformpricechange', 'manager'],
  ['scanCodeverification', 'supplier'],
  ['/pages/findjob/jobtypes', 'supplier'],
] as const)('%s says that a search has found nothing', async (name, as) => {
  const { root, settle } = await openScreen(name, { as })
  const field = root.querySelector<HTMLInputElement>('[data-page]:not([inert]) [type=search]')!
  field.value = '没有这个名字'
  field.dispatchEvent(new Event('input', { bubbles: true }))
  field.dispatchEvent(new KeyboardEvent('keypress', { keyCode: 13, bubbles: true }))
  await settle()
  expect(root.querySelector('[data-page]:not([inert]) .state h2')!.textContent).toMatch('没有找到')
})
