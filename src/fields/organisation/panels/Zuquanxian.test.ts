/*
 * Drives the panels that tie functions, groups and roles together, against a backend whose records
 * the tests can also read and change directly. A test opens a panel by name, taps what it shows,
 * and then looks at the requests listed by `sentTo`, at the text, or at the records themselves.
 * `screen.reply` stands in for the next answer to a path, while the `answer` option sees each
 * response as it passes. `feedback.question` is shared between the screens and holds the open
 * question, which `answer(null)` declines. Much of this guards one rule: saving must neither lose
 * nor grant rights that the user didn't touch.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { feedback } from '@/common/feedback'
import { type FunctionNode, functionNode, rightsOf } from '../../../../backend/records/rights'
import { menuOf } from '../menuOf.testing'

test('a function that a group loses leaves its members’ menu, and nothing else does', async () => {
  const screen = await openScreen('Zuquanxian')
  // Opens the menu anew with each call, so the lists before and after the save can be compared.
  const menu = () => menuOf(screen, 'store')
  const before = await menu()
  expect(before).toContain('自助店总销售')

  await screen.tap('保存')
  expect(screen.text).toContain('请选择权限组')
  await screen.tap('自助店店员权限组')
  await screen.tap('自助店总销售')
  await screen.tap('保存')
  expect(screen.text).toContain('保存成功！')
  // Comparing the whole list, not just the lost name, also catches a save that drops or reorders
  // other functions.
  expect(await menu()).toEqual(before.filter(name => name !== '自助店总销售'))

  // The second group's rights can't be read, so the panel doesn't know what the group holds.
  // Saving now could wipe it, which is why the count of requests below stays at the one from the
  // first save.
  screen.reply('group/list', { code: 500, msg: '服务繁忙', data: null })
  await screen.tap('司机权限组')
  await screen.tap('保存')
  expect(screen.text).toContain('权限还没有加载')
  expect(screen.sentTo('group/addgroupfunction')).toHaveLength(1)
})

test('functions of one name are told apart by what they open', async () => {
  const screen = await openScreen('Zuquanxian')
  await screen.tap('供应商权限组')
  await screen.tap('补货汇总 shopbuhuosummary2')
  await screen.tap('保存')
  const [{ functionIds }] = screen.sentTo('group/addgroupfunction')
  // `functionIds` is one string joined by commas. Only shopbuhuosummary2 was tapped, so
  // shopbuhuosummary3, which bears the same name, must come from what the group held before;
  // matching by name would mix the two up.
  expect(functionIds.split(',')).toEqual(
    expect.arrayContaining(['shopbuhuosummary2', 'shopbuhuosummary3']),
  )
})

test.each([
  ['Zuquanxian', '自助店店员权限组', '自助店总销售', '司机权限组'],
  ['jiaosezu', '自助店店员', '业务员权限组', '司机'],
])('%s asks before unsaved ticks go with another choice', async (panel, first, tick, next) => {
  const screen = await openScreen(panel)
  await screen.tap(first)
  // Nothing is ticked yet, so moving on is silent. The question may come only once there is
  // something to lose.
  await screen.tap(next)
  expect(feedback.question).toBeNull()
  await screen.tap(first)
  await screen.tap(tick)
  await screen.tap(next)
  expect(feedback.question!.message).toContain(first)
  // Declining keeps the first choice and its tick. The save then leaves nothing unsaved, and the
  // same move goes through without a question.
  feedback.question!.answer(null)
  await screen.tap('保存')
  await screen.tap(next)
  expect(feedback.question).toBeNull()
})

test('of two managers who change the groups of a role at once neither undoes the other', async () => {
  const screen = await openScreen('jiaosezu')
  await screen.tap('自助店店员')
  await screen.tap('司机权限组')
  // This is the backend's own record, not a copy: writing to its groups acts as the colleague's
  // save, and reading them at the end shows what the panel's save did.
  const role = rightsOf(screen.backend).role(204)
  const group = (name: string) => rightsOf(screen.backend).groups.find(one => one.name === name)!.id
  const [own, drivers, sales] = ['自助店店员权限组', '司机权限组', '业务员权限组'].map(group)
  expect(role.groups).toEqual([own])
  // The colleague swaps the role's own group for sales while the panel still shows the old state
  // with drivers ticked on top.
  role.groups = [sales!]
  // The phone comes out of the pocket.
  await screen.wait(120_000)
  // A long pause and a regained connection are moments at which a page may read its data again.
  // The unsaved tick has to outlive that.
  dispatchEvent(new Event('online'))
  await screen.settle()
  await screen.tap('保存')
  // The save has to apply the user's change, not the whole list on the screen. Adding drivers to
  // [sales] gives both; sending the list as displayed would bring back the old group and drop
  // sales.
  expect([...role.groups].sort()).toEqual([drivers, sales].sort())
})

test.each([
  ['jiaosezu', ['运营经理', '运营经理权限组', '仓库权限组', '保存'], 'role/addgroup'],
  ['jiaosezu', ['运营经理', '运营经理权限组', '保存'], 'role/addgroup'],
  ['Zuquanxian', ['运营经理权限组', '权限组权限', '保存'], 'group/addgroupfunction'],
  ['quanxianzu', ['运营经理权限组', '关联角色', '移除'], 'group/deleteRole'],
  ['quanxianzu', ['运营经理权限组', '删除'], 'group/delete'],
  ['jueseguanli', ['运营经理', '删除'], 'role/delete'],
])('%s asks first who changes the rights of their own role', async (panel, taps, path) => {
  // The manager holds the role 运营经理, so each row of taps touches rights of the very person who is
  // signed in.
  const screen = await openScreen(panel, { as: 'manager' })
  for (const text of taps) await screen.tap(text)
  expect(feedback.question!.message).toMatch(/您自己.*自己可能无法恢复/)
  feedback.question!.answer(null)
  await screen.settle()
  // The question has to come before the request: once declined, nothing may have been sent.
  expect(screen.sentTo(path)).toEqual([])
})

test('so it is where services list roles below their business types', async () => {
  // Status 2 marks the role that the member holds. It stands one level down, below a business
  // type, so a search of the top level alone would miss it and no warning would appear.
  const own = { roleId: 209, roleName: '运营经理', status: 2 }
  const types = [{ roleId: 30101, roleName: '平台', status: 1, children: [own] }]
  const screen = await openScreen('jiaosezu', { data: { 'member/role/list': types } })
  for (const text of ['运营经理', '仓库权限组', '保存']) await screen.tap(text)
  expect(feedback.question!.message).toContain('您自己也是“运营经理”')
})

test('who may not see their own roles still gives rights', async () => {
  const screen = await openScreen('jiaosezu', {
    // The refusal travels in the body, under HTTP status 200. Without the member's own roles the
    // panel can't tell whether to warn, yet the save must still go out once.
    answer: (response, path) =>
      path.endsWith('member/role/list') ? Response.json({ code: 500, msg: '没有权限' }) : response,
  })
  await screen.tap('自助店店员')
  await screen.tap('司机权限组')
  await screen.tap('保存')
  expect(screen.sentTo('role/addgroup')).toHaveLength(1)
})

test('what has got something new below it stays with those who hold it', async () => {
  const screen = await openScreen('Zuquanxian')
  const rights = rightsOf(screen.backend)
  // Flattens the tree, with parents before their children, so that a function can be found at any
  // depth.
  const allOf = (nodes: FunctionNode[]): FunctionNode[] =>
    nodes.flatMap(node => [node, ...allOf(node.children)])
  const functions = allOf(await rights.functions())
  const sales = functions.find(({ name }) => name === '自助店总销售')!
  // Added to the backend's tree after the fact: the group holds the parent but not this new child.
  // A tree that counts a parent as ticked only when all its children are would drop the parent on
  // saving, or grant the child along with it.
  sales.children.push(functionNode('report:export', '导出'))
  await screen.tap('自助店店员权限组')
  await screen.tap('配送地图')
  await screen.tap('保存')
  const sent = screen.sentTo('group/addgroupfunction')[0].functionIds.split(',')
  expect(sent).toContain(sales.id)
  expect(sent).not.toContain('report:export')

  const drivers = rights.groups.find(({ name }) => name === '司机权限组')!
  rights.groups.push({ id: 300, pid: drivers.id, name: '夜班司机' })
  // The same rule for groups below groups. The second screen shares the backend, so it reads group
  // 300 from the start.
  const roles = await openScreen('jiaosezu', { backend: screen.backend })
  await roles.tap('司机')
  await roles.tap('业务员权限组')
  await roles.tap('保存')
  const sentGroups = roles.sentTo('role/addgroup')[0].groupIds.split(',')
  expect(sentGroups).toContain(String(drivers.id))
  expect(sentGroups).not.toContain('300')
})

test('a right that is taken away is not sent, though nothing below it was held', async () => {
  const screen = await openScreen('Zuquanxian')
  // Status 2 means held and 0 not held. The parent is held without its child, so unticking it has
  // to leave exactly "orders", with neither the parent nor the child in the request.
  const functions = [
    { functionId: 'orders', functionName: '订单', status: 2 },
    {
      functionId: 'reports',
      functionName: '查看报表',
      status: 2,
      children: [{ id: 'export', name: '导出', status: 0 }],
    },
  ]
  // A reply is used up by one reading, and the list is read again on the way to saving, so the
  // same data is queued twice.
  for (const _ of [1, 2]) screen.reply('group/list', { code: 200, data: [[{}], functions] })
  await screen.tap('自助店店员权限组')
  await screen.tap('查看报表')
  await screen.tap('保存')
  expect(screen.sentTo('group/addgroupfunction')[0].functionIds).toBe('orders')
})

test.each([
  ['Zuquanxian', '自助店店员权限组', 'group/list', 'group/addgroupfunction', null],
  ['Zuquanxian', '自助店店员权限组', 'group/list', 'group/addgroupfunction', [[{}], []]],
  ['jiaosezu', '自助店店员', 'group/treeall', 'role/addgroup', null],
  ['jiaosezu', '自助店店员', 'group/treeall', 'role/addgroup', []],
  ['fenpeijiaose', '13800000006', 'member/role/list', 'member/connect/role', []],
])('%s: a reply without rights is not taken for none', async (panel, whose, path, saving, data) => {
  const screen = await openScreen(panel)
  await screen.tap(whose)
  // Queued after the choice, so it meets the reading that belongs to the save. An empty or missing
  // list here contradicts what was just shown and must not count as "holds nothing".
  screen.reply(path, { code: 200, msg: '', data })
  await screen.tap('保存')
  expect(screen.text).not.toContain('是否继续')
  await screen.tap('保存')
  // The second save gets a proper reply. An empty string among the values would be a request that
  // takes away everything.
  expect(Object.values(screen.sentTo(saving)[0])).not.toContain('')
})

test('a role for which there are no groups yet is no failure', async () => {
  // The counterpart to the test above: a list that is empty from the start is a valid state and
  // gets its own text.
  const screen = await openScreen('jiaosezu', { data: { 'group/treeall': [] } })
  await screen.tap('自助店店员')
  expect(screen.text).toContain('没有可选的权限组')
})

test.each([
  ['answer', 'group/addgroupfunction'],
  ['next reading', 'group/list'],
])('a right that is taken back after a save whose %s was lost is not granted', async (_, lost) => {
  let isLost = false
  const screen = await openScreen('Zuquanxian', {
    answer(response, path) {
      // Set by the first save and kept by `||=`. From then on readings of the list fail in both
      // cases; in the first case the answer to the save fails too, although the backend has
      // already handled the request.
      isLost ||= path === '/group/addgroupfunction'
      if (isLost && [`/${lost}`, '/group/list'].includes(path))
        throw new TypeError('Failed to fetch')
      return response
    },
  })
  await screen.tap('自助店店员权限组')
  await screen.tap('配送地图')
  await screen.tap('保存')
  isLost = false
  await screen.tap('配送地图')
  await screen.tap('保存')
  const [first, second] = screen
    .sentTo('group/addgroupfunction')
    .map(({ functionIds }) => functionIds.split(','))
  // The second request must lack exactly the function that was unticked again. Equal lengths would
  // mean that the panel still took the right for one held before the save.
  expect(first.length - second.length).toBe(1)
})
