/*
 * Checks that two merchants of one name are told apart by number, in the list and in the dialog.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('of two branches that are called like their company the right one gets its classes', async () => {
  const screen = await openScreen('shanghuguanli', {
    data: {
      'large_category_setting/merchant/list': [
        { gysid: 2301, gysmc: '橘洲水站', dl: '' },
        { gysid: 2302, gysmc: '橘洲水站', dl: '' },
      ],
    },
  })
  expect(screen.text).toContain('橘洲水站 编号 2301')
  // Position 1 is the second row, hence 2302.
  await screen.tap('操作', 1)
  expect(screen.text).toContain('修改大类 橘洲水站 编号 2302')
})
