/*
 * Follows what staff do on one screen to the places where others read it. The tests that cross
 * roles keep one backend: either it is handed to the next `openScreen`, or another login is
 * granted on it and the app is relaunched. Order matters there, since the later screens read what
 * the earlier steps have stored.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { goBack, relaunch } from '@/common/navigation'
import { grantLogin } from '@/state/session'
import type { AccountName } from '../../../backend/records/accounts'
import { afterSalesOf } from '../../../backend/records/afterSales'

test('a malicious case is settled with all its costs, and the shop and its complaints tell so', async () => {
  const screen = await openScreen('shouhouIndex', { as: 'service' })
  const { backend } = screen
  // Places count from 0, so this opens the second waiting case; the next test settles the first.
  await screen.tap('去处理', 1)
  await screen.tap('取回')
  await screen.type('取回原因', '整箱带回')
  await screen.type('运费', '15')
  await screen.type('其他费用', '7')
  await screen.type('补发数量', '2')
  await screen.tap('责任方')
  await screen.tap('公司', 0)
  await screen.type('分拣', '3')
  await screen.tap('老谭')
  await screen.tap('小贺')
  for (const mark of ['拉黑客户', '恶意售后'])
    await screen.tap(screen.root.querySelector(`[aria-label=${mark}]`)!)
  await screen.tap('提交')
  await screen.tap('确定')
  // Amounts and staff numbers are lists that pair up by place: 3 belongs to VM100106, and 29.8
  // stands against the empty entry after the comma. The spreads merely group the fields; together
  // they form one object.
  expect(screen.sentTo('other/992817')).toMatchObject([
    {
      ...{ mxid: 890_004, zbid: 880_004, bili: '50', tkje: '22.80', yunfei: '15', bufashul: '2' },
      ...{ sfqh: '100', quhuiyy: '整箱带回', clyj: '两条死鱼', riqi: '2026-12-23 00:00:00' },
      ...{ zrrid: 1862, jines: '3,29.8', ryids: 'VM100106,' },
    },
  ])
  // The mark is a call of its own. It names the case by the same two numbers as the settlement,
  // 880_004 and 890_004, and adds the order's line and the shop.
  expect(screen.sentTo('kefushouhou/markMaliciousAftersale')).toEqual([
    { ddmxId: 10_010_202, htId: 4001, shouhouhuizongId: 880_004, shouhoumingxiId: 890_004 },
  ])
  expect([...afterSalesOf(backend).blocked]).toEqual([4001])

  await screen.tap('餐馆')
  // A phone number finds its restaurant even when typed with spaces. The search is emptied
  // afterwards because the next step needs two rows.
  await screen.type('合同餐馆名称搜索', '139 0000 1002')
  await screen.tap('搜索')
  expect(screen.root.querySelectorAll('article .name')).toHaveLength(1)
  await screen.type('合同餐馆名称搜索', '')
  await screen.tap('搜索')
  const [first, second] = [...screen.root.querySelectorAll('article .name')].map(
    one => one.textContent!,
  )
  // The button of the second row must open the second restaurant; a mix-up would offer the coupon
  // to the first.
  await screen.tap('申请券', 1)
  expect(screen.text).toContain(second)
  expect(screen.text).not.toContain(first)
  goBack()
  // The list has to be back before its buttons are tapped again.
  await screen.settle()
  await screen.tap('客诉', 0)
  await screen.tap('查看明细')
  expect(screen.text).toContain('1/4')
  await screen.tap('责任人')
  await screen.tap('公司')
  await screen.tap('搜索')
  // Of the four complaints one is left once the company is chosen as the bearer: the fish just
  // settled, with its refund of 22.80 read as 22.8.
  expect(screen.text).toMatch(/1\/1 下一页 商品 草鱼 .* 赔偿金额 22.8 /)

  // The restaurant logs in on the same backend, so it finds the settled case. The relaunch opens
  // its page under the new login.
  grantLogin(backend.grant(backend.member('restaurant')))
  await relaunch('/pages/index/shouhoufuwu')
  await screen.settle()
  await screen.tap('已完成')
  await screen.tap('草鱼')
  await screen.tap('处理详情')
  expect(screen.text).toMatch(
    /草鱼 已通过 .* 备注 两条死鱼 商品图片 退款 22.80元 .* 处理人 客服 唐敏/,
  )
})

test('who bears the cost, what staff noted and what pieces come to is read by all', async () => {
  const screen = await openScreen('shouhouIndex', { as: 'service' })
  const { backend } = screen
  await screen.tap('去处理', 0)
  await screen.type('补偿数量', '3')
  await screen.type('备注原因', '照片已核对')
  await screen.tap('责任方')
  await screen.tap('公司', 0)
  await screen.tap('提交')
  await screen.tap('确定')
  // The remark typed above serves as the key, since the test doesn't know which number the first
  // case has. It is found only if the settlement was stored.
  const one = afterSalesOf(backend).cases.find(({ remark }) => remark === '照片已核对')!
  // Passing `backend` on is what lets each role see this case.
  const opened = (name: string, as: AccountName, query = {}) =>
    openScreen(name, { as, query, backend })
  const bearer = await opened('/pages/index/shouhou3', 'service', { params: one })
  expect(bearer.text).toContain('客户说明 碎了两个')
  const shop = await opened('/pages/dianpuziliao/dianpuziliao', 'sales', { htid: one.htid })
  await shop.tap('售后记录')
  expect(shop.text).toContain('照片已核对 处理人：客服 唐敏 责任人：公司')
  const own = await opened('/pages/index/shouhoufuwu', 'member')
  for (const text of ['已完成', '土鸡蛋', '处理详情']) await own.tap(text)
  // Three pieces come to 9.00, so 3.00 apiece.
  expect(own.text).toContain('补偿数量 3件 9.00元')
})

test('staff add and correct answers and numbers, each by itself', async () => {
  const screen = await openScreen('wendaliebiao', { as: 'service' })
  await screen.tap('新增')
  await screen.type('序号', '3')
  await screen.type('问', '能开发票吗？')
  await screen.type('答', '能')
  await screen.tap('确定')
  await screen.tap('编辑', 1)
  await screen.type('答', '当天退款')
  await screen.tap('确定')
  // The new answer was added before the second was edited. Both must show, in the order of their
  // numbers, with the question of the edited one unchanged.
  expect(screen.text).toMatch(
    /上午送到.* 2\. 收到的菜不新鲜怎么办？ 当天退款 .* 3\. 能开发票吗？ 能 /,
  )

  await relaunch('/pages/fuwudianhua/fuwudianhuaindex')
  await screen.settle()
  await screen.tap('编辑', 1)
  await screen.type('电话', '0731-88880009')
  await screen.tap('确定')
  // Though just the phone number was typed, the whole record goes out. The position is sent as
  // text, the id as a number.
  expect(screen.sentTo('fuwudianhua/xiugaidianhua')).toEqual([
    {
      ...{ id: 2, paixu: '2', mingcheng: '售后热线', dianhua: '0731-88880009' },
      ...{ kaishishijian: '00:00', jieshushijian: '23:59' },
    },
  ])
  await screen.tap('增加')
  const typed = { 序号: '3', 客服: '小唐', 电话: '0731-88880003' }
  for (const [field, text] of Object.entries(typed)) await screen.type(field, text)
  await screen.tap('确定')
  // No hours were typed for the new number, so it is shown as open from 00:00 to 23:59.
  expect(screen.text).toMatch(/2\. 售后热线 0731-88880009 .* 3\. 小唐 0731-88880003 00:00-23:59/)
  const customer = await openScreen('my', { as: 'restaurant', backend: screen.backend })
  await customer.tap('客服')
  expect(customer.text).toMatch(/售后热线 0731-88880009 小唐 0731-88880003/)
})

test('a waiting case opens where its list is a page, too', async () => {
  const screen = await openScreen('/pages/index/shanghushouhou', { as: 'service' })
  await screen.tap('去处理')
  expect(screen.text).toContain('处理售后')
})
