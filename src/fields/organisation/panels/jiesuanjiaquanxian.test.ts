/*
 * Opens the screen for price rights with openScreen, works it by visible text or aria-label, and
 * judges it by the text shown and by the bodies recorded for `settlementprice/operator`. A save
 * reads `settlementprice/details` again before it sends, so replies queued after a rule is open
 * meet that second reading. The tests play on the gap between the two readings: a refusal, a
 * colleague's change, or an answer that never arrives. The others keep to the form itself, its
 * closing question and the names in the question before a deletion.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { memberCalls } from '../memberCalls'

test('a rule keeps its people, and gives up all classes for some', async () => {
  const screen = await openScreen('jiesuanjiaquanxian')
  await screen.tap('业务员 彭宇、运营经理 何岚')
  expect(screen.text).toContain('已选择全部品类')
  // Taking away 全部品类 leaves the rule with no class at all, so the first 保存 is refused with 请选择品类.
  await screen.tap(screen.root.querySelector('[aria-label="全部品类"]')!)
  await screen.tap('保存')
  expect(screen.text).toContain('请选择品类')
  await screen.tap('青菜')
  await screen.tap('保存')
  // toEqual demands exactly one body, which also proves that the refused save sent nothing. The
  // people 1007 and 1009 were not touched and must go along unchanged.
  expect(screen.sentTo('settlementprice/operator')).toEqual([
    { id: 1, permit: 1, personalIds: [1007, 1009], subclasses: [110] },
  ])
})

test('a rule that is saved as soon as it is open is saved, and not only said to be', async () => {
  const screen = await openScreen('jiesuanjiaquanxian')
  await screen.tap('业务员 彭宇、运营经理 何岚')
  await screen.tap(screen.root.querySelector('[aria-label=可以查看结算价]')!)
  // Queued after the rule was opened, so it is the reading on saving that gets it. Its words sound
  // like a success, yet nothing has been stored at this point.
  screen.reply('settlementprice/details', { code: 500, msg: '操作已生效，请勿重复操作！' })
  await screen.tap('保存')
  expect(screen.text).not.toContain('操作已生效')
  // The refused reading is tried again after a pause; without this wait the save would not have
  // gone out yet.
  await screen.wait(1000)
  expect(screen.sentTo('settlementprice/operator')).toMatchObject([{ id: 1, permit: 0 }])
})

test('prices that were in sight are hidden with the switch', async () => {
  const screen = await openScreen('jiesuanjiaquanxian')
  await screen.tap('业务员 彭宇、运营经理 何岚')
  // The selector asks for a switch that is on, so this step also depends on the rule having opened
  // with prices in sight.
  await screen.tap(screen.root.querySelector('[aria-label=可以查看结算价][aria-checked=true]')!)
  await screen.tap('保存')
  expect(screen.sentTo('settlementprice/operator')).toMatchObject([{ id: 1, permit: 0 }])
})

test('a switch that was turned and not saved is not left without a question', async () => {
  const screen = await openScreen('jiesuanjiaquanxian')
  // Looks the button up at each call, as the sheet is closed twice and opened anew in between.
  const close = () => screen.tap(screen.root.querySelector('[aria-label=关闭]')!)
  await screen.tap('业务员 彭宇、运营经理 何岚')
  // An untouched rule closes without a word, which shows that the later question comes from the
  // turned switch.
  await close()
  expect(screen.text).not.toContain('确定关闭吗')
  await screen.tap('业务员 彭宇、运营经理 何岚')
  await screen.tap(screen.root.querySelector('[aria-label=可以查看结算价]')!)
  await close()
  expect(screen.text).toContain('还没有提交，确定关闭吗？')
})

test('a right that a colleague has just taken away does not come back with other classes', async () => {
  const screen = await openScreen('jiesuanjiaquanxian')
  await screen.tap('业务员 彭宇、运营经理 何岚')
  const rule = { id: 1, permit: 1, personalIds: [1007, 1009], subclasses: [-1] }
  // Changes the rule behind the open form, which still holds permit 1 from its own reading.
  await memberCalls.post('settlementprice/operator', { ...rule, permit: 0 })
  await screen.tap(screen.root.querySelector('[aria-label="全部品类"]')!)
  await screen.tap('青菜')
  await screen.tap('保存')
  // Only the classes were changed here, so permit must come from the fresh reading: 0, not the 1
  // that the form was opened with.
  expect(screen.sentTo('settlementprice/operator').at(-1)).toMatchObject({ permit: 0 })
})

test('people and classes that are no longer offered stay with their rule', async () => {
  const screen = await openScreen('jiesuanjiaquanxian', {
    data: { 'settlementprice/searchuser': [{ personId: 1007, personName: '业务员 彭宇' }] },
  })
  // Person 1008 is missing from the one-person list above, and class 999 is a disabled one. Both
  // are known only through the rule itself.
  const rule = {
    id: 2,
    permit: 1,
    userDetails: [{ detailId: 1008, detailName: '客服 唐敏' }],
    categoryDetails: [{ detailId: 110 }, { detailId: 999, detailName: '停用品类' }],
  }
  // One reply for opening the rule and one for the reading on saving.
  for (const _ of [1, 2]) screen.reply('settlementprice/details', { code: 200, data: rule })
  await screen.tap('客服 唐敏')
  await screen.tap('人员')
  await screen.tap('业务员 彭宇')
  await screen.tap('确定')
  await screen.tap('生菜')
  await screen.tap('保存')
  const [sent] = screen.sentTo('settlementprice/operator')
  // 1007 is added to 1008, and 111 to 110 and 999: what cannot be chosen any more is still sent.
  // Sorting makes the order of choosing irrelevant.
  expect(sent.personalIds.sort()).toEqual([1007, 1008])
  expect(sent.subclasses.sort()).toEqual([110, 111, 999])
})

test('what is taken back after a lost answer is not stored', async () => {
  let isLost = true
  const screen = await openScreen('jiesuanjiaquanxian', {
    answer(response, path) {
      // The hook is handed the backend's response, so the save has already been carried out when
      // its answer is thrown away.
      if (isLost && path === '/settlementprice/operator') throw new TypeError('Failed to fetch')
      return response
    },
  })
  const switchPermit = () => screen.tap(screen.root.querySelector('[aria-label=可以查看结算价]')!)
  await screen.tap('业务员 彭宇、运营经理 何岚')
  await screen.tap(screen.root.querySelector('[aria-label="全部品类"]')!)
  await screen.tap('青菜')
  await screen.tap('生菜')
  await switchPermit()
  await screen.tap('保存')
  isLost = false
  await screen.tap('生菜')
  await switchPermit()
  await screen.tap('保存')
  // The second body must be the form as it stands now. Had the first been repeated or merged with
  // what was stored, class 111 or permit 0 would be back.
  expect(screen.sentTo('settlementprice/operator')).toMatchObject([
    { permit: 0, subclasses: [110, 111] },
    { permit: 1, subclasses: [110] },
  ])
})

test('of two people of one name the one that is meant loses the right', async () => {
  const people = [1007, 1008]
  const rules = people.map(detailId => ({
    id: detailId,
    userDetails: [{ detailId, detailName: '彭宇' }],
    categoryDetails: [{ detailId: -1 }],
  }))
  const staff = people.map(personId => ({ personId, personName: '彭宇' }))
  const screen = await openScreen('jiesuanjiaquanxian', {
    data: { 'settlementprice/powers': rules, 'settlementprice/searchuser': staff },
  })
  // The second argument counts from 0, so this is the rule of person 1008, and the question must
  // name that number.
  await screen.tap('删除', 1)
  expect(screen.text).toContain('是否删除这条权限？\n彭宇 编号 1008：全部品类')
})
