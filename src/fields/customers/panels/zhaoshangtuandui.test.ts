/*
 * Works through the panel of recruitment teams as sales staff: adding people, changing a team's
 * state and entering bank cards. The tests run from taps and typed fields to the calls that reach
 * the service, and an empty list of calls proves that a step was held back. Where a colleague or a
 * failure comes in between, the reply is prepared after the screen has opened, so that it meets
 * the next call and not the first load.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

const PANEL = 'zhaoshangtuandui'

test('people join a team with the word of somebody who is in it', async () => {
  const screen = await openScreen(PANEL, { as: 'sales' })
  await screen.tap(screen.root.querySelector('[aria-label=添加人员]')!)
  await screen.tap('确定')
  expect(screen.text).toContain('请先选择授权人')
  await screen.tap('授权人')
  await screen.tap('沈佳 13807312038', 1)
  await screen.tap('确定')
  expect(screen.text).toContain('请先选择添加人员')
  await screen.tap('罗洁 13807312223')
  await screen.tap('唐敏 13807312186')
  await screen.tap('取消')
  await screen.tap('继续填写')
  // A word that is only typed unticks nobody when the list is read again.
  await screen.type('姓名或电话', '唐')
  // A minute's rest and the online event make the list be read again while 唐 is typed but not yet
  // searched for.
  await screen.wait(60_000)
  dispatchEvent(new Event('online'))
  await screen.settle()
  await screen.tap('搜索')
  await screen.tap('确定')
  // The search for 唐 leaves 罗洁 out of the list though she is still ticked, so the question has to
  // name her.
  expect(screen.text).toContain('包括其他列表里的 罗洁')
  await screen.tap('确定')
  // The two lists of ids correspond by position: 7106 belongs to 8106, 7107 to 8107. The third key
  // carries the authoriser's record, 902.
  expect(screen.sentTo('zhaoshang/addTuanduiren')).toEqual([
    { n112: '7106,7107', n15137: '8106,8107', n0000149id: 902 },
  ])
  expect(screen.text).toContain('岳麓招商一队 5人')
})

test('whoever leaves the choice of a state cancels no team', async () => {
  const screen = await openScreen(PANEL, { as: 'sales' })
  await screen.tap('预备')
  // 取消 is one of the states here, so the way out is called 返回. The pattern ends with $ because the
  // choice must be the last text on the screen.
  expect(screen.text).toMatch(/雨花招商队 正式 预备 申请 取消 返回$/)
  await screen.tap('返回')
  await screen.tap('预备')
  await screen.tap('取消')
  expect(screen.text).toContain('把雨花招商队改为“取消”状态吗？')
  await screen.tap('返回')
  expect(screen.sentTo('zhaoshang/updateTuanduishuxing')).toEqual([])
})

// The checks run in the order name, number, bank, 银联号, and the first that fails is told. A number
// of "0" counts as none, so the second row stops there although its bank is missing too.
test.each([
  [{}, '请先填写姓名'],
  [{ 姓名: '沈佳', 银行卡号: '0' }, '请先填写银行卡号'],
  [{ 姓名: '沈佳', 银行卡号: '6217', 开户行: '建行' }, '请先填写银联号'],
  [{ 姓名: '沈佳', 银行卡号: '6217', 开户行: '建行', 银联号: '105' }, '保存成功'],
])('a bank card with %j: %s', async (typed, outcome) => {
  const screen = await openScreen(PANEL, { as: 'sales' })
  await screen.tap('岳麓招商一队')
  await screen.tap('添加')
  for (const [field, text] of Object.entries(typed)) await screen.type(field, text)
  await screen.tap('保存')
  expect(screen.text).toContain(outcome)
})

// The first two rows leave the stored account alone, and it goes out unchanged. In the third the
// label, the space and the hyphen are dropped from what was typed, while FTN stays: FTN62170029.
test.each([
  ['FTE6217002920', { 姓名: '沈佳' }, 'FTE6217002920'],
  ['shen_jia@163.com', { 姓名: '沈佳' }, 'shen_jia@163.com'],
  ['', { 姓名: '沈佳', 银行卡号: '卡号：FTN 6217-0029' }, 'FTN62170029'],
])('the account "%s" with %j becomes %s: it keeps its letters', async (bankNo, typed, sent) => {
  // The member has no bankSkr, which makes the name empty in the form; each row must type one or
  // the save would be refused.
  const member = { n000149id: 902, bankName: '建行', bankNo, banklhno: '105' }
  const team = { tdid: 61, tdname: '岳麓招商一队', list: [member] }
  const screen = await openScreen(PANEL, {
    as: 'sales',
    data: { 'zhaoshang/tongji': { data1: [team] } },
  })
  await screen.tap('岳麓招商一队')
  await screen.tap('查看')
  for (const [field, text] of Object.entries(typed)) await screen.type(field, text)
  await screen.tap('保存')
  expect(screen.sentTo('zhaoshang/updateTuanduiBank')).toMatchObject([
    { bankSkr: '沈佳', bankNo: sent },
  ])
})

test('nobody replaces the card that a colleague has just entered without being asked', async () => {
  const screen = await openScreen(PANEL, { as: 'sales' })
  await screen.tap('岳麓招商一队')
  await screen.tap('查看')
  // Saving reads the teams first. When that fails nobody knows whether the card has changed, so
  // the save stops with the service's message.
  screen.reply('zhaoshang/tongji', { code: 500, msg: '系统繁忙' })
  await screen.tap('保存')
  expect(screen.text).toContain('系统繁忙')
  const now = [{ list: [{ n000149id: 901, bankNo: '6217002920100012346' }] }]
  screen.reply('zhaoshang/tongji', { code: 200, data: { data1: now } })
  await screen.tap('保存')
  expect(screen.text).toContain('彭宇的银行卡刚被修改过')
  expect(screen.sentTo('zhaoshang/updateTuanduiBank')).toEqual([])
})
