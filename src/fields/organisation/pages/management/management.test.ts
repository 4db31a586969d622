/*
 * Drives the pages for companies, departments, members, stores and invitations against a test
 * backend. A test opens a screen, often with a company or department in its query, taps and types
 * by the visible text, and then checks what is shown, which calls were sent or what the backend's
 * records hold. companiesOf gives the live records, which tests also change directly to play a
 * colleague who acts at the same time. Prepared replies and answer hooks play refused and lost
 * calls. Waits let searches, delayed returns and repeated reads take place before the result is
 * checked.
 */
import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { goBack, topPage } from '@/common/navigation'
import { stepBack } from '@/components/useWayBack'
import { grantLogin, session, setInfo } from '@/state/session'
import { companiesOf } from '../../../../../backend/records/companies'

/**
 * The same company has the id 401 in the backend's records. Below it 501 is 运营部, 502 仓配部, 503 客服部,
 * and 504 the 河畔组 inside 运营部.
 */
const company = { qyId: 401, name: '邻鲜供应链有限公司', cjr: '何岚', cjrId: 'VM100009' }
const page = (name: string) => `/pages/management/${name}`

test('a department that holds somebody stays, even when a keyword hides them', async () => {
  const query = { managementDetail: company }
  const screen = await openScreen(page('memberDepartments'), { query })
  await screen.tap('客服部')
  await screen.type('搜索成员/部门', '无人')
  await screen.wait(1200)
  expect(screen.text).toContain('这一级里没有找到')
  await screen.tap('更多')
  await screen.tap('删除部门')
  // The list in sight is empty because of the keyword alone, so it must not be taken as proof that
  // the department is empty.
  expect(screen.text).toContain('当前部门下还有成员/部门,无法删除')
  expect(screen.sentTo('organize/delete')).toEqual([])
})

test('a department that is to be deleted as soon as it is open is not said to be gone', async () => {
  const query = { managementDetail: company }
  const screen = await openScreen(page('memberDepartments'), { query })
  await screen.tap('客服部')
  await screen.tap('更多')
  // The refusal meets the first reading of the department. levelRows asks through patiently, so
  // the page is expected to get the real rows a little later and to judge by those, without
  // showing this message.
  screen.reply('organize/selectLevelMore', { code: 500, msg: '操作已生效，请勿重复操作！' })
  await screen.tap('删除部门')
  expect(screen.text).not.toContain('操作已生效')
  await screen.wait(1000)
  expect(screen.text).toContain('当前部门下还有成员/部门,无法删除')
})

test('a company without a head isn’t deleted with its only department', async () => {
  // This single row replaces the backend's answer, so the list holds no row for a head. The
  // department alone has to block the deletion.
  const department = { id: 501, companyId: 401, name: '运营部', level: 1 }
  const screen = await openScreen(page('memberDepartments'), {
    query: { managementDetail: company },
    data: { 'organize/selectLevelOne': [department] },
  })
  await screen.tap('更多')
  await screen.tap('删除企业')
  expect(screen.text).toContain('当前企业下还有成员/部门,无法删除')
})

test('a department that was searched for opens with all that is in it', async () => {
  const query = { managementDetail: company }
  const screen = await openScreen(page('memberDepartments'), { query })
  await screen.type('搜索成员/部门', '运营部')
  await screen.wait(1200)
  await screen.tap('运营部')
  await screen.wait(1200)
  expect(screen.text).toContain('业务员 彭宇')
  // The empty keyword is the point: the word that found the department must not go on filtering
  // what is inside it.
  expect(screen.sentTo('organize/selectLevelMore')).toEqual([{ departmentId: '501', keyword: '' }])
})

test('the way back leads one department up before it leaves the company', async () => {
  const screen = await openScreen(page('memberDepartments'), {
    query: { managementDetail: company },
  })
  await screen.tap('运营部')
  await screen.tap('河畔组')
  // Two departments were entered, 运营部 and then 河畔组 inside it, so one step back has to land in 运营部
  // and show its members again.
  stepBack()
  await screen.settle()
  expect(screen.text).toContain('业务员 彭宇')
})

