/*
 * Plays a supplier who answers invitations to package campaigns and edits packages of its own. The
 * tests hold on to the backend's package records: writing to them stands for what an inviter or a
 * colleague changes meanwhile, and reading them shows what was really saved. Most of the cases
 * turn on the order of three steps, namely when the page read a price, when the record changed and
 * when the supplier submits. Changes that the page should know from the start are therefore made
 * before it opens.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { goBack, openPage, relaunch } from '@/common/navigation'
import { ASKED, packages } from '../../../backend/records/packages'

test('an invited merchant answers for each goods, and the package takes the answers over', async () => {
  const screen = await openScreen('/pages/xiaoxi2/huodonyaoyue', { as: 'supplier' })
  await screen.tap('老周鲜肉铺邀你做套餐活动')
  await screen.tap('同意活动价')
  await screen.tap('提交答复')
  expect(screen.text).toContain('请答复每一种产品')
  const own = screen.root.querySelectorAll<HTMLInputElement>('input[placeholder=自定义]')[1]!
  // Setting value from code raises no event, so the input event is sent by hand for the page to
  // notice the price.
  const typeOwn = (price: string) => {
    own.value = price
    own.dispatchEvent(new Event('input', { bubbles: true }))
    return screen.settle()
  }
  await typeOwn('95')
  await screen.tap('提交答复')
  expect(screen.text).toContain('自定义价格不能高于原价')
  await typeOwn('9.5')
  const { parts } = screen.backend.keep(packages).find(5504)
  // Changes the first goods' price behind the open page. The agreement was given to the old price,
  // so submitting must stop, and the agreement has to be tapped again.
  parts[2]!.price = 4
  await screen.tap('提交答复')
  expect(screen.text).toContain('邀约的价格有变动，请核对后再提交')
  await screen.tap('同意活动价')
  await screen.tap('提交答复')
  await screen.tap('确定')
  // The first two parts are not this supplier's to answer. Of the others, the first was agreed to
  // and the second got its own price, which the package takes over.
  expect(parts.slice(2)).toMatchObject([
    { status: 30135, answer: 30142 },
    { status: 30135, answer: 30144, price: 9.5 },
  ])
})

test('states are a draft until they are confirmed', async () => {
  const screen = await openScreen('/pages/xiaoxi2/huodonyaoyue', { as: 'supplier' })
  await screen.tap('状态 ▾')
  await screen.tap('已同意')
  await screen.tap('取消')
  await screen.tap('我邀约的')
  await screen.tap('状态 ▾')
  await screen.tap('已取消')
  await screen.tap('确认')
  const asked = screen.sentTo('activity/packageSection/inviteList')
  // One request for opening, one for changing sides and one for the confirmed state. The 已同意 that
  // was cancelled must appear in none of them.
  expect(asked.map(({ inviteType, inviteStatus }) => [inviteType, inviteStatus])).toEqual([
    [1, ''],
    [2, ''],
    [2, 30136],
  ])
  // It narrows down the other side, too.
  await screen.tap('邀约我的')
  expect(screen.text).toContain('状态 已取消 ▾')
  await screen.tap('状态 已取消 ▾')
  await screen.tap('全部')
  await screen.tap('确认')
  expect(screen.text).toContain('状态 ▾')
})

test('who is invited beside others answers for its own goods only', async () => {
  // Starts on another page, so that the extra part is in the record before the invitation is read.
  const screen = await openScreen('/pages/my/my', { as: 'supplier' })
  const { shid, specs } = screen.backend.shop.goods.find(one => one.shid === 2003)!
  const others = { cphtid: specs[0]!.cphtid, shid, price: 5, status: ASKED } as const
  screen.backend.keep(packages).find(5504).parts.push(others)
  await openPage('/pages/xiaoxi2/huodonyaoyuexiangqing', { activityId: 5504, inviteType: 1 })
  await screen.settle()
  expect(screen.text).toContain('被邀约方:王记豆制品')
  // The other merchant is shown by name, but its goods get no field: the two are the supplier's
  // own.
  expect(screen.root.querySelectorAll('input[placeholder=自定义]')).toHaveLength(2)
})

test('who is invited can answer on the page that its inviter has passed on', async () => {
  const address = '/pages/xiaoxi2/huodonyaoyuexiangqing'
  // The link is the inviter's: inviteType 2 is the side of 我邀约的. The page must still find that
  // this supplier is the one invited.
  const query = { activityId: 5504, inviteType: 2, inviteMerchantId: '2001' }
  const screen = await openScreen(address, { as: 'supplier', query })
  expect(screen.text).toContain('邀约方:老周鲜肉铺')
  expect(screen.text).toContain('提交答复')
})

test('who is invited can answer, though the service tells only their name', async () => {
  const goods = { cphtid: 1, name: '嫩豆腐', activityPrice: 5, inviteStatus: ASKED }
  const screen = await openScreen('/pages/xiaoxi2/huodonyaoyuexiangqing', {
    as: 'supplier',
    query: { activityId: 5504, inviteType: 1, inviteMerchantId: 2001 },
    data: {
      'activity/packageSection/details': {
        inviteStatus: ASKED,
        productMasterList: [],
        invitedList: [{ slaveMerchantName: '青禾蔬菜', productSlaveList: [goods] }],
      },
    },
  })
  expect(screen.root.querySelectorAll('.answers')).toHaveLength(1)
})

test.each(['detail_package', 'edit_package'])(
  '%s tells goods that wait for an answer',
  async name => {
    const screen = await openScreen('/pages/my/my', { as: 'supplier' })
    Object.assign(screen.backend.keep(packages).find(5505).parts[3]!, { status: ASKED })
    await openPage(`/pages/huodongshezhi/${name}/${name}`, { activityId: 5505 })
    await screen.settle()
    // The surrounding card or cell group is looked up, since the tag's own text doesn't name the
    // goods. Either container will do, so one test serves both pages.
    const waiting = [...screen.root.querySelectorAll('.van-tag--warning')].map(
      tag => tag.closest('.card, .van-cell-group')!.textContent,
    )
    expect(waiting).toEqual([expect.stringMatching(/嫩豆腐/)])
  },
)

test('a package keeps what a colleague has set, and asks before it replaces the price that was typed', async () => {
  const page = '/pages/huodongshezhi/edit_package/edit_package'
  const screen = await openScreen(page, { as: 'supplier', query: { activityId: 5501 } })
  const [first, second] = screen.backend.keep(packages).find(5501).parts
  // Both prices change after the page has read them. The first wasn't touched here, so its 8 must
  // survive the saving; the second was typed over, so 9 or 7 is a question for the user.
  Object.assign(first!, { price: 8 })
  Object.assign(second!, { price: 9 })
  const field = screen.root.querySelectorAll('input')[1]!
  field.value = '7'
  field.dispatchEvent(new Event('input', { bubbles: true }))
  await screen.tap('保 存')
  expect(screen.text).toContain('刚被改为 9，仍改为 7 吗？')
  await screen.tap('确定')
  expect([first!.price, second!.price]).toEqual([8, 7])
})

test('a price in a package that has slipped to a tenth is asked about', async () => {
  const page = '/pages/huodongshezhi/edit_package/edit_package'
  const screen = await openScreen(page, { as: 'supplier', query: { activityId: 5501 } })
  const [first, second] = screen.backend.keep(packages).find(5501).parts
  const before = [first!.price, second!.price]
  const field = screen.root.querySelectorAll('input')[1]!
  field.value = String(before[1]! / 10)
  field.dispatchEvent(new Event('input', { bubbles: true }))
  await screen.tap('保 存')
  expect(screen.text).toMatch(/注意：\S+ \S+的活动价 \S+元 → \S+元\s仍要保存吗/)
  // The warning holds the saving back: nothing may be written before 确定.
  expect(second!.price).toBe(before[1])
  await screen.tap('确定')
  expect([first!.price, second!.price]).toEqual([before[0], before[1]! / 10])
})

test('a price of one’s own that has slipped to a tenth is named before it is sent', async () => {
  const invitation = '/pages/xiaoxi2/huodonyaoyuexiangqing'
  const screen = await openScreen(invitation, { as: 'supplier', query: { activityId: 5504 } })
  const [, , first, second] = screen.backend.keep(packages).find(5504).parts
  await screen.tap('同意活动价', 0)
  const own = screen.root.querySelectorAll<HTMLInputElement>('.answers input')[1]!
  own.value = '0.5'
  own.dispatchEvent(new Event('input', { bubbles: true }))
  await screen.tap('提交答复')
  // The question follows right after the one price named, so the goods that was merely agreed to
  // isn't listed behind it.
  expect(screen.text).toMatch(/提示 注意：[^注]+ → 0.50元\s是否确认提交/)
  const before = first!.price
  await screen.tap('确定')
  expect([first!.price, second!.price]).toEqual([before, 0.5])
})

test('answers and prices that were typed are offered again, but nobody agrees to another price', async () => {
  const invitation = '/pages/xiaoxi2/huodonyaoyuexiangqing'
  const screen = await openScreen(invitation, { as: 'supplier', query: { activityId: 5504 } })
  const { parts } = screen.backend.keep(packages).find(5504)
  // The labels of the chosen answers come first, then the value of each field. One agreement, an
  // empty field and a typed 9.5 give three entries; without the agreement two are left.
  const chosen = () => [
    ...[...screen.root.querySelectorAll('.answers .van-button--primary')].map(({ textContent }) =>
      textContent?.trim(),
    ),
    ...[...screen.root.querySelectorAll<HTMLInputElement>('.answers input')].map(one => one.value),
  ]
  await screen.tap('同意活动价', 0)
  const own = screen.root.querySelectorAll<HTMLInputElement>('.answers input')[1]!
  own.value = '9.5'
  own.dispatchEvent(new Event('input', { bubbles: true }))
  await screen.settle()
  const comeBack = async (page: string, query: Record<string, unknown>) => {
    await relaunch(page, query)
    await screen.settle()
    await screen.tap('继续填写')
  }
  await relaunch('/pages/my/my')
  await comeBack(invitation, { activityId: 5504 })
  expect(chosen()).toEqual(['同意活动价', '', '9.5'])
  await relaunch('/pages/my/my')
  // The price changes while the draft lies unfinished. The typed 9.5 is offered again, but the
  // agreement is not, because it was given to another price.
  parts[2]!.price = 4
  await comeBack(invitation, { activityId: 5504 })
  expect(chosen()).toEqual(['', '9.5'])
  // Nor does the price change under an agreement while another page is open.
  await screen.tap('同意活动价', 0)
  await openPage('/pages/caozuoshuomin/caozuoshuomin')
  await screen.wait(60_000)
  // Now the page itself stays open underneath and rereads the price on return. The new 3 must
  // show, and the agreement to 4 must be gone.
  parts[2]!.price = 3
  await goBack()
  await screen.settle()
  expect(screen.text).toContain('￥3.000')
  expect(chosen()).toEqual(['', '9.5'])

  const editor = '/pages/huodongshezhi/edit_package/edit_package'
  // The editor keeps drafts as well: a typed 7 that was never saved is back after 继续填写.
  await relaunch(editor, { activityId: 5501 })
  await screen.settle()
  const field = screen.root.querySelectorAll('input')[1]!
  field.value = '7'
  field.dispatchEvent(new Event('input', { bubbles: true }))
  await screen.settle()
  await relaunch('/pages/my/my')
  await comeBack(editor, { activityId: 5501 })
  expect(screen.root.querySelectorAll('input')[1]!.value).toBe('7')
})
