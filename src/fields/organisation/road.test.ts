/*
 * Walks through the organisation screens: permission groups, roles, rights to reports and prices,
 * departments, joining a company and merchants' staff. Each test opens one screen, acts by visible
 * text, and checks the backend's records, the calls sent or the text. The record arrays are the
 * live ones of the screen's backend, so a reference taken at the start shows later changes. Long
 * tests go on to further panels with that same backend, and their steps build on one another, so
 * their order matters.
 */
import { type AccountName, createBackend } from '@backend'
import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { goBack, openPage, relaunch } from '@/common/navigation'
import { companiesOf } from '../../../backend/records/companies'
import { merchantsOf } from '../../../backend/records/merchants'
import { rightsOf } from '../../../backend/records/rights'

/**
 * Opens another panel without a new backend, so what earlier steps stored is still there. Settling
 * lets its first loading finish before anything is tapped.
 */
async function goTo(screen: OpenedScreen, component: string) {
  await relaunch('/pages/jinhuodan/yemian', { componentDetail: { component, name: component } })
  await screen.settle()
}
/** Finds somebody in the sheet that is open. */
async function find(screen: OpenedScreen, field: string, { uname = '', phone = '' }) {
  // Searches by phone number and taps the row that shows both name and number, so the row cannot
  // be mistaken for a namesake's.
  await screen.type(field, phone)
  await screen.tap('搜索')
  await screen.tap(`${uname} ${phone}`)
  await screen.tap('确认')
}
/**
 * Gives the members in the order of the accounts named, which the callers rely on when they take
 * the array apart.
 */
const members = ({ backend }: OpenedScreen, ...accounts: AccountName[]) =>
  accounts.map(account => backend.member(account))
/**
 * Pages lying beneath the current one are inert; leaving them out keeps a label there from being
 * found first.
 */
const label = (screen: OpenedScreen, text: string) =>
  screen.root.querySelector(`.page:not([inert]) [aria-label="${text}"]`)!

test('groups and roles are made, renamed, emptied and deleted where they were chosen', async () => {
  const screen = await openScreen('quanxianzu')
  // Both arrays are changed in place by the backend. A new entry is appended, which is why at(-1)
  // finds it below.
  const { groups, roles, role, functions } = rightsOf(screen.backend)
  const drivers = groups.find(({ name }) => name === '司机权限组')!
  await screen.tap(drivers.name)
  await screen.tap('新增下级')
  await screen.type('2到16个字', '夜班司机组')
  await screen.tap('确定')
  expect(groups.at(-1)).toMatchObject({ pid: drivers.id, name: '夜班司机组' })
  // The parent is still the chosen one after its child was added, so the question must warn of the
  // groups below as well. Cancelling keeps both for the next steps.
  await screen.tap('删除')
  expect(screen.text).toContain('“司机权限组”和它下面的权限组')
  await screen.tap('取消')
  await screen.tap('夜班司机组')
  await screen.tap('重命名')
  await screen.type('2到16个字', '早班司机组')
  await screen.tap('确定')
  expect(groups.at(-1)).toMatchObject({ name: '早班司机组' })
  await screen.tap('删除')
  await screen.tap('确定')
  expect(groups.map(({ name }) => name)).not.toContain('早班司机组')

  // Gives the group a second role, so that removing entry 1 can show that 205 keeps its place.
  role(206).groups.push(drivers.id)
  await screen.tap(drivers.name)
  await screen.tap('关联角色')
  await screen.tap('移除', 1)
  await screen.tap('确定')
  expect(roles.filter(one => one.groups.includes(drivers.id)).map(({ c1 }) => c1)).toEqual([205])

  await goTo(screen, 'jueseguanli')
  await screen.tap('商户')
  await screen.tap('新增角色')
  await screen.type('角色名称', '领班')
  await screen.tap('确定')
  // The type tapped before, 商户, must go along: the new role carries its dictId.
  expect(roles.at(-1)).toMatchObject({ roleName: '领班', dictId: 30102 })
  await screen.tap('领班')
  await screen.tap('重命名')
  await screen.type('角色名称', '店长')
  await screen.tap('确定')
  expect(roles.at(-1)).toMatchObject({ roleName: '店长' })
  await screen.tap('删除')
  await screen.tap('确定')
  expect(roles.map(({ roleName }) => roleName)).not.toContain('店长')

  const [driver, sales] = members(screen, 'driver', 'sales')
  // A second member joins the driver's role, so that taking one out can be told from emptying it.
  role(205).members.push(sales!.memberId)
  await screen.tap('司机')
  await screen.tap('人员')
  await screen.tap(sales!.uname)
  await screen.tap('移除人员')
  await screen.tap('确定')
  expect(role(205).members).toEqual([driver!.memberId])

  await goTo(screen, 'jianzu')
  // Asks the backend anew at each call, as the order is what changes: the first two names must
  // have swapped after 上移.
  const names = async () => (await functions()).map(({ name }) => name).slice(0, 2)
  const [first, second] = await names()
  await screen.tap(second!)
  await screen.tap('上移')
  expect(await names()).toEqual([second, first])
})