test('a department below one that was searched for lies as deep as it does', async () => {
  const query = { managementDetail: company }
  const screen = await openScreen(page('memberDepartments'), { query })
  const { units } = companiesOf(screen.backend)
  // The copy keeps the company of 501 but gets its own id, 501 as its parent and level 2, which
  // makes it a department inside 运营部.
  units.push({
    ...units.find(({ id }) => id === 501)!,
    id: 590,
    parentId: 501,
    level: 2,
    name: '夜班',
  })
  await screen.type('搜索成员/部门', '夜班')
  await screen.wait(1200)
  await screen.tap('夜班')
  await screen.tap('添加子部门')
  // The search opened 夜班 straight from the company's top, yet a child of it is added with key 3,
  // one more than its level 2. Counting the departments opened on the way would give a smaller
  // number.
  expect(topPage.value?.query).toMatchObject({ key: '3' })
})

test('a department that is gone is left, though no answer said so', async () => {
  const query = { managementDetail: company }
  const screen = await openScreen(page('memberDepartments'), {
    query,
    answer(response, path) {
      // The backend has already carried out the deletion when this runs, so the throw loses the
      // answer and not the deletion, as the check of the records below shows.
      if (path.endsWith('organize/delete')) throw new TypeError('Failed to fetch')
      return response
    },
  })
  const records = companiesOf(screen.backend)
  const service = records.units.find(({ name }) => name === '客服部')!
  // The department has to be empty first, or the page would refuse to delete it and no call would
  // be sent.
  records.memberships = records.memberships.filter(({ unitId }) => unitId !== service.id)
  await screen.tap('客服部')
  await screen.tap('更多')
  await screen.tap('删除部门')
  await screen.tap('确定')
  expect(records.units).not.toContain(service)
  expect(screen.text).toContain('运营部')
  expect(screen.text).not.toContain('客服部')
})

test('members move into the department that is chosen for them', async () => {
  // The key decides what the page does with the ticked members: 0 moves them, 1 removes them, as
  // in tests further down, and 3 makes one the head.
  const query = { key: 0, detail: company, bmId: 502 }
  const screen = await openScreen(page('transferMember'), { query })
  await screen.tap('批量转移成员')
  expect(screen.text).toContain('请选择成员')
  await screen.tap('罗师傅')
  await screen.tap('批量转移成员')
  expect(topPage.value!.address).toBe(page('moveSector'))
  await screen.tap('运营部')
  await screen.tap('确认')
  // linkMembers joins the numbers of all ticked members with commas, so a single member gives one
  // plain number here.
  expect(screen.sentTo('organize/memberadd')).toMatchObject([{ ccno: 'VM100005', organizeId: 501 }])
})

test('ticked stores are bound together, and one is unbound alone', async () => {
  const query = { managementDetail: company, bmId: 501 }
  const screen = await openScreen(page('storeManagement'), { query })
  await screen.tap('绑定门店')
  await screen.tap('麓谷自助店')
  await screen.tap('青禾联营店')
  // This reply serves one call: the first binding is refused, and the second reaches the backend.
  screen.reply('company/bindStore', { code: 500, msg: '服务繁忙', data: null })
  const bind = async () => {
    await screen.tap('绑定')
    await screen.tap('确定')
  }
  await bind()
  // What was ticked is still there for the next try.
  await bind()
  const sent = { companyId: '401', organizeId: '501', storeIds: '6002,6003' }
  expect(screen.sentTo('company/bindStore')).toEqual([sent, sent])
  // Places count from 0. The department had one store bound before this test, so the second button
  // belongs to the first of the two new ones.
  await screen.tap('解绑', 1)
  await screen.tap('确定')
  expect(screen.text).not.toContain('麓谷自助店')
  expect(screen.text).toContain('青禾联营店')
})

test('merchants are bound as merchants, to the department alone', async () => {
  const query = { managementDetail: company, bmId: 501 }
  const screen = await openScreen(page('storeManagement'), { query })
  expect(screen.text).toContain('河畔自助店 自助店 春晖街道林语路 88 号 · 3人')
  await screen.tap('联合商家绑定')
  await screen.tap('绑定联合商家')
  for (const text of ['老周鲜肉铺', '湘味小馆', '绑定', '确定']) await screen.tap(text)
  // Merchants have a call and a field of their own. Sent as storeIds, their numbers would be taken
  // for those of stores.
  expect(screen.sentTo('company/bindMerchant')).toEqual([
    { companyId: '401', organizeId: '501', merchantIds: '2002,2201' },
  ])
  expect(screen.text).toMatch(/青禾蔬菜 .*老周鲜肉铺 .*湘味小馆/)
})

