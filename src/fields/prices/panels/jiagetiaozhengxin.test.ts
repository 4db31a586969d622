import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('a unit price keeps its point while it is typed', async () => {
  const screen = await openScreen('jiagetiaozhengxin', { as: 'supplier' })
  const field = [...screen.root.querySelectorAll('label')]
    .find(label => label.textContent?.includes('结算单价'))!
    .querySelector('input')!
  // Cleared from the end, and typed on.
  for (const text of ['1.8', '1.', '1.5']) {
    field.value = text
    field.dispatchEvent(new Event('input', { bubbles: true }))
    await screen.settle()
    expect(field.value).toBe(text)
  }
  expect(screen.text).toContain('保存（1）')
})