test('rights to reports and prices are given to one person and taken from the same', async () => {
  const screen = await openScreen('shopsetting')
  const { phone, uname } = screen.backend.member('service')
  await screen.tap('新增')
  await screen.tap(label(screen, '水果'))
  await screen.tap('确定')
  // A form that was begun isn't dropped at once. 继续填写 returns to it, and 水果 must still be chosen
  // when it is sent.
  await screen.tap('取消')
  await screen.tap('继续填写')
  await screen.type('请输入员工手机号', phone)
  await screen.type('返佣比例，可不填', '4')
  await screen.tap('确认')
  await screen.tap(uname)
  // The person already had 根茎类 and 瓜果类; the new class joins them instead of taking their place.
  expect(screen.text).toContain('根茎类 瓜果类 水果 4%')
  await screen.tap(label(screen, '删除瓜果类'))
  await screen.tap('确定')
  expect(screen.text).toContain('根茎类 水果 4%')
  await screen.tap('一键删除')
  await screen.tap('确定')
  // The first person's are shown now.
  expect(screen.text).toContain('叶菜类 3%')
  expect(screen.text).not.toContain(uname)

  await goTo(screen, 'jiesuanjiaquanxian')
  // Entry 1 is the second rule, and its number is sent as a string.
  await screen.tap('删除', 1)
  await screen.tap('确定')
  expect(screen.sentTo('settlementprice/remove')).toEqual([{ id: '2' }])
})

test('a night shift for one department is not taken for that of another, whose answer was lost', async () => {
  let isLost = true
  const screen = await openScreen('bumenguanli', {
    answer(response, path) {
      // The backend has already made the department when its answer is lost, so a repeated request
      // might be taken for one already done.
      if (isLost && path.endsWith('organize/add')) throw new TypeError('Failed to fetch')
      return response
    },
  })
  for (const department of ['仓配部', '客服部']) {
    await screen.tap(department)
    await screen.tap('创建子部门')
    await screen.type('请输入内容', '夜班')
    await screen.tap('确定')
    // Only the first round leaves its form open, because its answer never came.
    if (isLost) await screen.tap('取消')
    isLost = false
  }
  expect(screen.text).not.toContain('没有收到')
  // Same name, different parent: the second request must really go out, and no notice about the
  // lost answer may remain.
  expect(screen.sentTo('organize/add')).toHaveLength(2)
})

test('departments are built and moved, and each of their heads has a task of their own', async () => {
  const screen = await openScreen('bumenguanli')
  const records = companiesOf(screen.backend)
  // Looks the department up by its present name each time, so a rename shows as the old entry
  // under a new name.
  const unit = (name: string) => records.units.find(one => one.name === name)
  await screen.tap('仓配部')
  await screen.tap('创建子部门')
  await screen.type('请输入内容', '夜班')
  await screen.tap('确定')
  expect(unit('夜班')).toMatchObject({ companyId: 401, parentId: 502, level: 2 })
  await screen.tap('夜班')
  await screen.tap('重命名')
  await screen.type('请输入内容', '早班')
  await screen.tap('确定')
  await screen.tap('移动部门')
  await screen.tap('邻鲜供应链有限公司')
  await screen.tap('移到这里')
  // Directly below the company there is no parent department: parentId turns from 502 into -1, and
  // level from 2 into 1.
  expect(unit('早班')).toMatchObject({ companyId: 401, parentId: -1, level: 1 })
  await screen.tap('早班')
  await screen.tap('删除')
  await screen.tap('是')
  expect(unit('早班')).toBeUndefined()

  const [sales, driver, warehouse] = members(screen, 'sales', 'driver', 'warehouse')
  const managementDetail = records.companies[0]
  await openPage('/pages/management/memberDepartments', { managementDetail })
  await screen.settle()
  await screen.tap('仓配部')
  await screen.tap('添加子部门')
  await screen.type('部门名称', '冷链')
  await screen.tap('部门主管')
  await find(screen, '搜索姓名/手机号...', sales!)
  await screen.tap('完成')
  await screen.wait(800)
  expect(unit('冷链')).toMatchObject({ parentId: 502, managerCcno: sales!.ccno })
  await screen.tap('添加成员')
  await screen.tap('手机号添加')
  await find(screen, '搜索手机号/名称..', sales!)
  expect(records.memberships.at(-1)).toMatchObject({ unitId: 502, ccno: sales!.ccno })
  await goBack()
  await screen.settle()
  await screen.tap('更多')
  await screen.tap('设置部门负责人')
  await screen.tap(driver!.uname)
  await screen.tap('确定')
  await screen.tap('更多')
  await screen.tap('门店负责人')
  await screen.tap(warehouse!.uname)
  await screen.tap('确认')
  // The two heads are kept differently: the manager by ccno, the store's head by the number of
  // their membership, which has to be looked up here.
  const place = records.memberships.find(({ ccno }) => ccno === warehouse!.ccno)!
  expect(unit('仓配部')).toMatchObject({
    managerCcno: driver!.ccno,
    storeHead: place.organizeMemberId,
  })
})

