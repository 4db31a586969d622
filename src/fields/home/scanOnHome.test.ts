/*
 * Checks where a scan on the home page leads, from the splitting of a goods code to the page that
 * opens in the end. Most tests go through scanAtHome, which opens the home page as a member, lets
 * the test prepare replies and then enters the code in the simulated scanner. The outcome is read
 * from the top page, the requests sent or the values stored.
 */
import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { goodsCode } from '@/common/goodsCode'
import { topPage } from '@/common/navigation'
import { getStored } from '@/common/storage'

// A scale's label carries goods and weight: 0034000650 is goods 34 with weight 650, both without
// their leading zeros. The weight is text in that case, while goods that aren't weighed get the
// number 1. A comma ends the goods code, so AB12,9988 is AB12.
test.each([
  ['AB12,9988', 'AB12', 1, 'AB12,9988', false],
  ['210034006500', '210034', '650', '', true],
  ['6901234567892', '6901234567892', 1, '6901234567892', false],
  ['69012345', '69012345', 1, '', false],
  ['0034000650', '34', '650', '0034000650', true],
])('goods code %s', (code, bianma, weight, number, isweight) => {
  expect(goodsCode(code)).toEqual({ bianma, weight, number, isweight })
})

async function scanAtHome(code: string, prepare?: (screen: OpenedScreen) => void) {
  const screen = await openScreen('/pages/index/index_xinban', { as: 'member' })
  // Replies are prepared after the home page has loaded and before the scan, so that they meet the
  // requests of the scan and not those of the page's own start.
  prepare?.(screen)
  await scan(screen, code)
  return screen
}
async function scan(screen: OpenedScreen, code: string) {
  await screen.tap(screen.root.querySelector('[aria-label=扫一扫]')!)
  await screen.type('模拟扫码：输入编码', code)
  // The first match for 扫码 is not the button that confirms, hence the index.
  await screen.tap('扫码', 1)
}

test('goods are bought at the store that the member has chosen', async () => {
  await scanAtHome('6901234567892')
  // buy passes objects and a number, but the query of a page holds text. The store and the message
  // come as JSON and isVip as '1'.
  const { store, isVip, message } = topPage.value!.query as Record<string, string>
  expect(topPage.value!.address).toBe('/pages/scanBarCode/index')
  expect(JSON.parse(store!)).toMatchObject({ communityId: 6001, communityName: '河畔自助店' })
  expect([isVip, JSON.parse(message!).bianma]).toEqual(['1', '6901234567892'])
})

// A stated refusal means that the user is no member. A lost answer says nothing about it, so the
// member keeps the prices for members.
test.each([
  ['whoever is no member can buy as well', { code: 500, msg: '您还不是会员' }, '0'],
  ['members stay members after a lost answer', 'no reply', '1'],
])('%s', async (_, reply, isVip) => {
  await scanAtHome('69012345', screen => screen.reply('experienceshovip/memberinfo', reply))
  expect(topPage.value).toMatchObject({ address: '/pages/scanBarCode/index', query: { isVip } })
})

test("a scale's label means nothing before a store is chosen", async () => {
  const data = { 'offline/switch/offlineStore1': null }
  const screen = await openScreen('/pages/index/index_xinban', { as: 'member', data })
  // This label is goods 34 with weight 650. For weighed goods buy needs a chosen store, while a
  // code such as 6901234567892 would go on without one.
  await scan(screen, '0034000650')
  expect(topPage.value!.address).toBe('/pages/ditutiyandian/ditutiyandian')
  expect(screen.text).toContain('请先选择自助店')
})

const own = `${location.origin}/#`
const memberCode = `${own}/pages/index/index_xinban`
const invitation = '/pages/management/addcompany?companyId=7&organizeId=9&name=%22%E5%88%98%22'

// An empty page stands for a code that is refused, which leaves the home page on top. The foreign
// invitation has the right path behind another host, and isInvitation compares the beginning of
// the link.
test.each([
  ['an invitation', own + invitation, '/pages/management/addcompany'],
  ['a foreign invitation', `https://elsewhere.cn/#${invitation}`, ''],
  ['another page of ours', `${own}/pages/my/my?companyId=7&name=1`, ''],
  ['something else', 'https://elsewhere.cn/dish?id=7', ''],
  ['a payment elsewhere', 'https://elsewhere.cn/pay7', ''],
  ['a merchant', `${memberCode}?id=9&shid=2001`, '/pages/selfshouyin/selfshouyin'],
  [
    'a merchant who collects money',
    `${own}/pages/selfshouyin/selfshouyin?shid=2001`,
    '/pages/selfshouyin/selfshouyin',
  ],
  [
    'the goods of a merchant',
    `${memberCode}?id=9&shid=2202&showdetail=2&hyid=2`,
    '/pages/dinedianpuIndex/dianpuIndex',
  ],
  ['a store', `${memberCode}?id=9&shid=2101`, '/pages/pinlei/selfServiceStore'],
])('the code of %s', async (_, code, page) => {
  const screen = await scanAtHome(code)
  expect(topPage.value!.address).toBe(page || '/pages/index/index_xinban')
  if (!page) expect(screen.text).toContain('扫码失败')
})

