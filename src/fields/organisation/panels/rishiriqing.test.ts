/*
 * Follows a working day on two screens: `rishiriqing` for a store and `caiwurishiriqing` for one
 * of the user's roles. Both read the day with `getstopproofingstarted`, and the counts are asked
 * for once a day has come. Tests change the backend's records or its answers between two steps,
 * then check the text and how often, and with which role or store, the service was asked. Time is
 * moved with screen.wait, and an `online` event makes a screen that has been left alone for a
 * minute load again.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { feedback } from '@/common/feedback'
import { topPage } from '@/common/navigation'
import { storeDaysOf } from '../../../../backend/records/storeDays'

test('a store’s day is started once, asked about and closed, and stays closed', async () => {
  const screen = await openScreen('rishiriqing', { as: 'store' })
  // The stores' sheet opens from the element `.store`, and tapping a name there switches to that
  // store.
  const goTo = async (store: string) => {
    await screen.tap(screen.root.querySelector('.store')!)
    await screen.tap(store)
  }
  await goTo('003--青禾联营店')
  expect(screen.text).toContain('已开工')
  await goTo('001--河畔自助店')
  expect(screen.text).toContain('未开工')
  await screen.tap('立即开工')
  await screen.tap('确定')
  expect(screen.text).toContain('已开工')
  expect(screen.text).not.toContain('立即开工')

  await screen.tap('请示领导')
  await screen.type('请输入备注', '还差一箱')
  await screen.tap('发送')
  expect(screen.sentTo('storemanager/initiateapproval')).toMatchObject([{ remark: '还差一箱' }])
  await screen.tap('打烊')
  await screen.tap('确定')
  expect(screen.text).toContain('已打烊')
  // Loads the day again, so 打烊 is shown to have reached the backend and not just the screen.
  await screen.tap('刷新')
  expect(screen.text).toContain('已打烊')
  // The array has to match in length, too: one start for the whole day, for 6001 and not for the
  // store visited first.
  expect(screen.sentTo('storemanager/startworking')).toMatchObject([{ storeId: '6001' }])

  await screen.tap('门店售后处理')
  expect(topPage.value).toMatchObject({
    address: '/pages/mendianshouhou/mendianshouhou',
    query: { tiyandianid: '6001' },
  })
})

test('a refused switch leaves the store, its tasks and what can be done with them', async () => {
  const screen = await openScreen('rishiriqing', { as: 'manager' })
  // A switch to another store would load its day. The number of readings before the refusal is
  // kept to show that none follows.
  const before = screen.sentTo('storemanager/getstopproofingstarted').length
  const refusal = { code: 500, msg: '暂时不能切换', data: null }
  screen.reply('offline/switch/offlineStoreSelected', refusal)
  await screen.tap(screen.root.querySelector('.store')!)
  await screen.tap('003--青禾联营店')
  expect(screen.text).toContain('暂时不能切换')
  expect(screen.sentTo('storemanager/getstopproofingstarted')).toHaveLength(before)
})

test('the day that the service tells whoever has chosen no store is started by that store’s name', async () => {
  // 6003 stands first on purpose: the name must be found by the storeId in the day's answer, not
  // taken from the top of the list.
  const stores = [6003, 6001].map(id => ({ offlineStoreId: id, offlineStoreName: `${id} 号店` }))
  const data = { 'offline/switch/offlineStoreList': stores }
  const screen = await openScreen('rishiriqing', { as: 'manager', data })
  await screen.tap('立即开工')
  expect(feedback.question!.message).toContain('6001 号店')
})

test('a day that a colleague has just started keeps its time', async () => {
  const screen = await openScreen('rishiriqing', { as: 'store' })
  await screen.tap('立即开工')
  // The colleague starts the day while the question is still open, so the screen has to look again
  // after 确定 instead of overwriting 07:30.
  storeDaysOf(screen.backend).dayOf(6001).startTime = '2026-12-22 07:30:00'
  await screen.tap('确定')
  expect(screen.text).toMatch(/07:30.*同事刚处理过/)
  expect(screen.sentTo('storemanager/startworking')).toEqual([])
})

test('whoever has several roles chooses one, which goes along from then on', async () => {
  const screen = await openScreen('caiwurishiriqing')
  await screen.tap('工厂主管')
  const asked = screen.sentTo('storemanager/getstopproofingstarted')
  // The first reading carries no role and is answered with the roles to choose from; the second
  // carries the chosen one.
  expect(asked.map(({ roleId }) => roleId)).toEqual(['', '902'])
  expect(screen.sentTo('storemanager/getalltaskdatastatis').at(-1)).toMatchObject({ roleId: '902' })
})

test('the roles that somebody has closed stay closed when the app is shown again', async () => {
  const screen = await openScreen('caiwurishiriqing')
  expect(screen.text).toContain('工厂主管')
  await screen.wayBack()
  await screen.wait(60_000)
  // This reloading is not asked for by the user, and only an asked one may open the sheet of
  // roles.
  dispatchEvent(new Event('online'))
  await screen.settle()
  // Two readings prove that the reloading took place; otherwise the missing sheet would prove
  // nothing.
  expect(screen.sentTo('storemanager/getstopproofingstarted')).toHaveLength(2)
  expect(screen.text).not.toContain('工厂主管')
})

test('two roles of one name are told apart, without a word about types that one may not see', async () => {
  // Equal names make the screen ask `role/tree` for the business types. That is refused below, so
  // the number has to tell the two apart, and the refusal must not be shown.
  const data = [902, 903].map(roleId => ({ roleId, roleName: '主管' }))
  const replies = {
    getstopproofingstarted: { code: 500, msg: '请选择角色', data },
    'role/tree': { code: 403, msg: '没有权限' },
  }
  const screen = await openScreen('caiwurishiriqing', {
    answer(response, path) {
      const found = Object.entries(replies).find(([end]) => path.endsWith(end))
      return found ? Response.json(found[1]) : response
    },
  })
  expect(screen.text).not.toContain('没有权限')
  await screen.tap('主管 编号 903')
  expect(screen.sentTo('storemanager/getstopproofingstarted').at(-1)).toMatchObject({
    roleId: '903',
  })
})

// An empty list of roles is no choice to offer: it counts as a failure, whose own message is
// shown. A day without data under code 200 gets the screen's own words.
test.each([
  ['rishiriqing', { code: 200, data: null }, '没有任务'],
  ['caiwurishiriqing', { code: 500, msg: '您没有日清任务', data: [] }, '您没有日清任务'],
])('%s: whoever has no tasks isn’t told to choose something', async (panel, reply, told) => {
  const screen = await openScreen(panel, {
    as: 'store',
    answer: (response, path) =>
      path.endsWith('getstopproofingstarted') ? Response.json(reply) : response,
  })
  expect(screen.text).toContain(told)
  expect(screen.text).not.toContain('请选择')
})

test('a role’s counts are shown, whatever code they come with', async () => {
  const screen = await openScreen('caiwurishiriqing', {
    async answer(response, path) {
      if (!path.endsWith('getalltaskdatastatis')) return response
      // Only the code is replaced; the counts remain as the backend made them, and for a role
      // their presence is enough.
      return Response.json({ ...(await response.json()), code: 0 })
    },
  })
  await screen.tap('财务')
  expect(screen.text).toContain('全部 17 未完成 12 已完成 5')
})

test('what was done of a task counts once the list is seen again, and its day goes on at midnight', async () => {
  const screen = await openScreen('rishiriqing', { as: 'store' })
  expect(screen.text).toMatch(/12-22 .*库存盘点 1\/6/)
  // Written straight into the backend, as if the task had been done elsewhere; the screen learns
  // of it at the next loading.
  storeDaysOf(screen.backend).dayOf(6001).done[1] = 4
  await screen.wait(60_000)
  dispatchEvent(new Event('online'))
  await screen.settle()
  expect(screen.text).toContain('库存盘点 4/6')
  // Far enough to pass midnight. The 4 belong to 12-22, so the new day shows 1/6 again.
  await screen.wait(15 * 3_600_000)
  expect(screen.text).toMatch(/12-23 .*库存盘点 1\/6/)
})
