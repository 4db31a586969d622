/*
 * Opens a screen with one group in its answer and checks the row drawn for it.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('rows that are components of their own take the focus of keys', async () => {
  const screen = await openScreen('/pages/xiaoxi2/xiaoxixinban', {
    as: 'store',
    data: {
      'message/pullGroupMessageList': [{ groupId: 1, groupName: '鲜鱼铺' }],
    },
  })
  const row = screen.root.querySelector('article')
  expect(row?.textContent).toContain('鲜鱼铺')
  // Components get `link` even without buttons inside.
  expect(row).toMatchObject({ tabIndex: 0, role: 'link' })
})
