/*
 * Drives the page for shop and private addresses against a simulated backend, with steps that
 * follow one another as a user's taps do. The tests look at the visible text and at the recorded
 * requests, so a request that was held back shows as a missing entry. A reply set with
 * screen.reply answers one request in place of the backend, while an answer function can spoil a
 * response that the backend has already given. Much of it guards what must not be lost or
 * overwritten: drafts, a colleague's changes, and saves whose answer went missing.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { goBack, openPage, relaunch, topPage } from '@/common/navigation'
import { customerShopsOf } from '../../../../../backend/records/customerShops'
import { newProfile, profileChecks } from '../../storeProfiles'

const PAGE = '/pages/my/xiugaixinxi'
const EDIT = '[aria-label=修改]'

// Ten digits get the message about the length, while twelve digits or a leading 2 count as a wrong
// format. Blanks and the prefixes +86 and 0086 are tolerated.
test.each([
  ['1380000000', '请输入11位手机号'],
  ['23800000001', '请输入正确的手机号码格式'],
  ['138000000011', '请输入正确的手机号码格式'],
  ['13800000001', false],
  ['138 0000 0001', false],
  ['+8613800000001', false],
  ['008613800000001', false],
])('the phone number %s: %s', (lxdh, problem) => {
  // All checks run on a profile that is new except for its number. The rows that expect false
  // therefore also need newProfile() to pass the other checks; a new check that its defaults fail
  // would break them.
  const problems = profileChecks.map(check => check({ ...newProfile(), lxdh }))
  expect(problems.find(Boolean) ?? false).toBe(problem)
})

test('a private address is registered with the community near it', async () => {
  const screen = await openScreen(PAGE, { as: 'restaurant' })
  await screen.tap('新增地址')
  await screen.tap('个人地址', 1)
  await screen.type('联系人', '陈静')
  await screen.type('联系电话', '13800000002')
  await screen.tap('保存')
  // Region and map point are still missing too, but the gender is the first thing asked for.
  expect(screen.text).toContain('请先选择性别')
  await screen.tap('女')

  await screen.tap('所在区域')
  for (const region of ['湖南省', '长沙市', '开福区']) await screen.tap(region)
  await screen.tap('地图位置')
  screen.root
    .querySelector('.leaflet-container')!
    .dispatchEvent(new MouseEvent('click', { clientY: 320 }))
  await screen.settle()
  await screen.tap('确定')
  await screen.tap('保存')
  // The region codes come from the sheet and xxdz from the map, so quid is 430105 for the chosen
  // 开福区 although the address text names 天心区. A point on the map does not overwrite the region
  // chosen before.
  expect(screen.sentTo('web/myhome/register/registerNearbyCommunity')).toEqual([
    {
      shr: '陈静',
      lxdh: '13800000002',
      gender: '708',
      xxdz: '湖南省长沙市天心区黄兴中路五一广场',
      jd: expect.closeTo(112.976, 2),
      wd: expect.closeTo(28.195, 2),
      province: 430000,
      city: 430100,
      quid: 430105,
      xqid: 9101,
      lx: 3,
    },
  ])
  expect(screen.text).toContain('新增成功')

  // The staff screen shares the backend of the first one, so it would list the new address if
  // private ones were shown there. The shop name proves that the list has loaded, without which
  // the missing contact would mean nothing.
  const staff = await openScreen('shouhouIndex', { as: 'service', backend: screen.backend })
  await staff.tap('餐馆')
  expect(staff.text).toContain('湘味小馆')
  expect(staff.text).not.toContain('陈静')
})

test('a place that is moved on the map leaves its community, and takes its new address if asked to', async () => {
  const screen = await openScreen(PAGE, { as: 'restaurant' })
  const point = async () => {
    await screen.tap('地图位置')
    const map = screen.root.querySelector('.leaflet-container')!
    map.dispatchEvent(new MouseEvent('click', { clientY: 320 }))
    await screen.settle()
    await screen.tap('确定')
  }
  await screen.tap('新增地址')
  await screen.tap('个人地址', 1)
  await point()
  expect(screen.text).toContain('所在小区')
  await screen.type('收货地址', '麓山路 12 号')
  // The community lookup fails for the second point only. The community found for the first point
  // has to disappear all the same, because it belongs to a place that is no longer chosen.
  screen.reply('web/myhome/selectNearbyCommunity', { code: 500, msg: '系统繁忙' })
  await point()
  await screen.tap('改')
  expect(screen.text).not.toContain('所在小区')
  const address = screen.root.querySelector<HTMLTextAreaElement>('[placeholder=街道、门牌号]')
  expect(address!.value).toContain('黄兴中路')
})

test('a shop that is registered from elsewhere is not placed where its owner is', async () => {
  const screen = await openScreen(PAGE, { as: 'restaurant' })
  await screen.tap('新增地址')
  await screen.type('联系电话', '13800000001')
  await screen.tap('地图位置')
  const map = screen.root.querySelector('.leaflet-container')!
  map.dispatchEvent(new MouseEvent('click', { clientY: 320 }))
  await screen.settle()
  await screen.tap('确定')
  // Returns how many registrations have been sent so far, so 0 means that the save was held back.
  // The optional answer is the button to tap in the question that the save raises.
  const registered = async (address: string, answer?: string) => {
    await screen.type('收货地址', address)
    await screen.tap('保存')
    if (answer) await screen.tap(answer)
    return screen.sentTo('web/myhome/register').length
  }
  // The typed street does not fit the chosen point, so the save asks first, and going back to
  // change the position sends nothing. The next address names the street of the point and passes
  // without a question.
  expect(await registered('麓山路 12 号', '去改位置')).toBe(0)
  expect(await registered('黄兴中路五一广场')).toBe(1)
})

test('a shop without a position is registered without one, from a cart at once', async () => {
  // With yesOrno 101 the form is open from the start, which is why nothing taps 新增地址 here.
  const screen = await openScreen(PAGE, { as: 'restaurant', query: { yesOrno: 101 } })
  for (const shop of customerShopsOf(screen.backend).shops) shop.lockedAt = '2026-12-20 09:00:00'
  await screen.type('店铺名称', '湘味小馆(梅溪湖店)')
  await screen.type('联系电话', '13800000001')
  await screen.tap('保存')
  // A missing position travels as empty strings in jd and wd, not as 0 or as some default point.
  // The list of one entry also rules out a second registration.
  expect(screen.sentTo('web/myhome/register')).toMatchObject([
    { dpmc: '湘味小馆(梅溪湖店)', jd: '', wd: '', shenid: '', mtz: '', dplx: 1823, qdr: 1000 },
  ])
  // The list has been loaded again; the form stays closed.
  expect(screen.text).toContain('湘味小馆(梅溪湖店) 企业地址')
  expect(screen.text).not.toContain('店铺名称')

  const toCheck = await openScreen('dingzhisuoding', { backend: screen.backend })
  expect(toCheck.text).toContain('湘味小馆(梅溪湖店)')
})

test('a shop whose registration had no answer is not registered again', async () => {
  let lost = true
  // The response exists before it is replaced, so the backend has registered the shop while the
  // page gets an empty body and cannot tell.
  const answer = (response: Response, path: string) =>
    lost && path === '/web/myhome/register' ? new Response('') : response
  const screen = await openScreen(PAGE, { as: 'restaurant', answer })
  const register = async (address: string) => {
    await screen.type('店铺名称', '湘味小馆(岳麓店)')
    await screen.type('联系电话', '13800000077')
    await screen.type('收货地址', address)
    await screen.tap('保存')
    return screen.sentTo('web/myhome/register').length
  }
  await screen.tap('新增地址')
  expect(await register('麓山路 12 号')).toBe(1)
  lost = false
  // The count stays at 1 although the save reports success: the page has to recognise the shop
  // from the first attempt instead of sending it again.
  expect(await register('麓山路 12 号')).toBe(1)
  expect(screen.text).toContain('新增成功')
  // Another place of the same shop is a new one.
  await screen.tap('新增地址')
  // This address is the beginning of the earlier one, so a comparison that accepts a partial match
  // would take the two for the same shop and send nothing.
  expect(await register('麓山路 1')).toBe(2)
})

test('the photo of the door stays when another one could not be stored', async () => {
  const screen = await openScreen(PAGE, { as: 'restaurant' })
  await screen.tap(screen.root.querySelector(EDIT)!)
  await screen.tap(screen.root.querySelector('[aria-label=更换图片]')!)
  await screen.tap('从相册选择')
  // Only the upload is refused. The save after it still has to go out, with the former picture in
  // mtz and the region and delivery time that nobody touched.
  screen.reply('upload/img_file', { code: 500, msg: '图片太大' })
  await screen.pickFiles(new File(['door'], 'door.png', { type: 'image/png' }))
  expect(screen.text).toContain('图片太大')
  await screen.tap('保存')
  expect(screen.sentTo('web/myhome/profile/info/update')).toMatchObject([
    {
      htid: 4001,
      dprid: 7001,
      mtz: '🏮',
      shenid: 430000,
      shiid: 430100,
      xid: 430104,
      pssj: 'AM:09:00-12:00',
    },
  ])
})

// The known part is spread into both the loaded profile and the expected request. In the first row
// xid stays 430105 while shenid and shiid go out empty; a half-known region must not be dropped as
// a whole.
test.each([
  ['its district, though nobody knows its city', { xid: 430105 }],
  ['its city, though nobody knows its district', { shiid: 430100 }],
])('a shop whose contact changes keeps %s', async (_, known) => {
  const screen = await openScreen(PAGE, { as: 'restaurant' })
  const profile = { htid: 4002, dprid: 7002, dpmc: '湘味小馆', lxdh: '13800000001', ...known }
  const answer = { code: 200, data: profile }
  // It is read again before it is saved.
  for (const _ of ['opened', 'saved']) screen.reply('web/myhome/profile/get', answer)
  await screen.tap(screen.root.querySelectorAll(EDIT)[1]!)
  await screen.type('联系人', '陈静')
  await screen.tap('保存')
  expect(screen.sentTo('web/myhome/profile/info/update')).toMatchObject([
    { htid: 4002, lxr: '陈静', shenid: '', shiid: '', xid: '', ...known },
  ])
})

test('a new default is applied on leaving the manage mode, which a refusal keeps open', async () => {
  const screen = await openScreen(PAGE, { as: 'restaurant' })
  await screen.tap('管理')
  await screen.tap('设为默认')
  // The empty msg makes the page fall back to its own text, 设置失败.
  screen.reply('web/myhome/store/switch', { code: 500, msg: '' })
  await screen.tap('完成')
  expect(screen.text).toContain('设置失败')
  await screen.tap('完成')
  // The choice survives the refusal: the second 完成 sends rid 802 again without another tap on
  // 设为默认.
  expect(screen.sentTo('web/myhome/store/switch')).toEqual([{ rid: 802 }, { rid: 802 }])
  expect(screen.text).toMatch(/湘味小馆\(五一店\) 默认/)
  expect(screen.text).toContain('管理')
})

test('a default that was chosen before another place is deleted is applied', async () => {
  const screen = await openScreen(PAGE, { as: 'restaurant' })
  await screen.tap('管理')
  await screen.tap('设为默认')
  // No 完成 follows, so confirming the deletion has to send the pending default by itself.
  await screen.tap('删除', 2)
  await screen.tap('确定')
  expect(screen.sentTo('web/myhome/store/switch')).toEqual([{ rid: 802 }])
  expect(screen.text).toMatch(/湘味小馆\(五一店\) 默认/)
})

test('goods go to the tapped place only if a cart has asked for one', async () => {
  const screen = await openScreen(PAGE, { as: 'restaurant' })
  // Of three places at(-2) is the second. Counting from the end keeps this true even if entries of
  // a page below stand earlier in the root.
  const tapSecond = () => screen.tap([...screen.root.querySelectorAll('article .name')].at(-2)!)
  await tapSecond()
  expect(screen.sentTo('web/myhome/store/switch')).toEqual([])
  await openPage(PAGE, { yesOrno: 100 })
  await screen.settle()
  await tapSecond()
  expect(screen.sentTo('web/myhome/store/switch')).toEqual([{ rid: 802 }])
  // Both openings show the same page, and only the upper one had a query. An empty query therefore
  // proves that the choice has closed it and the first one is on top again.
  expect(topPage.value!.query).toEqual({})
})

test('the tapped place is deleted', async () => {
  const screen = await openScreen(PAGE, { as: 'restaurant' })
  const names = () =>
    [...screen.root.querySelectorAll('.place')].map(({ textContent }) => textContent)
  const [first, second] = names()
  await screen.tap('管理')
  // Position 2 is the third place. Comparing the names with the first two shows that exactly this
  // one has gone and the order has held.
  await screen.tap('删除', 2)
  await screen.tap('确定')
  expect(names()).toEqual([first, second])
})

test('a private address keeps where its goods are put down', async () => {
  const screen = await openScreen(PAGE, { as: 'member' })
  await screen.tap(screen.root.querySelector(EDIT)!)
  await screen.type('联系人', '陈小静')
  await screen.tap('保存')
  // Only the contact was typed; cfwz, pssj and zdmj have to come along unchanged from the loaded
  // address.
  expect(screen.sentTo('web/myhome/profile/info/update')).toMatchObject([
    { htid: 4012, lxr: '陈小静', cfwz: '门口鞋柜', pssj: '1', zdmj: '找店秘籍' },
  ])
})

test('what is typed for a place outlasts the page, and is offered for that one alone', async () => {
  const screen = await openScreen(PAGE, { as: 'restaurant' })
  const edit = (place: number) => screen.tap(screen.root.querySelectorAll(EDIT)[place]!)
  await edit(1)
  await screen.type('联系人', '刘小姐')
  // The relaunch discards the open form without a save, so whatever is offered later must have
  // been kept outside the page.
  await relaunch(PAGE)
  await screen.settle()
  await edit(0)
  expect(screen.text).not.toContain('继续填写')
  await relaunch(PAGE)
  await screen.settle()
  await edit(1)
  await screen.tap('继续填写')
  await screen.tap('保存')
  await edit(1)
  // Saving uses up the draft; otherwise the form would offer values that are already stored.
  expect(screen.text).not.toContain('继续填写')
  expect(screen.sentTo('web/myhome/profile/info/update')).toMatchObject([
    { htid: 4011, lxr: '刘小姐' },
  ])
})

test('a region whose choice the app did not outlive gets into no other place', async () => {
  // A region choice left in storage by an earlier run, which no form is waiting for any more.
  const regionCityList = ['湖南省', '长沙市', '岳麓区'].map(regionName => ({ regionName }))
  const screen = await openScreen(PAGE, { as: 'restaurant', stored: { regionCityList } })
  await screen.tap('新增地址')
  await screen.tap('所在区域')
  // Leaving the region page without a choice must not make the form pick up the stored one.
  await goBack()
  await screen.settle()
  const region = [...screen.root.querySelectorAll('.sheet .van-field')].find(field =>
    field.textContent!.includes('所在区域'),
  )
  expect(region!.querySelector('input')!.value).toBe('')
})

test('an address that a colleague has changed meanwhile is replaced only after a question', async () => {
  const screen = await openScreen(PAGE, { as: 'restaurant' })
  await screen.tap(screen.root.querySelector(EDIT)!)
  await screen.type('收货地址', '麓山路 12 号')
  // The reply arrives with the read before saving, so the address differs from the one the form
  // was opened with. Its point of 1 and 2 is far from the real one, which lets the last check tell
  // whose point was sent.
  const moved = { dpmc: '湘味小馆', lxdh: '13800000001', shdz: '五一大道 8 号', jd: 1, wd: 2 }
  screen.reply('web/myhome/profile/get', { code: 200, data: moved })
  await screen.tap('保存')
  // This answers the question whether the point still fits the typed street; the one about the
  // colleague's address comes after it.
  await screen.tap('位置没变')
  expect(screen.text).toContain('收货地址刚被改为 五一大道 8 号，仍改为 麓山路 12 号')
  expect(screen.sentTo('web/myhome/profile/info/update')).toEqual([])
  await screen.tap('确定')
  const [sent] = screen.sentTo('web/myhome/profile/info/update')
  expect(sent).toMatchObject({ shdz: '麓山路 12 号', dpmc: '湘味小馆' })
  // The colleague's point is that of the other address.
  expect(sent.jd).toBeGreaterThan(100)
})

test('an address from before the app was closed replaces a newer one only after a question', async () => {
  const screen = await openScreen(PAGE, { as: 'restaurant' })
  await screen.tap(screen.root.querySelector(EDIT)!)
  await screen.type('收货地址', '麓山路 12 号')
  await relaunch(PAGE)
  await screen.settle()
  const moved = { lxdh: '13800000001', shdz: '五一大道 8 号' }
  // Opening and saving both read the newer address, so between them nothing seems to change. The
  // question can only arise from a comparison with the address that stood there when the draft was
  // typed.
  for (const _ of ['opened', 'saved'])
    screen.reply('web/myhome/profile/get', { code: 200, data: moved })
  await screen.tap(screen.root.querySelector(EDIT)!)
  await screen.tap('继续填写')
  await screen.tap('保存')
  expect(screen.text).toContain('收货地址刚被改为 五一大道 8 号，仍改为 麓山路 12 号')
})

test('a contact that is typed back after a lost answer is the one that counts', async () => {
  let isLost = true
  const screen = await openScreen(PAGE, {
    as: 'restaurant',
    answer(response, path) {
      // The error replaces a response that already exists: the backend has stored the new contact,
      // though the save looks failed.
      if (isLost && path === '/web/myhome/profile/info/update')
        throw new TypeError('Failed to fetch')
      return response
    },
  })
  await screen.tap(screen.root.querySelectorAll(EDIT)[1]!)
  const value = (label: string) =>
    [...screen.root.querySelectorAll('.sheet .van-field')]
      .find(({ textContent }) => textContent!.startsWith(label))!
      .querySelector('input')!.value
  const before = { lxr: value('联系人'), lxdh: value('联系电话') }
  const save = async ({ lxr, lxdh }: typeof before) => {
    await screen.type('联系人', lxr)
    await screen.type('联系电话', lxdh)
    await screen.tap('保存')
  }
  const other = { lxr: '刘小姐', lxdh: '13800000077' }
  await save(other)
  isLost = false
  // These values equal those the form was opened with, so a comparison with them alone would find
  // nothing to save and leave 刘小姐 in the backend.
  await save(before)
  expect(screen.sentTo('web/myhome/profile/info/update')).toMatchObject([other, before])
})
