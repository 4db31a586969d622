import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import * as place from '@/platform/place'

test('what is counted after an activity is written to the counted goods', async () => {
  const screen = await openScreen('huodongtuihuo')
  await screen.tap('选择小区活动')
  await screen.tap('河畔花园 社区活动')
  const left = () =>
    [...screen.root.querySelectorAll('article')].map(
      row => /剩余数量(\d+)/.exec(row.textContent!)![1],
    )
  const before = left()
  await screen.tap(screen.root.querySelectorAll('article')[1]!)
  for (const [count, problem] of [
    ['-1', '剩余数量不能小于0'],
    ['999', '剩余数量不能超过活动数量'],
    ['11', ''],
  ] as const) {
    await screen.type('剩余数量', count)
    await screen.tap('保存')
    expect(screen.text).toContain(problem)
  }
  expect(left()).toEqual([before[0], '11', ...before.slice(2)])
})

test('a range is deleted by its own row', async () => {
  const screen = await openScreen('xiaoqvhuodongshezhi')
  await screen.tap('删除', 1)
  await screen.tap('确定')
  const names = [...screen.root.querySelectorAll('article .name')].map(one => one.textContent)
  expect(names).toEqual(['河畔花园', '古汉新城'])
})

/** A colleague's call, past the screen. */
function send({ backend }: OpenedScreen, path: string) {
  const { token: authorization } = backend.grant(backend.member('manager'))
  return backend.fetch(new Request(`http://x/community/${path}`, { headers: { authorization } }))
}

test('what a colleague has counted meanwhile is replaced only after a question', async () => {
  const screen = await openScreen('huodongtuihuo')
  await screen.tap('选择小区活动')
  await screen.tap('河畔花园 社区活动')
  await screen.tap(screen.root.querySelectorAll('article')[1]!)
  const rows = await (await send(screen, 'tuikucp?hdid=1')).json()
  await send(screen, `updatesysl?id=${rows.data[1].id}&sysl=15&beizhu=`)
  await screen.type('剩余数量', '17')
  await screen.tap('保存')
  expect(screen.text).toContain('小白菜 5斤刚被改为 15，仍改为 17 吗？')
})

test('what a colleague has put back into stock is not put back again', async () => {
  const screen = await openScreen('huodongtuihuo')
  await screen.tap('选择小区活动')
  await screen.tap('河畔花园 社区活动')
  await send(screen, 'backinventory?id=1')
  await screen.tap('一键退货')
  expect(screen.text).toContain('这个活动已经退库')
  expect(screen.text).not.toContain('一键退货')
})

test('stock that was returned without an answer is told to be there', async () => {
  const screen = await openScreen('huodongtuihuo', {
    answer: (response, path) => (path.endsWith('backinventory') ? new Response('') : response),
  })
  await screen.tap('选择小区活动')
  await screen.tap('河畔花园 社区活动')
  await screen.tap('一键退货')
  await screen.tap('确定')
  expect(screen.text).toContain('这个活动已经退库')
})

test('a range keeps the place to which a colleague has moved it', async () => {
  const screen = await openScreen('xiaoqvhuodongshezhi')
  await screen.tap('修改', 1)
  await send(screen, 'worker/updateRange?communityId=9102&communityAddress=新地址')
  await screen.type('例如 500', '800')
  await screen.tap('保存')
  expect(screen.root.querySelectorAll('article')[1]!.textContent).toMatch(/范围 800.*新地址/)

  await screen.tap('修改', 1)
  await send(screen, 'worker/updateRange?communityId=9102&communityRange=600')
  await screen.type('例如 500', '1000')
  await screen.tap('保存')
  expect(screen.text).toContain('刚被改为 600，仍改为 1000 吗？')
})

test('a community that two move at once has the point of its address', async () => {
  const screen = await openScreen('xiaoqvhuodongshezhi')
  const ranges = async () => (await (await send(screen, 'worker/getRange')).json()).data
  const address = (await ranges())[1].communityAddress
  vi.spyOn(place, 'choosePlace').mockResolvedValue({ lon: 112.5, lat: 28.5, address })
  await screen.tap('修改', 1)
  await send(
    screen,
    'worker/updateRange?communityId=9102&communityAddress=新地址&longitude=113&latitude=29',
  )
  await screen.tap('位置')
  await screen.tap('保存')
  expect(screen.text).toContain(`刚被改为 新地址，仍改为 ${address} 吗？`)
  await screen.tap('确定')
  expect((await ranges())[1]).toMatchObject({ communityAddress: address, longitude: '112.5' })
})

test('a worker finds the orders of the second of two members who share a name', async () => {
  const members = [1, 2].map(id => ({ ccno: `VM10000${id}`, name: '陈静' }))
  const screen = await openScreen('shequhuodongshezhi', {
    data: { 'community/worker/member': members },
  })
  await screen.tap('下单时间升序')
  await screen.tap('陈静 编号 VM100002')
  expect(screen.sentTo('community/worker/orderList').at(-1)).toMatchObject({ ccno: 'VM100002' })
})
