/*
 * Edits customers from the staff's side and from the owner's, and checks what is sent, what stays
 * untouched and who sees the result. Several tests change the backend's record directly while a
 * form is open, standing in for somebody else at work. Saving must then neither undo that change
 * nor store the typed text on another shop. The rest concerns the question about the map position
 * and the views that must agree after saving.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { goBack, openPage } from '@/common/navigation'
import { newMoment } from '@/components/useFresh'
import { customerShopsOf } from '../../../../backend/records/customerShops'

const PAGE = '/pages/gongnengbuchong/kehuxinxixiugai/xiugaixinxi'

test('staff correct a customer without a position: it stays open, the new address is checked, the rest stays', async () => {
  const screen = await openScreen('ziliaobiangen', { as: 'sales' })
  openPage(PAGE, { htid: 4014 })
  await screen.settle()
  await screen.tap('修改')
  await screen.type('收货地址', '岳麓区尖山路 25 号')
  // The landmark is changed only after the form has been filled, so a form that sent back its old
  // copy would wipe it out. The position of this customer is empty and has to go out empty.
  const shop = customerShopsOf(screen.backend).find(4014)!
  shop.zdmj = '红色招牌旁'
  await screen.tap('保存')
  expect(screen.sentTo('web/myhome/profile/info/update1')).toMatchObject([
    { htid: 4014, dprid: 7014, jd: '', wd: '', xid: 430104, shdz: '岳麓区尖山路 25 号' },
  ])
  expect(shop.zdmj).toBe('红色招牌旁')
  goBack()
  await screen.settle()
  await screen.tap('搜索')
  expect(screen.text).toMatch(/KH4014 核对 改前地址 岳麓区尖山路 21 号 改后地址 岳麓区尖山路 25 号/)
})

test('an address that is changed without its point on the map is asked about', async () => {
  const screen = await openScreen(PAGE, { as: 'sales', query: { htid: 4002 } })
  await screen.tap('修改')
  await screen.type('收货地址', '岳麓区尖山路 25 号')
  await screen.tap('保存')
  // This answer leads back to the form without sending anything; only the other one lets the same
  // address through.
  await screen.tap('去改位置')
  expect(screen.sentTo('web/myhome/profile/info/update1')).toEqual([])
  await screen.tap('保存')
  await screen.tap('位置没变')
  expect(screen.sentTo('web/myhome/profile/info/update1')).toHaveLength(1)
})

test('the photo of the own record keeps a single address in front', async () => {
  const screen = await openScreen(PAGE, { as: 'restaurant', query: { htid: 4004 } })
  await screen.tap('本账号信息')
  // Each round leaves the view and returns, so the second save starts from what the first one
  // stored. If the host were put in front each time, the second address would differ from the
  // first.
  for (const _ of [1, 2]) {
    await screen.tap('保存')
    await screen.tap('确定')
    await screen.tap('客户资料')
    await screen.tap('本账号信息')
  }
  const sent = screen.sentTo('web/myhome/profile/info/update').map(({ wjlj }) => wjlj)
  expect(sent).toEqual([expect.stringMatching(/^https?:\/\/[^/]+\/Corvid\/🏮$/), sent[0]])
})

test('what is typed for the own shop is not stored on the one that has become the default since', async () => {
  const screen = await openScreen(PAGE, { as: 'restaurant', query: { htid: 4004 } })
  const { bindings } = customerShopsOf(screen.backend)
  const other = bindings.find(({ memberId, current }) => memberId === 1001 && !current)!
  // Looks the fields up at each call, since the form may be filled again or drawn anew between two
  // looks.
  const texts = () =>
    [...screen.root.querySelectorAll<HTMLInputElement>('input[placeholder=请输入]')].map(
      ({ value }) => value,
    )
  await screen.tap('本账号信息')
  const [shop] = texts()
  await screen.type('联系人', '小陈')
  // Moves the default to the other shop behind the open form, for this member alone. Saving must
  // then send nothing and show the other shop, without the name typed for the first.
  for (const one of bindings) if (one.memberId === 1001) one.current = one === other
  await screen.tap('保存')
  await screen.tap('确定')
  expect(screen.sentTo('web/myhome/profile/info/update')).toEqual([])
  expect(texts()[0]).not.toBe(shop)
  expect(texts()).not.toContain('小陈')
})

test('what a customer moves while the open form waits behind a phone call is not moved back', async () => {
  const screen = await openScreen(PAGE, { as: 'sales', query: { htid: 4002 } })
  await screen.tap('修改')
  const shop = customerShopsOf(screen.backend).find(4002)!
  Object.assign(shop, { shdz: '岳麓区新民路 8 号', jd: '112.91' })
  // The long wait and the new moment make the open form ask for the record again. Only then is the
  // contact typed, so the save has to join the typed name with the address that was moved
  // meanwhile.
  await screen.wait(70_000)
  newMoment()
  await screen.settle()
  await screen.type('联系人', '小陈')
  await screen.tap('保存')
  expect(screen.sentTo('web/myhome/profile/info/update1')).toMatchObject([
    { lxr: '小陈', shdz: '岳麓区新民路 8 号', jd: '112.91' },
  ])
})

test('what an account saves of its own shop is what the views beside it and everybody else read', async () => {
  const screen = await openScreen(PAGE, { query: { htid: 4011 } })
  const { backend } = screen
  // Opened once before the save, so that this view has already shown the old values and must give
  // them up.
  await screen.tap('本账号店铺')
  await screen.tap('本账号信息')
  const typed = { 客户名称: '湘味小馆(新店)', 手机号码: '13811112222' }
  for (const [field, text] of Object.entries(typed)) await screen.type(field, text)
  await screen.type('详细地址', '天心区黄兴中路 90 号')
  await screen.tap('保存')
  await screen.tap('确定')
  await screen.tap('位置没变')
  for (const view of ['客户资料', '本账号店铺']) {
    await screen.tap(view)
    expect(screen.text).toMatch(/湘味小馆\(新店\).*13811112222.*天心区黄兴中路 90 号/)
  }

  const owner = await openScreen('/pages/my/xiugaixinxi', { as: 'restaurant', backend })
  expect(owner.text).toContain('湘味小馆(新店) 企业地址 13811112222')
  await owner.tap(owner.root.querySelectorAll('[aria-label=修改]')[1]!)
  await owner.type('收货地址', '天心区黄兴中路 92 号')
  await owner.tap('保存')
  await owner.tap('位置没变')
  const sales = await openScreen('ziliaobiangen', { as: 'sales', backend })
  // The later change stands first, and its old address is the one saved in the first step. Both
  // changes to the same shop remain in the list.
  expect(sales.text).toMatch(
    /^.*? 1. KH4011 核对 改前地址 天心区黄兴中路 90 号 改后地址 天心区黄兴中路 92 号 .* 2. KH4011 /,
  )
})
