/*
 * Changes lists and settings that staff maintain, and compares the rows on the screen before and
 * after. `rows` is the common yardstick: a change must reach the tapped row and leave its
 * neighbours as they were. Where the screen can't tell enough, the tests look into the backend's
 * records or at the calls sent. Two of them also change the data behind an open screen, to see
 * that saving does not rely on what was loaded earlier.
 */
import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import * as phone from '@/platform/phone'
import { afterSalesOf } from '../../../backend/records/afterSales'
import { makeChats } from '../../../backend/records/chats'

/**
 * Gives plain texts in screen order. A list taken earlier does not follow the screen, so it can
 * serve as the state before a change.
 */
const rows = (screen: OpenedScreen) =>
  [...screen.root.querySelectorAll('.card')].map(({ textContent }) => textContent!.trim())

test.each(['fuwudianhuaindex', 'wendaliebiao'])(
  'of the rows of %s the tapped one is deleted',
  async name => {
    const screen = await openScreen(name, { as: 'service' })
    const [first] = rows(screen)
    await screen.tap('删除', 1)
    await screen.tap('确定')
    expect(rows(screen)).toEqual([first])
  },
)

test.each(['fuwudianhuaindex', 'wendaliebiao'])(
  'in %s the row that is numbered 0 comes first',
  async name => {
    const screen = await openScreen(name, { as: 'service' })
    const [first, second] = rows(screen)
    await screen.tap('编辑', 1)
    await screen.type('序号', '0')
    await screen.tap('确定')
    // `replace` changes the first 2 alone, which is the row's position; a later 2, as in a phone
    // number, stays. Zero must count as a real position and not as a missing one.
    expect(rows(screen)).toEqual([second!.replace('2', '0'), first])
    if (name === 'wendaliebiao') return

    // Replaced so that nothing is dialled. The complaint page is expected to call the number that
    // has just moved to the front.
    const call = vi.spyOn(phone, 'callPhone').mockReturnValue()
    const { backend } = screen
    const complaint = await openScreen('/pages/tousujubao/tousujubao', { as: 'member', backend })
    await complaint.tap('拨打客服电话')
    expect(call.mock.calls).toEqual([['0731-88880002']])
    // Then it is the build's own number, which tests have none of.
    complaint.network.down = true
    await complaint.tap('拨打客服电话')
    expect(complaint.text).toContain('客服电话暂未设置')
  },
)

test('whoever is ticked answers customers, and nobody else', async () => {
  const screen = await openScreen('kefushezhi')
  // The mark stands at the end of a row, so '客服 唐敏' counts once it reads '客服 唐敏客服'; the same word
  // at the start means nothing here.
  const agents = () => rows(screen).filter(row => row.endsWith('客服'))
  const [agent] = agents()
  for (const name of ['客服 唐敏', '仓库 老谭']) {
    await screen.tap(name)
    await screen.tap('设为客服')
    await screen.tap('确定')
  }
  await screen.tap('仓库 老谭')
  await screen.tap('取消客服')
  // Others still answer, so the question carries no warning. It appears further down, when the
  // last two are ticked together.
  expect(screen.text).not.toContain('没有客服了')
  await screen.tap('确定')
  expect(agents()).toEqual([agent, '客服 唐敏客服'])
  const { chats, membersOf } = screen.backend.keep(makeChats)
  // Skips the first member of the chat and adds the mark to the remaining names, so they compare
  // directly with the rows.
  const [, ...answering] = membersOf(chats[0]!).map(({ uname }) => `${uname}客服`)
  expect(answering).toEqual(agents())
  // Cuts off the mark at the end alone, since the name itself may begin with the same word.
  for (const name of [agent!.replace(/客服$/, ''), '客服 唐敏']) await screen.tap(name)
  await screen.tap('取消客服')
  expect(screen.text).toContain('没有客服了')
})

test('until when goods can be complained of changes for their class alone', async () => {
  const screen = await openScreen('shouhoushezhi', { as: 'service' })
  const before = rows(screen)
  await screen.tap('配送第4天', 1)
  await screen.tap('配送第7天')
  const after = before.map((row, place) => (place === 4 ? row.replace('第4天', '第7天') : row))
  expect(rows(screen)).toEqual(after)
  // Guards the check above: if the fifth row had no 第4天, `replace` would change nothing and an
  // untouched screen would pass.
  expect(after).not.toEqual(before)
})

test('kinds of complaints join those that are never made up for twice', async () => {
  const screen = await openScreen('shouhoushezhi', { as: 'service' })
  await screen.tap('非双补设置')
  for (const kind of ['错货', '质量问题']) {
    await screen.tap(kind)
    await screen.tap('保存')
  }
  const { types } = afterSalesOf(screen.backend).excluded
  expect([...types].sort()).toEqual([2190, 2191, 2192, 2213, 2218])
  // A colleague takes one out.
  types.delete(2213)
  // The open screen was loaded before 2213 went. Saving another kind must not bring it back from
  // that older state.
  await screen.tap('错货')
  await screen.tap('保存')
  expect(types.has(2213)).toBe(false)
})

test('an answer is taken off and put back by its own switch', async () => {
  const screen = await openScreen('wendaliebiao', { as: 'service' })
  const switches = () =>
    [...screen.root.querySelectorAll('[role=switch]')].map(one => one.getAttribute('aria-checked'))
  const before = switches()
  await screen.tap(screen.root.querySelectorAll('[role=switch]')[1]!)
  // The attribute holds text, so the flipped value is turned into text too: 'true' at place 1
  // becomes 'false', and the others stay.
  expect(switches()).toEqual(before.map((on, place) => (place === 1 ? String(on !== 'true') : on)))
})

test.each([
  ['wendaliebiao', 'QA/getQAList', 'QA/updateQA', '答'],
  ['fuwudianhuaindex', 'fuwudianhua/dianhuaxinxi', 'fuwudianhua/xiugaidianhua', '电话'],
])(
  '%s: what is missing right before it is saved is not replaced',
  async (name, read, save, field) => {
    let isBare = false
    const screen = await openScreen(name, {
      as: 'service',
      // The list loads normally first. Once the editor is open, the same read succeeds without any
      // data, and saving then must send nothing.
      answer: (response, path) =>
        isBare && path.endsWith(read) ? Response.json({ code: 200 }) : response,
    })
    await screen.tap('编辑', 1)
    await screen.type(field, '0731-88880009')
    isBare = true
    await screen.tap('确定')
    expect(screen.sentTo(save)).toEqual([])
  },
)
