/*
 * Plays through how shops and drivers apply to join, are approved or refused, and have their files
 * changed afterwards. The first two tests call the backend directly through `ask`; the others open
 * a page with `openScreen`, tap and type, and then compare `screen.text` or the calls listed by
 * `screen.sentTo`. Many of them change a backend record between two taps, as a colleague would, so
 * the order of the steps is part of what is tested. Merchants are found by fixed ids such as 2002
 * or 3104, so the tests rely on the records that a new backend starts with.
 */
import { type AccountName, createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { openPage } from '@/common/navigation'
import { merchantsOf } from '../../../backend/records/merchants'

/**
 * Shared by the tests that use `ask`, so records carry over: the first one files application 3201,
 * and the second therefore expects 3202. Reordering them, or running the second alone, shifts
 * these ids.
 */
const backend = createBackend()
/**
 * A new token is granted for each call, so a test can switch between accounts from one line to the
 * next. The answer comes back whole, refusals included, so a test has to compare `code` or `data`
 * itself.
 */
async function ask(as: AccountName, path: string, data = {}) {
  const { token } = backend.grant(backend.member(as))
  const answer = await backend.fetch(
    new Request(`http://x/${path}`, {
      method: 'POST',
      headers: { Authorization: token, 'Content-Type': 'application/json' },
      body: JSON.stringify(data),
    }),
  )
  return answer.json()
}

test('a customer whose shop is approved finds the functions of a merchant', async () => {
  // The menu is searched as JSON text, which finds an entry at whatever depth it is nested. It is
  // a function because the menu has to be asked for again after the approval.
  const functions = async () =>
    JSON.stringify((await ask('member', 'member/menuList', { groupType: 30_018 })).data)
  expect((await ask('member', 'member/customerFlag')).data).toBe(100)
  expect(await functions()).not.toContain('huodongguanli')

  await ask('member', 'merchant/submitMerchant', { type: 1, hyid: 1, shjc: '陈静鲜果' })
  // Filing alone must not change the flag: it is still 100 here and becomes 101 only after the
  // manager's check.
  expect((await ask('member', 'member/customerFlag')).data).toBe(100)
  const merchantIds = 3201
  await ask('manager', 'merchant/checkMerchant', { merchantIds, type: 1 })
  expect((await ask('member', 'member/customerFlag')).data).toBe(101)
  expect((await ask('member', 'business/SelectGysByRyID', { shId: -1 })).data.gysId).toBe(
    merchantIds,
  )
  expect(await functions()).toContain('huodongguanli')

  // The id joins the merchant's and the person's with "-", here `3201-VM100002`. Taking the person
  // out of the merchant must bring the flag back to 100.
  await ask('manager', 'supplier/deleteSupplierPersonnel', { gysRyId: `${merchantIds}-VM100002` })
  expect((await ask('member', 'member/customerFlag')).data).toBe(100)
})

test('an application waits for the recruiter whom it names', async () => {
  const sent = { type: 2, shjc: '橘洲茶馆', attractMerchantRys: 'VM100007' }
  await ask('manager', 'merchant/submitMerchant', sent)
  const confirm = async (as: AccountName) =>
    (await ask(as, 'merchant/ratioConfirm', { merchantIds: 3202 })).code
  // The two accounts that are not named try first. After a successful confirmation their refusal
  // could also mean that nothing was left to confirm.
  expect(await confirm('manager')).not.toBe(200)
  expect(await confirm('service')).not.toBe(200)
  expect(await confirm('sales')).toBe(200)
})

test('a changed bank account leaves the rest of a merchant’s file alone', async () => {
  const screen = await openScreen('/pages/addaMerchant/addShopMerchart', {
    query: { categories: 3, addmerchant: { merchantId: 2002, status: '通过' } },
  })
  for (const [field, text] of Object.entries({
    开户名: '老周鲜肉铺',
    开户行: '长沙银行',
    银行卡号: '6222000000000002',
    联行号: '313551070002',
  }))
    await screen.type(field, text)
  // A colleague corrects the same file meanwhile.
  const headers = {
    Authorization: JSON.parse(localStorage.cookie),
    'Content-Type': 'application/json',
  }
  // Sent once the form has loaded, so the form still holds the old contact. Only the id and the
  // contact are in it, as a change of one field.
  const body = JSON.stringify({ merchantId: 2002, lxr: '周老板娘' })
  await fetch('/merchant/modifyMerchant', { method: 'POST', headers, body })
  await screen.tap('保存')
  // The colleague's call went to the same path, so the last one is taken as the form's own. Its
  // `lxr` must be the colleague's value, which shows that saving starts from the record as it is
  // now and not as it was when the form opened.
  const sent = screen.sentTo('merchant/modifyMerchant').at(-1)
  expect(sent).toMatchObject({ merchantId: 2002, yhmc: '长沙银行', lxr: '周老板娘' })
  // Fields that this form did not change have to be absent, not merely equal: sent along, they
  // could overwrite something in the merchant's file.
  for (const field of [
    'warehouse_ids',
    'gyslxid',
    'jgsdq',
    'platform_ids',
    'sssc',
    'small_type_ids',
    'locations',
  ])
    expect(sent).not.toHaveProperty(field)
})

test('a settlement cycle that its merchant has written in words stays when staff change the contract', async () => {
  const screen = await openScreen('/pages/addaMerchant/addShopMerchart', {
    query: { categories: 1, addmerchant: { merchantId: 2002, status: '通过' } },
  })
  const { detail } = merchantsOf(screen.backend).find(2002)
  // Changed after the form was opened and in words instead of a number, so saving has to carry
  // over a value that the form has neither read before nor can count with.
  Object.assign(detail, { jszq: '月结' })
  await screen.tap('无库存')
  await screen.tap('保存')
  // Matching against an array also compares its length, so this expects exactly one call.
  expect(screen.sentTo('merchant/modifyMerchant')).toMatchObject([{ sfykc: 101, jszq: '月结' }])
})

test('staff give a contract to a merchant who has joined without one', async () => {
  const backend = createBackend()
  // Covers both ways in which a date can be absent, null and the empty text.
  Object.assign(merchantsOf(backend).find(2002).detail, { beginTime: null, endTime: '' })
  const screen = await openScreen('/pages/addaMerchant/addShopMerchart', {
    query: { categories: 1, addmerchant: { merchantId: 2002, status: '通过' } },
    backend,
  })
  await screen.tap('选择时间')
  // The places count from 0, so 2 and 4 are the third and the fifth day, which is why the dates
  // below end in -03 and -05. Year and month are left open.
  for (const day of [2, 4])
    await screen.tap(screen.root.querySelectorAll('.van-calendar__day')[day]!)
  await screen.tap('保存')
  const [sent] = screen.sentTo('merchant/modifyMerchant')
  expect(sent).toMatchObject({
    kssj: expect.stringMatching(/-03$/),
    jssj: expect.stringMatching(/-05$/),
  })
})

test('suppliers sell fresh produce, also where another industry has its name', async () => {
  // The same name stands under the ids 1 and 88. `Object.entries` gives the ids as texts with the
  // smaller first, so the rows arrive as "1", "2", "88".
  const industries = Object.entries({ 1: '生鲜', 2: '餐饮', 88: '生鲜' })
  const rows = industries.map(([city_id, city_name]) => ({ city_id, city_name }))
  const screen = await openScreen('/pages/addaMerchant/addShopMerchart', {
    query: { typeId: 100 },
    data: { 'merchant/base/industrylist': rows },
  })
  // One call, and for "1" alone: the later industry of the same name must neither replace the
  // first nor be asked for as well.
  expect(screen.sentTo('merchant/base/big_type/list')).toMatchObject([{ hyid: '1' }])
  expect(screen.text).not.toContain('餐饮')
})

test('where nobody was asked for the kind of merchant, every industry can be chosen', async () => {
  const screen = await openScreen('/pages/shanghuxinban/mendianshezhi')
  await screen.tap('行业')
  // The `s` flag lets the dots run across line breaks, so the two names only have to appear in
  // this order.
  expect(screen.text).toMatch(/生鲜.*酒店/s)
})

test('two industries of one name that a merchant was filed with read as that name', async () => {
  // Each field holds two ids joined by ",", and in the lists below both ids of a pair have the
  // same name. The form has to show that name once, not "吃饭,吃饭".
  const detail = { merchantId: 3104, tradeId: '2,88', bigCategoryId: '21,881' }
  const data = {
    'merchant/base/industrylist': [2, 88].map(city_id => ({ city_id, city_name: '吃饭' })),
    'merchant/base/big_type/list': [21, 881].map(id => ({
      big_type_id: id,
      big_type_name: '湘菜',
    })),
    'merchant/merchantDetail/3104': detail,
  }
  const screen = await openScreen('/pages/addaMerchant/FillintheInformation', {
    query: { addmerchant: detail, zero: 101 },
    data,
  })
  // What is in an input is not part of the page's text, so the values are read from the elements.
  const shown = [...screen.root.querySelectorAll('input')].map(({ value }) => value)
  expect(shown).toEqual(expect.arrayContaining(['吃饭', '湘菜']))
  const query = { shDetail: detail }
  const review = await openScreen('/pages/addaMerchant/supplierDetails', { query, data })
  expect(review.text).toContain('湘菜')
})

test('an industry and a category that are chosen again at once count', async () => {
  const screen = await openScreen('/pages/addaMerchant/addShopMerchart', { query: { typeId: 101 } })
  const lists = { 行业: 'big_type/list', 店铺分类: 'small_type/list' }
  for (const [field, path] of Object.entries(lists)) {
    // The refusal is set before the choice is made, so the request that follows the choice runs
    // into it. The wait gives the form time to recover without another tap.
    screen.reply(`merchant/base/${path}`, { code: 500, msg: '操作已生效，请勿重复操作！' })
    await screen.tap(field)
    await screen.tap(field === '行业' ? '咖啡茶吧' : '奶茶')
    await screen.wait(1000)
  }
  const chosen = [...screen.root.querySelectorAll('input')].map(({ value }) => value)
  expect(chosen).toEqual(expect.arrayContaining(['咖啡茶吧', '奶茶']))
  expect(screen.text).not.toContain('重复操作')
})

test('whoever a mistyped number belongs to does not join the new merchant', async () => {
  const address = '麓谷大道 27 号'
  const shop = {
    ...{ gysmc: '橘子咖啡有限公司', shjc: '橘子咖啡', lxr: '小橘', address },
    industry: { id: '9', name: '咖啡茶吧' },
    category: { ids: '91', name: '咖啡' },
    region: { id: '430104', name: '岳麓区' },
    point: { latitude: 28.2, longitude: 112.9, address },
  }
  // The key of the draft contains the stored `shid` 2001 and the `typeId` 101. Both have to agree
  // with what the form is opened with, or 继续填写 is not offered for it.
  const screen = await openScreen('/pages/addaMerchant/addShopMerchart', {
    query: { typeId: 101 },
    stored: {
      shid: 2001,
      drafts: { '2001,merchant,,101,': { typed: JSON.stringify(shop), seen: {}, at: Date.now() } },
    },
  })
  await screen.tap('继续填写')
  const { phone } = screen.backend.member('driver')
  // The member's number comes twice, with another one between, and the last number typed is a
  // different one again. The member found on the way must be forgotten by then. Four entries make
  // only three lookups.
  for (const number of [phone, '13912345678', phone, '0731-85551234']) {
    await screen.type('联系电话', number)
    await screen.wait(1000)
  }
  expect(screen.sentTo('merchant/telInfo')).toHaveLength(3)
  await screen.tap('下一步')
  expect(screen.text).toContain('内部成员')
  expect(screen.text).not.toContain(phone)
  await screen.wayBack()
  expect(screen.text).toContain('联系电话')

  // The right number, typed without a signal, is looked up with the next step.
  screen.network.down = true
  await screen.type('联系电话', phone)
  await screen.wait(1000)
  screen.network.down = false
  await screen.tap('下一步')
  await screen.wait(1000)
  expect(screen.text).toContain(phone)
})

// `$1` stands for the digits that the pattern below captures, so "tel":"139" stays quoted in the
// first case and becomes "tel":139 in the second. A comparison that minds the type would fail in
// one of them.
test.each([
  ['a text', '"tel":"$1"'],
  ['a number', '"tel":$1'],
])(
  'nor does such a one join by an application that is gone on with, with phones as %s',
  async (_, tel) => {
    const draft = { merchantId: 3106, status: '草稿箱' }
    const query = { categories: -1, zete: 101, addmerchant: draft }
    const screen = await openScreen('/pages/addaMerchant/addShopMerchart', {
      query,
      // Only the body is rewritten; passing the old response as the options keeps its status and
      // headers.
      answer: async response =>
        new Response((await response.text()).replace(/"tel":"(\d+)"/g, tel), response),
    })
    const { phone } = screen.backend.member('driver')
    await screen.type('联系电话', phone)
    await screen.wait(1000)
    // Opening the form again makes it start from its draft, so a member who was found earlier
    // could only come back from there.
    await openPage('/pages/addaMerchant/addShopMerchart', query)
    await screen.settle()
    await screen.tap('继续填写')
    await screen.type('联系电话', '13912345678')
    await screen.wait(1000)
    await screen.tap('下一步')
    expect(screen.text).toContain('内部成员')
    expect(screen.text).not.toContain(phone)
  },
)

test('a contact who signs up while the merchant is filed in belongs to it, also after the form was left', async () => {
  const draft = { merchantId: 3106, status: '草稿箱' }
  const query = { categories: -1, zete: 101, addmerchant: draft }
  const screen = await openScreen('/pages/addaMerchant/addShopMerchart', { query })
  // The number is looked up while no account has it, and only then is it given to the driver's
  // account. Whoever is found later must therefore come from a new lookup, not from the one made
  // while typing.
  const signUp = async (phone: string) => {
    await screen.type('联系电话', phone)
    await screen.wait(1000)
    screen.backend.member('driver').phone = phone
  }
  const isFound = async (phone: string) => {
    await screen.tap('下一步')
    await screen.wait(1000)
    expect(screen.text).toContain(phone)
  }
  await signUp('13912345678')
  await isFound('13912345678')
  await screen.wayBack()
  // The second round differs in that the form is left and reopened in between, so the draft must
  // not keep "nobody found" as a final result.
  await signUp('13912345679')
  await openPage('/pages/addaMerchant/addShopMerchart', query)
  await screen.settle()
  await screen.tap('继续填写')
  await isFound('13912345679')
})

test('of a driver who has joined the phone number is changed without a shop', async () => {
  const merchant = { merchantId: 3105, tradeName: '打车', status: '通过' }
  const screen = await openScreen('/pages/addaMerchant/addShopMerchart', {
    query: { categories: 0, zete: 100, addmerchant: merchant },
  })
  await screen.type('联系电话', '13912345678')
  await screen.tap('保存')
  expect(screen.sentTo('merchant/modifyMerchant')).toMatchObject([
    { merchantId: 3105, hyid: '67', lxrdh: '13912345678' },
  ])
})

test('a driver who was refused sees that above the empty form, not as if nothing had been filed', async () => {
  const refused = { merchantId: 3105, merchantName: '湘A·12345', driverId: 8105, status: '拒绝' }
  const screen = await openScreen('sijiruzhu', { data: { 'merchant/merchantList': [refused] } })
  await screen.tap('湘A·12345 的申请 审核未通过')
  expect(screen.text).toContain('司机入驻记录')
})

test('a corrected application whose answer was lost is not sent over what staff have approved since', async () => {
  // Fills every paper with "1", so that no unfinished step holds the application back and only the
  // status in the list decides.
  const driver = Object.fromEntries(
    'contacts driverAge IDCard_Back IDCard_Front driverCard carCard serviceSuperviseCard carPictures'
      .split(' ')
      .map(name => [name, '1']),
  )
  const papers = { ...driver, driverId: 8105, tel: '13912345678', carNo: '湘A·1', cityId: '430100' }
  const row = { merchantId: 3105, merchantName: '湘A·1', driverId: 8105 }
  // Opens the same correction with the given status in the list and answers how often the
  // application was sent: not at all once it is approved, once while it is still refused.
  const correct = async (status: string) => {
    const screen = await openScreen('/pages/addaMerchant/addHireMerchants', {
      query: { indexKey: 101, shid: 3105, driverId: 8105 },
      data: {
        'merchant/driver/driverDetail': [papers],
        'merchant/driver/submitDriver': 8105,
        'merchant/merchantList': [{ ...row, status }],
        'merchant/modifyMerchant': null,
      },
    })
    // The driver's phone number has no account.
    screen.reply('merchant/telInfo', { code: 500, msg: '没有找到该用户' })
    await screen.tap('提交审核')
    return screen.sentTo('merchant/modifyMerchant').length
  }
  expect(await correct('通过')).toBe(0)
  expect(await correct('拒绝')).toBe(1)
})

test('nor is that of a shop whose list still shows it as refused', async () => {
  const backend = createBackend()
  // This is the backend's own record, not a copy. Setting its status further down changes what the
  // next request is told, while the open page still shows the refusal.
  const filed = merchantsOf(backend).find(3104)
  // The account that opens the form has to be the submitter, or the application would not be among
  // its own.
  Object.assign(filed, { source: 1, submitter: backend.member('restaurant').ccno })
  const address = '/pages/addaMerchant/FillintheInformation'
  const screen = await openScreen(address, { as: 'restaurant', backend })
  await screen.tap('我的门店 审核未通过')
  filed.status = '通过'
  for (const tap of ['1.刘姐早餐店', '下一步', '提交审核']) await screen.tap(tap)
  expect(screen.text).toContain('这份申请已提交，已通过')
  expect(screen.sentTo('merchant/modifyMerchant')).toEqual([])
})