// Each row gives the departments to open, the place of the article to tap and the text its details
// must show. The empty list stays at the company's top, where the head comes first.
test.each([
  [[], 0, '运营经理 何岚 邻鲜供应链有限公司 职务 企业负责人 联系方式 13800000009'],
  [['仓配部'], 1, '罗师傅 邻鲜供应链有限公司 职务 成员 联系方式 13800000005'],
])('heads and members are shown with their own phones: %s', async (units, place, shown) => {
  const query = { managementDetail: company }
  const screen = await openScreen(page('memberDepartments'), { query })
  for (const unit of units) await screen.tap(unit)
  await screen.tap(screen.root.querySelectorAll('article')[place]!)
  expect(screen.text).toContain(shown)
})

test('an invitation waits for whoever has to sign in first', async () => {
  // invitationLink writes the name as JSON, hence the quotes inside the string. The page has to
  // show it without them.
  const query = { companyId: 401, organizeId: 501, name: '"何岚"' }
  const screen = await openScreen(page('addcompany'), { as: 'nobody', query })
  expect(screen.text).toContain('何岚邀请你加入:')
  await screen.tap('加入企业', 1)
  await screen.wait(2000)
  expect(topPage.value!.address).toBe('/pages/login/login')

  // The login is granted directly instead of through the login page, and the way back then leads
  // to the invitation, which has to be still usable.
  grantLogin(screen.backend.grant(screen.backend.member('store')))
  await goBack()
  await screen.settle()
  await screen.tap('加入企业', 1)
  // Two in all, since the attempt before the login is counted as well.
  expect(screen.sentTo('applymember/apply')).toHaveLength(2)
  expect(screen.text).toContain('请等待通过')
})

test('the picker ticks the chosen company, also among those that were searched for', async () => {
  const screen = await openScreen('management')
  screen.reply('organize/selectNoTree', { code: 500, msg: '服务繁忙', data: null })
  await screen.tap('邻鲜供应链有限公司')
  await screen.type('搜索', '河畔')
  await screen.tap('取消')
  await screen.tap('邻鲜供应链有限公司')
  // The search left another company in sight while the chosen one was hidden. Cancelling must not
  // leave that other one ticked when the picker opens again.
  expect(screen.root.querySelector('[aria-label=河畔自助店管理公司][aria-checked=true]')).toBe(null)
  // With nothing ticked among the rows found, confirming has to ask for a company and not silently
  // take one.
  await screen.tap('确认')
  expect(screen.text).toContain('请选择企业')
})

test('departments of one name are told apart where stores are bound to one, or it is searched for', async () => {
  const screen = await openScreen('management')
  const { units } = companiesOf(screen.backend)
  const known = units.find(({ name }) => name === '河畔组')!
  // The copy lies below 仓配部 while the original lies below 运营部. Both have the same name, so
  // withPlaces adds the name of the department above: 590 reads 河畔组 仓配部, and 504 reads 河畔组 运营部.
  units.push({ ...known, id: 590, parentId: 502 })
  await screen.tap('邻鲜供应链有限公司')
  for (const text of ['河畔组 仓配部', '确认', '建立绑定关系']) await screen.tap(text)
  expect(topPage.value!.query).toMatchObject({ bmId: '590', bmName: '河畔组 仓配部' })
  await goBack()
  await screen.settle()
  await screen.tap('成员与部门')
  await screen.type('搜索成员/部门', '河畔组')
  await screen.wait(1200)
  await screen.tap('河畔组 运营部')
  expect(screen.sentTo('organize/selectLevelMore')).toMatchObject([{ departmentId: '504' }])
})