test('whoever applies second joins, and the chosen company alone lets everybody in', async () => {
  const screen = await openScreen('chengyuanjiaru')
  const { applications, companies } = companiesOf(screen.backend)
  await screen.tap('申请记录')
  await screen.tap('通过', 1)
  // Only the second application is let through; the first still waits with 0.
  expect(applications.map(({ state }) => state)).toEqual([0, 1, 2])
  await screen.tap('其他设置')
  await screen.tap('邻鲜供应链有限公司')
  await screen.tap('河畔自助店管理公司')
  await screen.tap(label(screen, '成员加入需审核'))
  // 101 asks for approval and 100 lets everybody in. Only the company chosen in the list may
  // change.
  expect(companies.map(({ sfSh }) => sfSh)).toEqual([101, 100, 101])
  expect(screen.text).toContain('已关闭成员加入需要审核')
})

test('a company that lets everybody in, without an answer, does so after the next tap, too', async () => {
  // Set.delete is true just once for the path, so the first change is stored without an answer and
  // later calls go through.
  const lost = new Set(['/company/updateShType'])
  const screen = await openScreen('chengyuanjiaru', {
    answer: (response, path) => (lost.delete(path) ? new Response('', { status: 502 }) : response),
  })
  await screen.tap('其他设置')
  const [company] = companiesOf(screen.backend).companies
  // Kept as a value, since the company is a live record that the taps below change.
  const before = company!.sfSh
  // The second tap has to start from what was stored, 100, and so asks whether approval is needed
  // again. Nobody answers, and the company stays at 100.
  for (const _ of [1, 2]) await screen.tap(label(screen, '成员加入需审核'))
  expect(screen.text).toContain('成员加入改为需要审核吗？')
  expect([before, company!.sfSh]).toEqual([101, 100])
})

test('whoever works on their second company invites into that one', async () => {
  const backend = createBackend()
  const { qyId } = companiesOf(backend).companies[1]!
  const screen = await openScreen('chengyuanjiaru', { backend, stored: { companyId: qyId } })
  expect(screen.text).toContain('河畔自助店管理公司')
})

test('somebody works for a merchant, another one looks after it, and a third one leaves', async () => {
  const staff = '/pages/gongnengbuchong/gongyingshangrenyuanadd/renyuanliebiao'
  const screen = await openScreen(staff, { query: { gysid: 2003 } })
  const { detail } = merchantsOf(screen.backend).find(2003)
  const [sales, service] = members(screen, 'sales', 'service')
  await screen.tap('添加人员')
  await find(screen, '搜索手机号/名称..', sales!)
  await screen.tap('授权管理人')
  await find(screen, '搜索手机号/名称..', service!)
  // Looking after a merchant is sent as a right of its own; the person given it does not appear
  // among the staff compared below.
  expect(screen.sentTo('supplier/addAuth')).toEqual([{ gysId: '2003', ryId: service!.ccno }])
  // Takes out the second of the staff, so the supplier's own entry and the newly added one remain,
  // in that order.
  await screen.tap('删除', 1)
  await screen.tap('确定')
  const { ccno } = screen.backend.member('supplier')
  expect(detail.merchantRys.map(({ id }: { id: string }) => id)).toEqual([ccno, sales!.ccno])
})

test('whoever adds staff to one of two branches of a name reads the address of that one', async () => {
  // Two branches alike in name, numbered 2003 and 2004: only the address tells which one was
  // opened.
  const rows = ['书院路 88 号', '湘雅路 5 号'].map((supplierAddress, place) => ({
    gysId: 2003 + place,
    supplierName: '橘洲水站',
    supplierAddress,
  }))
  const screen = await openScreen('shanghuliebiao', {
    answer: (response, path) =>
      path.endsWith('getsupplierlist') ? Response.json({ code: 200, reslut: rows }) : response,
  })
  await screen.tap('人员列表', 1)
  expect(screen.text).toContain('所属供应商:橘洲水站 湘雅路 5 号')
})

test('a person who gets a class of goods once more keeps its percentage, unless another is typed', async () => {
  const screen = await openScreen('categorysetting')
  // An empty rebate leaves the field untouched, which is the case where the stored 3% has to
  // survive.
  const add = async (rebate: string) => {
    await screen.tap('新增')
    await screen.tap('叶菜类')
    await screen.tap('确定')
    const { phone } = screen.backend.members.find(({ memberId }) => memberId === 1007)!
    await screen.type('请输入员工手机号', phone)
    if (rebate) await screen.type('返佣比例，可不填', rebate)
    await screen.tap('确认')
  }
  await add('')
  expect(screen.text).toContain('叶菜类 3%')
  // The same class for the same person again, now with a number typed: 5% takes the place of 3%.
  await add('5')
  expect(screen.text).toContain('叶菜类 5%')
})
