/*
 * Follows changed addresses from the unchecked tab to the checked one, both as a panel and as a
 * page of its own. The assertions read the requests that were sent, as status and search word
 * decide what the list shows.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { topPage } from '@/common/navigation'

const panel = 'ziliaobiangen'
const page = '/pages/ziliaobiangen/ziliaobiangen'

test.each([panel, page])('%s lists what is unchecked first', async name => {
  const screen = await openScreen(name, { as: 'sales' })
  expect(screen.sentTo('addressupdaterecord/selectrecord')).toEqual([
    { keyWord: '', status: '30292' },
  ])
  await screen.tap('KH4001')
  expect(topPage.value).toMatchObject({
    address: '/pages/ziliaobiangen/detail',
    query: { htid: '4001' },
  })
})

test('a checked change moves to the other tab, and the search stays', async () => {
  const screen = await openScreen(panel, { as: 'sales' })
  await screen.type('搜索名称或编号搜索', 'KH4001')
  await screen.tap('搜索')
  // The question is first declined, which must send nothing, and then confirmed for the same row.
  await screen.tap('核对', 1)
  expect(screen.text).toContain('是否确认已核对')
  await screen.tap('取消')
  expect(screen.sentTo('addressupdaterecord/hedui')).toEqual([])
  await screen.tap('核对', 1)
  await screen.tap('确定')
  expect(screen.sentTo('addressupdaterecord/hedui')).toEqual([{ recordId: '7005' }])
  expect(screen.text).toContain('操作成功')
  await screen.tap('已核对 4')
  // Only the status differs from the first tab; the search word goes along with the new request.
  expect(screen.sentTo('addressupdaterecord/selectrecord').at(-1)).toEqual({
    keyWord: 'KH4001',
    status: '30293',
  })
})