test('a company unfolds at the first tap after a search was cleared', async () => {
  const screen = await openScreen('management')
  await screen.tap('邻鲜供应链有限公司')
  expect(screen.text).toContain('仓配部')
  await screen.type('搜索', '邻鲜')
  await screen.type('搜索', '')
  expect(screen.text).not.toContain('仓配部')
  // One tap has to be enough. If the company still counted as unfolded from before the search,
  // this tap would only fold it.
  await screen.tap(screen.root.querySelector('.parents button')!)
  expect(screen.text).toContain('仓配部')
})

test('who leaves a saved company while the message stands is not sent further back', async () => {
  const screen = await openScreen('management')
  await screen.tap('企业信息')
  await screen.tap('完成')
  expect(screen.text).toContain('修改企业成功')
  await goBack()
  // Time for a return that the page may have planned after its message. The user has gone back
  // already, so a second return would leave the page on which the test began.
  await screen.wait(800)
  expect(topPage.value!.address).toBe('/pages/jinhuodan/yemian')
})

test('industries that could not be loaded are asked for again', async () => {
  const refused = { code: 500, msg: '服务繁忙', data: null }
  let broken = true
  // A flag is used rather than a single prepared reply, so every call for the industries fails
  // until the test switches it off, however often the page asks.
  const answer = (response: Response, path: string) =>
    broken && path.endsWith('industrylist') ? Response.json(refused) : response
  const screen = await openScreen(page('newlybuilt'), { answer })
  await screen.tap('行业')
  broken = false
  await screen.tap('加载失败，点此重试')
  await screen.tap('生鲜')
  expect(screen.text).not.toContain('加载失败')
})

/**
 * Chooses a head the way a user does: opens the picker, searches for the name, ticks the row and
 * confirms. Rows show the role before the name, so this finds only people listed as 业务员.
 */
async function makeHead(screen: OpenedScreen, name: string) {
  await screen.tap('企业负责人')
  await screen.type('搜索姓名/手机号...', name)
  await screen.tap('搜索')
  await screen.tap(`业务员 ${name}`)
  await screen.tap('确认')
}

test('whoever hands their company to somebody else is asked first', async () => {
  // Services send member numbers as they like.
  const licence = { tradeName: '生鲜', socialCode: '91430100MA4Q', businessLicense: 'licence.jpg' }
  // The head's number is a number here and text in the session below. The page has to treat both
  // as the same person, or it would not notice that users give away their own company.
  const own = { ...company, ...licence, cjrId: 100009 }
  const screen = await openScreen(page('newlybuilt'), {
    as: 'manager',
    query: { managementDetail: own },
    data: { 'company/selectCompanySummary': [own] },
  })
  setInfo({ ...session.info, ccno: '100009' })
  await makeHead(screen, '彭宇')
  await screen.tap('完成')
  expect(screen.text).toContain('由您改为业务员 彭宇')
  await screen.tap('取消')
  expect(screen.sentTo('company/updateCompany')).toEqual([])
})

test('whoever founds a company for somebody else is told that they may not see it', async () => {
  const screen = await openScreen(page('newlybuilt'), { as: 'manager' })
  await screen.type('企业名称', '彭宇商贸')
  await screen.type('信用代码', '91430100MA4Q')
  await screen.tap('行业')
  await screen.tap('餐饮')
  await screen.tap(screen.root.querySelector('[aria-label=添加图片]')!)
  await screen.tap('从相册选择')
  await screen.pickFiles(new File(['x'], 'licence.png', { type: 'image/png' }))
  await makeHead(screen, '彭宇')
  await screen.tap('完成')
  expect(screen.text).toContain('企业负责人是业务员 彭宇')
  // The question has to come before the call: nothing may be sent until it is confirmed, and then
  // the call carries the number of the chosen head.
  expect(screen.sentTo('company/insertEnterprise')).toEqual([])
  await screen.tap('确定')
  expect(screen.sentTo('company/insertEnterprise')).toMatchObject([{ createrCcno: 'VM100007' }])
})

test('only the ticked member leaves a department, and no colleague', async () => {
  const query = { key: 1, detail: company, bmId: 502 }
  const screen = await openScreen(page('transferMember'), { query })
  const { memberships } = companiesOf(screen.backend)
  // A copy, so that a removal from the records can't also change the list that the result is
  // compared with.
  const before = [...memberships]
  // The second membership of 502 is taken to be the second article on the page, so this test
  // relies on both having the same order.
  const second = before.filter(({ unitId }) => unitId === 502)[1]
  await screen.tap(screen.root.querySelectorAll('article')[1]!)
  await screen.tap('批量删除成员')
  await screen.tap('确定')
  expect(companiesOf(screen.backend).memberships).toEqual(before.filter(one => one !== second))
})

