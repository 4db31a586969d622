/*
 * Opens the real screens on a simulated backend and checks that saving keeps both what the user
 * typed and what others stored in the meantime. A test taps and types by visible label, may change
 * the backend's records behind the open screen or spoil an answer, and then looks at the requests
 * sent, the text shown or the stored record. The order matters: a record changed before
 * `openScreen` is what the screen first reads, one changed after it plays the colleague. Tests
 * that need such a change take records from `merchantsOf` on the same backend as the screen.
 */
import { createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { openPage } from '@/common/navigation'
import { merchantsOf } from '../../../backend/records/merchants'

// The save has to send the list now on the server minus the member removed here, not the list the
// screen once read.
test('a member whom a colleague has just added stays when another one is removed', async () => {
  const backend = createBackend()
  const { detail } = merchantsOf(backend).find(2002)
  const [first, second, added] = ['VM100002', 'VM100003', 'VM100004'].map(id => ({ id, name: id }))
  detail.merchantRys = [first, second]
  const screen = await openScreen('/pages/addaMerchant/addShopMerchart', {
    backend,
    query: { categories: 4, zete: 100, addmerchant: { merchantId: 2002, status: '通过' } },
  })
  // Positions count from 0, so this removes VM100003; with VM100004 added on the server, VM100002
  // and VM100004 are left.
  await screen.tap('移除', 1)
  detail.merchantRys = [first, second, added]
  await screen.tap('保存')
  expect(screen.sentTo('merchant/modifyMerchant')).toMatchObject([
    { merchantRys: 'VM100002,VM100004' },
  ])
})

// The first save reaches the backend before its answer is dropped, so the server already holds the
// new values. The second save must recognise them as its own and go through without a question.
test('a fee and a discount whose first save got no answer are not taken for a colleague’s', async () => {
  let isLost = true
  const screen = await openScreen('/pages/addaMerchant/addShopMerchart', {
    query: { categories: 2, zete: 100, addmerchant: { merchantId: 2002, status: '通过' } },
    answer(response, path) {
      if (isLost && path.endsWith('modifyMerchant')) throw TypeError('Failed to fetch')
      return response
    },
  })
  await screen.type('推广费', '3')
  await screen.type('会员折扣', '8.8')
  await screen.tap('保存')
  isLost = false
  await screen.tap('保存')
  expect(screen.text).toContain('保存成功')
  // Both are typed in display units and sent as fractions: 3 percent becomes 0.03, and a discount
  // of 8.8 out of 10 becomes 0.88.
  const saved = { hzfsz: '0.03', discount: '0.88' }
  expect(screen.sentTo('merchant/modifyMerchant')).toMatchObject([saved, saved])
})

test('a shop whose address is changed without its point on the map is asked about', async () => {
  const screen = await openScreen('/pages/addaMerchant/addShopMerchart', {
    query: { categories: 0, zete: 100, addmerchant: { merchantId: 2002, status: '通过' } },
  })
  await screen.type('详细地址', '麓谷大道 27 号')
  await screen.tap('保存')
  await screen.tap('去改位置')
  // Choosing to correct the position cancels the save, so nothing may have been sent yet; only the
  // answer that the position is unchanged lets the address through.
  expect(screen.sentTo('merchant/modifyMerchant')).toEqual([])
  await screen.tap('保存')
  await screen.tap('位置没变')
  expect(screen.sentTo('merchant/modifyMerchant')).toMatchObject([{ address: '麓谷大道 27 号' }])
})

// The first column is the way the application came in, the second the verdict tapped. Both ways
// are tried because only 招商 puts a dialog before the verdict, where a rejection also needs its
// reason.
test.each([
  ['招商', '驳回'],
  ['招商', '通过'],
  ['我要开店', '通过'],
])(
  'an application by %s that a colleague has just decided gets another verdict (%s) only after a question',
  async (types, verdict) => {
    const shDetail = { merchantId: 3102, types, status: '待处理' }
    const screen = await openScreen('/pages/addaMerchant/supplierDetails', {
      query: { shDetail, index: 1 },
    })
    const merchants = merchantsOf(screen.backend)
    // The decision is recorded only now, after the page was opened with 待处理, so the page can learn
    // of it only by asking the server again.
    merchants.record(merchants.find(3102), screen.backend.member('service').ccno, '通过了申请')
    await screen.tap(verdict)
    if (types === '招商') {
      if (verdict === '驳回') await screen.type('驳回原因', '缺执照')
      await screen.tap('确定')
    }
    expect(screen.text).toContain('客服 唐敏刚通过了申请')
    await screen.tap('取消')
    // Backing out of the question must leave the colleague's decision alone: no verdict is sent,
    // and the page does not go on to 完善资料.
    expect(screen.sentTo('merchant/checkMerchant')).toEqual([])
    expect(screen.text).not.toContain('完善资料')
  },
)

test('an application that a colleague decided while the list stood there is only looked at', async () => {
  const backend = createBackend()
  const merchants = merchantsOf(backend)
  const waiting = merchants.find(2002)
  Object.assign(waiting, { status: '待处理', source: 2 })
  const screen = await openScreen('onboardingAudit', { backend })
  // Approved behind the list, which still shows the shop as waiting. The details opened from it
  // must offer no 驳回.
  merchants.approve(waiting)
  await screen.tap('16.老周鲜肉铺')
  expect(screen.text).toContain('老周鲜肉铺有限公司')
  expect(screen.text).not.toContain('驳回')
})

test('who has decided an application is not asked again while the list can not be read', async () => {
  const shDetail = { merchantId: 3102, types: '招商', status: '待处理' }
  const query = { shDetail, index: 1 }
  const screen = await openScreen('/pages/addaMerchant/supplierDetails', { query })
  // `statusNow` reads this path and falls back to the status it was given when the request fails.
  // A failing list must therefore neither block the verdict nor bring the buttons back after it.
  screen.reply('merchant/merchantCheckList', 'no answer')
  await screen.tap('通过')
  await screen.tap('确定')
  expect(screen.sentTo('merchant/checkMerchant')).toHaveLength(1)
  expect(screen.text).not.toContain('驳回')
})

test('who chose another industry and goes on later chooses from its categories', async () => {
  const form = '/pages/addaMerchant/FillintheInformation'
  const query = { addmerchant: { merchantId: 3104, status: '拒绝' }, zero: 100 }
  const screen = await openScreen(form, { query })
  // Looked up anew at each call and only in a page that isn't inert, because opening the form a
  // second time can leave the first one in the document with the same placeholders.
  const field = (placeholder: string) =>
    screen.root.querySelector(`.page:not([inert]) [placeholder="${placeholder}"]`)!
  await screen.tap(field('请选择行业'))
  await screen.tap('咖啡茶吧')
  await openPage(form, query)
  await screen.settle()
  await screen.tap('继续填写')
  await screen.tap(field('请选择店铺分类'))
  // 奶茶 belongs to the industry chosen in the draft, 湘菜 to the one stored with the application; the
  // categories have to follow the draft.
  expect(screen.text).toContain('奶茶')
  expect(screen.text).not.toContain('湘菜')
})

// A missing `data` and an empty list both count as successful answers, so the page can't rely on a
// failed request to notice that the papers are absent.
test.each([{ code: 200 }, { code: 200, data: [] }])(
  'an answer without a driver’s papers does not wipe them: %j',
  async nothing => {
    let isEmpty = false
    const screen = await openScreen('/pages/addaMerchant/completeInformation', {
      query: { keyIndex: 1, driverId: 8005, id: '430100', loadIndex: 101 },
      answer: (response, path) =>
        isEmpty && path.endsWith('driverDetail') ? Response.json(nothing) : response,
    })
    await screen.type('驾龄', '9')
    isEmpty = true
    await screen.tap('保存')
    isEmpty = false
    const sent = () => screen.sentTo('merchant/driver/submitDriver')
    // The page may either refuse to save on the empty answer or go on with the papers it has. Both
    // are accepted, as long as exactly one submission goes out and it still holds the papers.
    if (!sent().length) await screen.tap('保存')
    expect(sent()).toMatchObject([{ driverAge: '9', carCard: '📄' }])
  },
)

test('an application that is corrected keeps the small classes of a category that is no longer offered', async () => {
  const screen = await openScreen('/pages/addaMerchant/FillintheInformation', {
    query: { addmerchant: { merchantId: 3104, status: '拒绝' }, zero: 100 },
    data: { 'merchant/base/big_type/list': null, 'merchant/base/small_type/list': null },
  })
  await screen.tap('下一步')
  await screen.tap('提交审核')
  const [sent] = screen.sentTo('merchant/modifyMerchant')
  expect(sent).toMatchObject({ merchantId: 3104, big_type_id: expect.stringMatching(/\d/) })
  // With no list to choose from, the small classes must be left out of the request altogether; an
  // empty value could be taken for a wish to clear them.
  expect(sent).not.toHaveProperty('small_type_ids')
})

test('what is typed while an application is read again by itself stays', async () => {
  let release = () => {}
  let signal: Promise<void> | undefined
  const screen = await openScreen('/pages/addaMerchant/FillintheInformation', {
    query: { addmerchant: { merchantId: 3104, status: '拒绝' }, zero: 100 },
    async answer(response, path) {
      if (path.includes('merchantDetail')) await signal
      return response
    },
  })
  await screen.wait(60_000)
  // Until here `signal` was undefined, so awaiting it didn't hold up the first load. From now on
  // the answer with the details hangs until `release` is called, which leaves time to type while
  // it is under way.
  signal = new Promise(resolve => {
    release = resolve
  })
  dispatchEvent(new Event('online'))
  const contact = screen.root.querySelector<HTMLInputElement>('[placeholder="姓名"]')!
  contact.value = '柳青'
  // Setting `value` from a script fires no event, so the form learns of the text only through this
  // one.
  contact.dispatchEvent(new Event('input', { bubbles: true }))
  release()
  await screen.settle()
  expect(contact.value).toBe('柳青')
})

test('of several applications the one that a colleague has just decided is left out of the next try', async () => {
  const backend = createBackend()
  const [first, second] = [2001, 2002].map(merchantsOf(backend).find)
  for (const waiting of [first!, second!]) Object.assign(waiting, { status: '待处理', source: 2 })
  const screen = await openScreen('onboardingAudit', { backend })
  await screen.tap('批量审核')
  await screen.tap('待审核', 0)
  await screen.tap('待审核', 1)
  // Both are ticked by now, and the change reaches only the server, so the first application is
  // decided while the screen still has it selected.
  first!.status = '拒绝'
  // Over the two rounds only one request may go out, and it names 2002 alone: 2001 is dropped from
  // the selection rather than sent along or blocking the other.
  for (let time = 0; time < 2; time++) {
    await screen.tap('通过')
    await screen.tap('确定')
  }
  expect(screen.sentTo('merchant/checkMerchant')).toMatchObject([{ merchantIds: '2002' }])
})

test('what a merchant has typed outlasts an answer without its record', async () => {
  let isEmpty = false
  const screen = await openScreen('JiBenZiLiao', {
    as: 'supplier',
    answer: (response, path) =>
      isEmpty && path.endsWith('info/query') ? Response.json({ code: 200 }) : response,
  })
  await screen.type('联系人', '周老板娘')
  isEmpty = true
  await screen.tap('保存')
  // Without the record there is nothing to compare the typed text with, so the save stops. The
  // text has to survive as a draft, which the reopened page offers through 继续填写.
  expect(screen.sentTo('merchant/summary/info/modify')).toEqual([])
  isEmpty = false
  await openPage('/pages/jinhuodan/yemian', {
    componentDetail: { component: 'JiBenZiLiao', name: '资料' },
  })
  await screen.settle()
  await screen.tap('继续填写')
  await screen.tap('保存')
  expect(screen.sentTo('merchant/summary/info/modify')).toMatchObject([{ lxr: '周老板娘' }])
})

test('a picture of the rooms that a colleague has just added stays when another one is removed', async () => {
  const backend = createBackend()
  const { detail } = merchantsOf(backend).find(2001)
  detail.workingEnvironmentImages = ['1.png', '2.png']
  const screen = await openScreen('JiBenZiLiao', { as: 'supplier', backend })
  const rooms = [...screen.root.querySelectorAll('.pictures')].at(-1)!
  // Takes away 1.png, the first picture of the last group. The server gains 3.png afterwards, so
  // the right result is 2.png and 3.png.
  await screen.tap(rooms.querySelector('[aria-label^=删除]')!)
  detail.workingEnvironmentImages = ['1.png', '2.png', '3.png']
  await screen.tap('保存')
  expect(screen.sentTo('merchant/summary/info/modify')).toMatchObject([
    { workingEnvironmentImages: ['2.png', '3.png'] },
  ])
})

test('a picture that a colleague has added stays, though the story was read again while it was changed', async () => {
  const backend = createBackend()
  const records = merchantsOf(backend)
  const stored = (...names: string[]) =>
    records.setMedia(2001, { lists: names.map(img => ({ type: 39526, img })), shjj: '' })
  stored('/gys/1', '/gys/2')
  const screen = await openScreen('merchantFeatures', { as: 'supplier', backend })
  await screen.tap(screen.root.querySelectorAll('.remove')[1]!)
  // The screen reads this longer list while /gys/2 is already removed in it. Compared with the
  // list read last, the untouched /gys/3 would look removed too; the removal has to be measured
  // against the list it was made in.
  stored('/gys/1', '/gys/2', '/gys/3')
  await screen.wait(60_000)
  dispatchEvent(new Event('online'))
  await screen.settle()
  await screen.tap('保存')
  expect(records.mediaOf(2001).lists.map(({ img }) => img)).toEqual(['/gys/1', '/gys/3'])
})
