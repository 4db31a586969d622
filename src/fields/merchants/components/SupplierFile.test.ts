/*
 * Works through the page where staff look up, create and change supplier files, on a simulated
 * backend. The tests find a file by 供应商全称 and 查找, change it, and save; several alter the stored
 * record in between or lose an answer. They check that a save carries only this user's changes,
 * that unsaved text is neither lost nor overwritten without a question, and that suppliers of like
 * names can't be confused. Records taken from `merchantsOf` are the backend's own objects, so
 * assigning to `detail` changes what the page reads next, and reading it shows what was stored.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { keptRecords } from '@/common/keptRecords'
import { relaunch } from '@/common/navigation'
import { session } from '@/state/session'
import { merchantsOf } from '../../../../backend/records/merchants'
import { newFile } from '../supplierFile'

test('a file that is being written outlasts a look at another, which keeps its own name', async () => {
  const screen = await openScreen('departmentorders')
  const { gysmc } = merchantsOf(screen.backend).merchants[1]!.detail
  // Reads the first input of the form, which holds the company's name; it is looked up each time
  // because another file may have replaced the form.
  const name = () =>
    [...screen.root.querySelectorAll<HTMLInputElement>('.van-cell-group input')][0]!.value
  const field = screen.root.querySelector('.van-cell-group input')!
  Object.assign(field, { value: '橘洲食品有限公司' })
  // Setting `value` from a script fires no event, so this one has to tell the form.
  field.dispatchEvent(new Event('input', { bubbles: true }))
  await screen.settle()
  await screen.type('供应商全称', String(gysmc))
  await screen.tap('查找')
  expect(name()).toBe(gysmc)
  await screen.tap('新建')
  // 新建 goes back to the unfinished new file, not to an empty one, so the name typed before the
  // search is there again.
  await screen.tap('确定')
  expect(name()).toBe('橘洲食品有限公司')
})

test('a file that is saved keeps what a colleague has changed in it meanwhile', async () => {
  const screen = await openScreen('departmentorders')
  const merchant = merchantsOf(screen.backend).merchants[1]!
  // The contract dates and the three kinds of pictures are filled in so that the save isn't held
  // up by gaps in the file.
  Object.assign(merchant.detail, {
    beginTime: '2026-01-01 00:00:00',
    endTime: '2026-12-31 00:00:00',
    imgs: [1, 2, 3].map(type => ({ type, img: '📄' })),
    // Of another province.
    warehouse_ids: '6,99',
  })
  await screen.type('供应商全称', String(merchant.detail.gysmc))
  await screen.tap('查找')
  const before = merchant.detail.lxr
  await screen.type('联系人', '柳青')
  await screen.tap('平台')
  await screen.tap('自助店')
  await screen.tap('仓库')
  await screen.tap('河西分仓')
  await screen.tap('确定')
  // A colleague's change after the file was read: a bank account this user never touched, and one
  // more warehouse in a list this user has also changed.
  Object.assign(merchant.detail, { yhzh: 'FTE6222000000001', warehouse_ids: '6,99,8' })
  await screen.tap('保存')
  expect(merchant.detail).toMatchObject({ lxr: '柳青', yhzh: 'FTE6222000000001' })
  // This is the value first read, but the last save stored 柳青, so it counts as an unsaved change
  // and the search must ask before dropping it.
  await screen.type('联系人', before)
  await screen.tap('查找')
  expect(screen.text).toContain(`放弃对 ${merchant.detail.gysmc} 档案的修改吗？`)
  await screen.tap('取消')
  await screen.tap('保存')
  expect(merchant.detail.lxr).toBe(before)
  // The file began with 6 and 99, the colleague added 8, and 河西分仓 adds 7, which gives 6,99,8,7.
  // Number 99 has to stay although it is of another province. The second save sends the same lists
  // again.
  const saved = { platform_ids: '2144', warehouse_ids: '6,99,8,7' }
  expect(screen.sentTo('merchant/desktop/997203')).toMatchObject([saved, saved])

  await screen.type('银行账号', '6222000000000002')
  // Here both sides changed the same field to different values, so neither can win silently. The
  // question names both numbers, and cancelling leaves the colleague's.
  merchant.detail.yhzh = '6222000000000003'
  await screen.tap('保存')
  expect(screen.text).toContain('银行账号刚被改为 6222000000000003，仍改为 6222000000000002 吗？')
  await screen.tap('取消')
  expect(merchant.detail.yhzh).toBe('6222000000000003')
})

test('what a file was given stands there for a colleague, and in the shop for its customers', async () => {
  const screen = await openScreen('departmentorders')
  const { backend } = screen
  const { detail } = merchantsOf(backend).find(2202)
  detail.imgs = [1, 2, 3].map(type => ({ type, img: `${type}.png` }))
  await screen.type('供应商全称', String(detail.gysmc))
  await screen.tap('查找')
  // Keys are the lists to open, values the taps that follow in them. Only the lists that take
  // several choices end with 确定.
  const choices = {
    ...{ 平台: ['自助店'], 负责人: ['客服 唐敏'] },
    ...{ 仓库: ['省仓', '河西分仓', '确定'], 小类: ['小类1', '小类2', '确定'] },
  }
  for (const [list, chosen] of Object.entries(choices))
    for (const name of [list, ...chosen]) await screen.tap(name)
  for (const name of ['直供供应商', '有库存']) await screen.tap(name)
  const name = screen.root.querySelector('.van-cell-group input')!
  Object.assign(name, { value: '坡子街餐饮有限公司' })
  name.dispatchEvent(new Event('input', { bubbles: true }))
  await screen.tap('保存')

  // A second screen on the same backend sees only what was really stored, not what the first one
  // still holds in its form.
  const colleague = await openScreen('departmentorders', { backend })
  await colleague.type('供应商全称', '坡子街餐饮有限公司')
  await colleague.tap('查找')
  const values = [...colleague.root.querySelectorAll('input')].map(({ value }) => value)
  expect(values).toEqual(expect.arrayContaining(['客服 唐敏', '河西分仓', '小类2']))
  const ticked = [...colleague.root.querySelectorAll('[aria-checked=true]')]
  expect(ticked.map(one => one.textContent).slice(0, 2)).toEqual(['直供供应商', '有库存'])

  const query = { shid: 2202, hyid: 2 }
  const front = '/pages/jinhuodan/dianpuIndex'
  // The same record seen from the shop: the customer finds the new company name and the picture
  // stored as kind 1 as the licence, and below the supplier finds the chosen kind in its own data.
  const customer = await openScreen(front, { backend, as: 'restaurant', query })
  await customer.tap(customer.root.querySelector('.who')!)
  await customer.tap('店铺资质')
  expect(customer.text).toContain('坡子街餐饮有限公司')
  await customer.tap('资质证明')
  expect(customer.root.querySelector<HTMLImageElement>('[alt=营业执照]')?.src).toMatch(/1\.png$/)
  const stored = { shid: 2202 }
  const own = await openScreen('JiBenZiLiao', { backend, as: 'supplier', stored })
  const [, kind] = own.root.querySelectorAll<HTMLInputElement>('input[readonly]')
  expect(kind!.value).toMatch(/^直供供应商/)
})

// The first save is stored although its answer is lost. Putting the old values back then looks
// like no change against the file as first read, and a save that skipped them would leave the
// unwanted ones stored.
test('what is taken back in a file after a lost answer is not stored', async () => {
  let isLost = true
  const screen = await openScreen('departmentorders', {
    answer(response, path) {
      if (isLost && path === '/merchant/desktop/997203') throw new TypeError('Failed to fetch')
      return response
    },
  })
  const merchant = merchantsOf(screen.backend).merchants[1]!
  Object.assign(merchant.detail, {
    beginTime: '2026-01-01 00:00:00',
    endTime: '2026-12-31 00:00:00',
    imgs: [1, 2, 3].map(type => ({ type, img: '📄' })),
    warehouse_ids: '6',
  })
  const before = merchant.detail.lxr
  // Opens the list and flips 河西分仓, so the first call adds it and the second takes it out again,
  // back to 6.
  const switchWarehouse = async () => {
    await screen.tap('仓库')
    await screen.tap('河西分仓')
    await screen.tap('确定')
  }
  await screen.type('供应商全称', String(merchant.detail.gysmc))
  await screen.tap('查找')
  await screen.tap('平台')
  await screen.tap('自助店')
  await screen.type('联系人', '柳青')
  await switchWarehouse()
  await screen.tap('保存')
  // Proves that the backend did store the first save before the answer was thrown away; without
  // that the rest would show nothing.
  expect(merchant.detail.lxr).toBe('柳青')
  isLost = false
  await screen.type('联系人', before)
  await switchWarehouse()
  await screen.tap('保存')
  expect(merchant.detail).toMatchObject({ lxr: before, warehouse_ids: '6' })
})

test('what was changed in a file outlasts the page', async () => {
  const screen = await openScreen('departmentorders')
  const { detail } = merchantsOf(screen.backend).merchants[1]!
  await screen.type('供应商全称', String(detail.gysmc))
  await screen.tap('查找')
  await screen.type('联系人', '柳青')
  const panel = { component: 'departmentorders', name: 'departmentorders' }
  // The page is started afresh with the change unsaved, so the contact can come back only from a
  // kept draft, and the draft must also know which file it belongs to.
  await relaunch('/pages/jinhuodan/yemian', { componentDetail: panel })
  await screen.settle()
  await screen.tap('继续填写')
  expect(screen.text).toContain(`正在修改 ${detail.gysmc} 的档案`)
  const typed = [...screen.root.querySelectorAll('input')].map(({ value }) => value)
  expect(typed).toContain('柳青')
})

test('a new file that is saved again is a second one only if that is meant', async () => {
  const file = newFile()
  const one = [{ id: 6, name: '河西分仓' }]
  Object.assign(file, { smallTypes: one, warehouses: one, yyzz: ['📄'], sfz: ['📄'], qt: ['📄'] })
  // Fills just the empty fields and leaves the defaults, so the file is complete enough to save.
  // The company's name becomes 1, which the question below quotes.
  for (const field of Object.keys(file.fields) as (keyof typeof file.fields)[])
    file.fields[field] ||= '1'
  const screen = await openScreen('departmentorders', {
    // The list answers with text that isn't JSON, so the page can't read the new file back after
    // creating it.
    answer: (response, path) => (path.endsWith('info/list') ? new Response('lost') : response),
  })
  // The finished file is planted as a draft, under the key of the current session, and taken up
  // through 继续填写, which saves typing every field.
  keptRecords('drafts').keep(`${session.shid},supplierFiles`, {
    typed: JSON.stringify({ fresh: file }),
  })
  await relaunch('/pages/jinhuodan/yemian', {
    componentDetail: { component: 'departmentorders', name: 'departmentorders' },
  })
  await screen.settle()
  await screen.tap('继续填写')
  await screen.tap('保存')
  await screen.tap('保存')
  // The second save finds the file created by the first and asks instead of adding a twin, so one
  // request to add is all that goes out.
  expect(screen.text).toContain('“1”最近已经新建好了')
  expect(screen.sentTo('merchant/desktop/info/add')).toHaveLength(1)
  // The new merchant stands first among the merchants and its shop last among the shops; both must
  // carry the same number.
  const { merchantId } = merchantsOf(screen.backend).merchants[0]!
  expect(screen.backend.shop.shops.at(-1)).toMatchObject({ shid: merchantId, name: '1' })
})

test('a file whose changes were refused by a row still holds them unsaved', async () => {
  const screen = await openScreen('departmentorders', {
    // The request itself succeeds and the refusal sits in a row of the answer, so the page has to
    // look into the row before it calls the file saved.
    answer: (response, path) =>
      path.endsWith('997203') ? Response.json([{ RET: 101, MSG: '简称已被使用' }]) : response,
  })
  const { detail } = merchantsOf(screen.backend).merchants[1]!
  Object.assign(detail, {
    beginTime: '2026-01-01 00:00:00',
    endTime: '2026-12-31 00:00:00',
    imgs: [1, 2, 3].map(type => ({ type, img: '📄' })),
  })
  await screen.type('供应商全称', String(detail.gysmc))
  await screen.tap('查找')
  await screen.type('商城简称', '橘洲')
  await screen.tap('平台')
  await screen.tap('自助店')
  await screen.tap('保存')
  expect(screen.text).toContain('简称已被使用')
  // The search serves as a probe: it asks about dropping changes only while the page still counts
  // them as unsaved.
  await screen.tap('查找')
  expect(screen.text).toContain('档案的修改吗？')
})

test('the back of an identity card leaves a file only after a question', async () => {
  const screen = await openScreen('departmentorders')
  const { detail } = merchantsOf(screen.backend).merchants[1]!
  // Two pictures are of kind 2, the identity card, as for front and back. Saving would not keep
  // both, hence the question, and cancelling must send nothing.
  Object.assign(detail, {
    beginTime: '2026-01-01 00:00:00',
    endTime: '2026-12-31 00:00:00',
    imgs: [1, 2, 2, 3].map((type, place) => ({ type, img: `/${place}` })),
  })
  await screen.type('供应商全称', String(detail.gysmc))
  await screen.tap('查找')
  await screen.tap('平台')
  await screen.tap('自助店')
  await screen.tap('保存')
  expect(screen.text).toContain('身份证有 2 张')
  await screen.tap('取消')
  expect(screen.sentTo('merchant/desktop/997203')).toEqual([])
})

// Searching for the company also matches the branch, since the longer name contains the shorter. A
// full match has to open at once; only a part of the name leads to a choice.
test('a company is not taken for its branch, whose name holds its own', async () => {
  const screen = await openScreen('departmentorders')
  const [branch, company] = merchantsOf(screen.backend).merchants.slice(1, 3)
  company!.detail.gysmc = '橘洲食品有限公司'
  branch!.detail.gysmc = '橘洲食品有限公司雨花分公司'
  await screen.type('供应商全称', '橘洲食品有限公司')
  await screen.tap('查找')
  expect(screen.text).toContain('正在修改 橘洲食品有限公司 的档案')

  // A part of the name may mean either.
  await screen.type('供应商全称', '橘洲食品')
  await screen.tap('查找')
  // The space after the name belongs to the label, where further details follow it.
  const choice = [...screen.root.querySelectorAll('button')].find(({ textContent }) =>
    textContent.startsWith('橘洲食品有限公司雨花分公司 '),
  )
  await screen.tap(choice!)
  expect(screen.text).toContain('正在修改 橘洲食品有限公司雨花分公司 的档案')
})

test('of two suppliers of one name the file that is meant opens', async () => {
  const screen = await openScreen('departmentorders')
  // Both files get one full name but differ in short name and telephone, which end in 0 and 1. An
  // exact match isn't enough here, so the page must offer both by short name.
  const two = merchantsOf(screen.backend).merchants.slice(1, 3)
  for (const [place, { detail }] of two.entries())
    Object.assign(detail, {
      gysmc: '橘洲食品有限公司',
      gysjc: `橘洲${place}`,
      lxrdh: `1380000000${place}`,
    })
  await screen.type('供应商全称', '橘洲食品有限公司')
  await screen.tap('查找')
  expect(screen.text).toContain('有 2 个供应商叫 橘洲食品有限公司')
  const choice = [...screen.root.querySelectorAll('button')].find(({ textContent }) =>
    textContent.startsWith('橘洲1 '),
  )
  await screen.tap(choice!)
  const values = [...screen.root.querySelectorAll('input')].map(({ value }) => value)
  // The telephone ending in 1 shows that the second file opened, which the shared name could not.
  expect(values).toContain('13800000001')
})

test('two files of one company can be told apart where a part of its name has found them', async () => {
  const screen = await openScreen('departmentorders')
  // Name and telephone are the same in both, so only the number after 编号 can make the two labels
  // differ; the set below would shrink to 1 without it.
  for (const [place, { detail }] of merchantsOf(screen.backend).merchants.slice(1, 3).entries())
    Object.assign(detail, {
      gysmc: '橘洲食品有限公司',
      gysjc: `橘洲${place}`,
      lxrdh: '13800000000',
    })
  await screen.type('供应商全称', '橘洲食品')
  await screen.tap('查找')
  const choices = [...screen.root.querySelectorAll('button')].filter(({ textContent }) =>
    textContent.startsWith('橘洲食品有限公司 13800000000 编号 '),
  )
  expect(new Set(choices.map(({ textContent }) => textContent)).size).toBe(2)
  await screen.tap(choices[1]!)
  const values = [...screen.root.querySelectorAll('input')].map(({ value }) => value)
  expect(values).toContain('橘洲1')
})

test('a list that has only just named what a file holds opens at the tap', async () => {
  const screen = await openScreen('departmentorders')
  // The service turns down a request as a repeat of one just made. The user has done nothing
  // wrong, so the industries must still appear within the second, and the message must not.
  screen.reply('merchant/base/industrylist', { code: 500, msg: '操作已生效，请勿重复操作！' })
  await screen.tap('行业')
  await screen.wait(1000)
  expect(screen.text).toContain('桶装水')
  expect(screen.text).not.toContain('重复操作')
})

test('of two people of one name the one that is meant looks after a supplier', async () => {
  const people = [7, 8].map(id => ({ user_id: id, user_name: '张伟' }))
  const data = { 'merchant/base/attract_investment_user/list': people }
  const screen = await openScreen('departmentorders', { data })
  await screen.tap('负责人')
  // The number is added to the name because two people share it, and it stays in the field after
  // the choice, so one can still see which of them was picked.
  await screen.tap('张伟 编号 8')
  const values = [...screen.root.querySelectorAll('input')].map(({ value }) => value)
  expect(values).toContain('张伟 编号 8')
})