test('who removes themselves from a company is told that they may not come back', async () => {
  const query = { key: 1, detail: company, bmId: 502 }
  const screen = await openScreen(page('transferMember'), { as: 'driver', query })
  await screen.tap('仓库 老谭')
  await screen.tap('批量删除成员')
  // A colleague alone must not bring up the warning. It belongs to the second round, in which the
  // signed-in driver's own row is ticked.
  expect(screen.text).not.toContain('其中有您自己')
  await screen.tap('取消')
  await screen.tap('罗师傅')
  await screen.tap('批量删除成员')
  expect(screen.text).toContain('其中有您自己')
})

test.each(['', '老谭'])(
  'whom a colleague moves while the question stands is not removed from the company, below “%s”',
  async word => {
    const query = { key: 1, detail: company, bmId: 502 }
    const screen = await openScreen(page('transferMember'), { query })
    await screen.tap('罗师傅')
    // In the second run this word hides the ticked member, so the change has to be noticed even
    // for somebody who is not among the rows in sight.
    if (word) await screen.type('搜索人员', word)
    await screen.tap('批量删除成员')
    const { memberships } = companiesOf(screen.backend)
    // The move from 502 to 503 happens after the question has opened and before it is confirmed,
    // so what the page has loaded is out of date at that moment.
    memberships.find(({ ccno }) => ccno === 'VM100005')!.unitId = 503
    await screen.tap('确定')
    expect(screen.text).toContain('成员有变动')
    expect(screen.sentTo('organize/memberDelete')).toEqual([])
  },
)

test('two members of one name are told apart wherever one of them is moved or removed', async () => {
  const query = { key: 1, detail: company, bmId: 502 }
  const { backend } = await openScreen(page('transferMember'), { query })
  // The first screen only serves to get a backend. Both accounts get one name there, and the
  // screens opened below share that backend and so read the changed names.
  for (const account of ['driver', 'warehouse'] as const) backend.member(account).uname = '李伟'
  for (const [name, options] of [
    [page('transferMember'), { query }],
    ['bumenchengyuanguanlian', {}],
  ] as const) {
    const { text } = await openScreen(name, { ...options, backend })
    for (const phone of ['13800000005', '13800000006']) expect(text).toContain(`李伟 ${phone}`)
  }
})

test('who belongs to two departments is removed from the one that was meant', async () => {
  // Without bmId the page isn't tied to one department, so a search can find the same member once
  // for each department.
  const query = { key: 1, detail: company }
  const screen = await openScreen(page('transferMember'), { query })
  const records = companiesOf(screen.backend)
  // The member is in 502 already and now joins 503 as well. Name and phone are equal in both rows,
  // so only the department at the end tells which membership is meant.
  records.join(401, 503, 'VM100005')
  await screen.type('搜索人员', '罗师傅')
  await screen.tap('罗师傅 13800000005 客服部')
  await screen.tap('批量删除成员')
  await screen.tap('确定')
  const left = records.memberships.filter(({ ccno }) => ccno === 'VM100005')
  // Only the membership of 503 may go. Removing by member number would have emptied the list.
  expect(left.map(({ unitId }) => unitId)).toEqual([502])
})

test('whoever is out of sight becomes head of a department only after a question', async () => {
  const query = { key: 3, detail: company, bmId: 502 }
  const screen = await openScreen(page('transferMember'), { query })
  await screen.tap('罗师傅')
  // The word hides the ticked member. Users can't see any more whom they are about to appoint, so
  // the question has to name that person.
  await screen.type('搜索人员', '无人')
  await screen.tap('确定')
  expect(screen.text).toContain('把罗师傅设为部门负责人吗？')
  await screen.tap('取消')
  expect(screen.sentTo('organize/setManager')).toEqual([])
})