test('a till order that waits there is paid', async () => {
  // The same link opens the store itself in the table above. An order that waits at 2101 makes it
  // lead to the checkout instead.
  await scanAtHome(`${memberCode}?id=9&shid=2101`, screen =>
    screen.reply('cashdesk/vipwaitorder', { code: 200, data: { shid: 2101 } }),
  )
  expect(topPage.value).toMatchObject({
    address: '/pages/selfshouyin/selfshouyin',
    query: { shid: '2101' },
  })
})

test('a member without a merchant can become the referrer', async () => {
  const unbound = { memberId: 1002, dpVipId: 5002 }
  const screen = await scanAtHome(`${memberCode}?id=1001&shid=-1`, screen =>
    screen.reply('experienceshovip/memberinfo', { code: 200, data: unbound }),
  )
  await screen.tap('确定')
  // The id 1001 and the shid -1 of the link go out as text, while 5002 is the dpVipId from the
  // prepared reply.
  expect(screen.sentTo('offline/updateVipPid')).toEqual([
    { dpVipId: 5002, qrcodeId: '', vipcode: '1001', merchantId: '-1' },
  ])
})

// Both links name 1005 as their owner. With showdetail=1 nothing may be stored, so the id alone
// doesn't make an invitation.
test.each([
  ['an invitation', '', '1005'],
  ['a code for the till', '&showdetail=1', undefined],
])(
  '%s: the member centre asks for its owner as the referrer, or not',
  async (_, rest, invitedBy) => {
    await scanAtHome(`${memberCode}?id=1005&shid=2001${rest}`)
    expect(getStored('huyuanids')).toBe(invitedBy)
  },
)

test.each([
  ['cashdesk/findMember', 'id=1002', '/pages/pinlei/selfServiceStore'],
  ['cashdesk/vipwaitorder', 'id=9&shid=2101', '/pages/selfshouyin/selfshouyin'],
])('a code that is scanned again at once, so that %s refuses', async (path, query, page) => {
  const screen = await scanAtHome(`${memberCode}?${query}`, screen => {
    // Prepared replies are used up in turn. For the order the refusal comes first and the waiting
    // order second, so the checkout opens only if the page asks again.
    screen.reply(path, { code: 500, msg: '操作已生效，请勿重复操作！' })
    if (path.includes('order')) screen.reply(path, { code: 200, data: { shid: 2101 } })
  })
  await screen.wait(1000)
  expect(topPage.value!.address).toBe(page)
})

test("a promoter's code leads into the team", async () => {
  // Both id and shid are empty, so scanOnHome passes over the branch for members and takes the one
  // for nameid.
  const screen = await scanAtHome(`${memberCode}?nameid=1007&vipid=VM100007&id=&shid=`)
  // The code for arrivals is loaded on demand, so the question can appear after the screen has
  // settled. Polling waits for it.
  await expect.poll(() => screen.text).toContain('确定加入该推广人的团队吗？')
  await screen.tap('确定')
  expect(screen.sentTo('promotion/UpdatezhaoshangTeam')).toEqual([
    { nameId: '1007', vipId: 'VM100007' },
  ])
})

test("a guest is told to scan a promoter's code again after the login", async () => {
  const screen = await openScreen('/pages/index/index_xinban', { as: 'nobody' })
  await scan(screen, `${memberCode}?nameid=1007&vipid=VM100007&id=&shid=`)
  expect(topPage.value!.address).toBe('/pages/login/login')
  expect(screen.text).toContain('登录后请再扫一次')
})

test('each code has its own patience with an unsettled check', async () => {
  const unsettled = (screen: OpenedScreen) => {
    // Null data leaves the check unsettled, so the page asks again. Sixty-one replies keep it
    // waiting for the 31 seconds below, which makes about half a second for each check.
    for (let reply = 0; reply < 61; reply++)
      screen.reply('experienceshovip/CodeIsStore', { code: 200, data: null })
  }
  const screen = await scanAtHome(`${memberCode}?id=9&shid=2001`, unsettled)
  await screen.wait(31_000)
  const checks = () => screen.sentTo('experienceshovip/CodeIsStore').length
  expect(checks()).toBe(61)
  unsettled(screen)
  await scan(screen, `${memberCode}?id=9&shid=2001`)
  await screen.wait(31_000)
  // 2 × 61 = 122. A count carried over from the first scan would end the second one early.
  expect(checks()).toBe(122)
})
