/*
 * Opens a report with two merchants of one name and follows the choice into the request.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('of two merchants of one name the right one is chosen for a report', async () => {
  const screen = await openScreen('/pages/tydshxshuizongtowe/tydshxshuizongtowe', {
    data: {
      MerchantList: [
        { shid: 2301, shjc: '橘洲水站', shmc: '橘洲水站' },
        { shid: 2302, shjc: '橘洲水站', shmc: '橘洲水站' },
      ],
    },
  })
  await screen.tap('选择商户')
  // The names are equal, so only the number in the label tells the two apart. It is sent as text,
  // though listed as a number.
  await screen.tap('橘洲水站 编号 2302')
  await screen.tap('查询')
  expect(screen.sentTo('queryTotalSales_MerchantCollect').at(-1)).toMatchObject({ shid: '2302' })
})