test('a new name for a company leaves what a colleague has changed of it', async () => {
  const screen = await openScreen('management')
  await screen.tap('企业信息')
  // This is the backend's live record and hides the constant of the same name. Saving changes it,
  // so the checks at the end read the result from it.
  const company = companiesOf(screen.backend).companies.find(({ qyId }) => qyId === 401)!
  Object.assign(company, { socialCode: '91430100MA4NEW0001', tradeId: company.tradeId + 1 })
  // Noted after the colleague's change and before the save, because the record itself may be
  // overwritten by then.
  const { tradeId } = company
  await screen.type('企业名称', '邻鲜供应链集团')
  // Without an answer nobody knows what the colleague has changed.
  screen.reply('company/selectCompanySummary', { code: 200, data: null })
  await screen.tap('完成')
  // Saving reads the company again first. The empty answer stops it here, and the second tap gets
  // a real one, so the new name is sent together with the colleague's values.
  expect(screen.sentTo('company/updateCompany')).toEqual([])
  await screen.tap('完成')
  expect(company).toMatchObject({
    name: '邻鲜供应链集团',
    socialCode: '91430100MA4NEW0001',
    tradeId,
  })
})

test('after a lost answer nobody else is let into a company unasked', async () => {
  const screen = await openScreen('chengyuanjiaru', {
    async answer(response, path) {
      if (path.endsWith('applymember/shenhe')) throw new TypeError('Failed to fetch')
      if (!path.endsWith('applymember/sqjl')) return response
      // Only those who wait are listed.
      const { data } = await response.json()
      // State 0 waits, so an applicant who has been let in disappears from the next answer and the
      // one behind moves up.
      return Response.json({
        code: 200,
        data: data.filter(({ state }: { state: number }) => !state),
      })
    },
  })
  await screen.tap('申请记录')
  await screen.tap('通过')
  // The first approval took effect though its answer was lost. This tap can now meet the next
  // applicant's button, so it has to lead to a question and not to a second approval.
  await screen.tap('通过')
  const { applications } = companiesOf(screen.backend)
  // The first was let in, the second still waits because the question is unanswered, and the third
  // had been rejected before.
  expect(applications.map(({ state }) => state)).toEqual([1, 0, 2])
  expect(screen.text).toContain('的申请吗？')
})

test('whom a colleague has just turned down is not let in', async () => {
  const screen = await openScreen('chengyuanjiaru')
  await screen.tap('申请记录')
  const { applications } = companiesOf(screen.backend)
  // 2 means rejected. The list was loaded before this change, so the page still offers the button
  // and has to ask the service again before it approves.
  applications[0]!.state = 2
  await screen.tap('通过')
  expect(screen.sentTo('applymember/shenhe')).toEqual([])
  expect(screen.text).toContain('的申请刚被同事拒绝')
})

test('companies that are read again by themselves leave the ticked one and the department', async () => {
  const screen = await openScreen('management')
  const { companies } = companiesOf(screen.backend)
  // Renames the first company in the records, lets more than a minute pass and reports the device
  // as online. The new name on the screen proves that the companies were really read again,
  // without which the checks after it would mean nothing.
  const readAgain = async (name: string) => {
    companies[0]!.name = name
    await screen.wait(61_000)
    dispatchEvent(new Event('online'))
    await screen.settle()
    expect(screen.text).toContain(name)
  }
  await screen.tap('邻鲜供应链有限公司')
  await screen.tap('仓配部')
  await screen.tap('确认')
  await readAgain('邻鲜供应链集团')
  expect(screen.text).toMatch(/邻鲜供应链集团 仓配部/)

  await screen.tap('邻鲜供应链集团')
  const second = '[aria-label=河畔自助店管理公司]'
  await screen.tap(screen.root.querySelector(second)!)
  // The second company is ticked but not confirmed yet, so a new list must not throw away a choice
  // that is still open.
  await readAgain('邻鲜集团')
  expect(screen.root.querySelector(`${second}[aria-checked=true]`)).toBeTruthy()

  // So it does while a word hides it.
  await screen.type('搜索', '邻鲜')
  await readAgain('邻鲜超市')
  // The word now shows only the first company, which has departments. The message about a company
  // without any therefore proves that the hidden second one was still ticked and was taken.
  await screen.tap('确认')
  expect(screen.text).toContain('当前选择的企业下暂无子公司/部门')
})
