/*
 * Drives the customer pool of sales staff: taking customers and giving them back, sending coupons,
 * ringing and taking notes. Results are checked on the screen, in the requests that
 * `screen.sentTo` lists, and in the backend's records, which tests also change behind the page's
 * back to play a colleague. Several tests lose or spoil an answer: a coupon or a batch whose
 * outcome is unknown is asked about before it is sent again, while an unanswered call is reported
 * again by itself, as long as its day lasts.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { OF_DEVICE } from '@/app/member'
import { getStored, keepStored } from '@/common/storage'
import { session, setInfo } from '@/state/session'
import { couponPackagesOf } from '../../../../backend/records/couponPackages'
import { customerPoolOf, customerStatuses } from '../../../../backend/records/customerPool'
import { customerShopsOf } from '../../../../backend/records/customerShops'
import { wasRungToday } from '../assumedCalls'

type Packages = ReturnType<typeof couponPackagesOf>

test('customers are taken out of the pool, get one coupon however often it is tapped, and a note', async () => {
  const screen = await openScreen('qiangquansongquan', { as: 'sales' })
  const coupons = () => screen.backend.shop.coupons.filter(({ memberId }) => memberId === 1001)
  const before = coupons().length
  expect(screen.sentTo('drainage/kehuchi')).toMatchObject([
    { kefuchi: '0', khzt: '2,3,5', region: '', ryId: '', sfzl: '-1', xdzt: '-1', page: 1 },
  ])
  await screen.tap('抢客户')
  expect(screen.text).toContain('请先勾选客户')

  await screen.tap(screen.root.querySelector('[aria-label="徐记小炒"]')!)
  await screen.tap(screen.root.querySelector('[aria-label="书院路煲仔饭"]')!)
  await screen.tap('抢客户')
  // From 5 in the pool and 7 of one's own, taking two leaves 3 and 9.
  expect(screen.text).toMatch(/客户池 3 我的客户 9 .*已抢到 2 家客户/)

  await screen.tap('我的客户 9')
  await screen.tap('搜索')
  await screen.type('店铺名称或编号', '湘味小馆(麓谷店)')
  await screen.tap('确定')
  await screen.tap('发券')
  // The button itself is kept, so that both taps below hit the same one even if the question is
  // closing by then. The last 确定 on the page belongs to that question.
  const confirm = [...screen.root.querySelectorAll('button')]
    .filter(one => one.textContent === '确定')
    .at(-1)!
  // Nothing is awaited here, so the next tap comes before the first request is answered; still one
  // coupon may go out.
  confirm.click()
  await screen.tap(confirm)
  expect(screen.sentTo('drainage/sendCoupon')).toHaveLength(1)
  expect(coupons()).toHaveLength(before + 1)
  await screen.tap('发券')
  expect(screen.text).toContain('今天已给湘味小馆(麓谷店)发过引流券')
  await screen.tap('取消')

  await screen.tap('湘味小馆(麓谷店)')
  await screen.type('店铺名称或编号', '徐记小炒')
  await screen.tap('确定')
  await screen.tap('备注说明')
  await screen.type('请输入备注说明', '周五再联系')
  expect(screen.text).toMatch(/周五再联系 2026-12-22/)

  await screen.tap('1. 徐记小炒')
  await screen.tap('拨打')
  // A customer goes by two ids: htid is the shop's, by which `ofShop` finds an entry, and
  // n000053id is the pool entry's, by which `find` does.
  expect(screen.sentTo('drainage/addCall')).toMatchObject([{ htid: '4023', n000053id: '54023' }])
  await screen.tap('联系记录')
  expect(screen.text).toContain('业务员 彭宇【从客户池】徐记小炒【到我的客户】')
  await screen.tap('备注')
  expect(screen.text).toContain('添加备注：周五再联系')
})

test('a note that is being written outlasts its closing, its saving, and what is done for another customer', async () => {
  // Types without leaving the field: the `input` event changes the text, and the `change` event
  // sent separately below is what saves it.
  const write = (field: HTMLTextAreaElement, text: string) => {
    field.value = text
    field.dispatchEvent(new Event('input', { bubbles: true }))
  }
  const screen = await openScreen('qiangquansongquan', {
    as: 'sales',
    answer(response, path) {
      // This runs while the save is under way, so the text grows between request and answer.
      // `second` is declared further down, which works because the path is first requested after
      // the `change` event.
      if (path === '/drainage/addbeizhu') write(second!, '不需要券，要发票')
      return response
    },
  })
  await screen.tap('备注说明', 0)
  await screen.tap('备注说明', 1)
  const [first, second] = screen.root.querySelectorAll('textarea')
  write(first!, '还没写')
  write(second!, '不需要券')
  second!.dispatchEvent(new Event('change', { bubbles: true }))
  await screen.settle()
  // The save carries the text as it was at the `change` event, and its answer must not put that
  // text back over what was typed since.
  expect(screen.sentTo('drainage/addbeizhu')).toMatchObject([{ beizhu: '不需要券', htid: '4022' }])
  expect(second!.value).toBe('不需要券，要发票')
  // The first tap closes the first customer's note and the second opens it again; its text was
  // never saved, yet it is there.
  await screen.tap('备注说明', 0)
  await screen.tap('备注说明', 0)
  expect(screen.root.querySelector('textarea')!.value).toBe('还没写')
})

test('a coupon without an answer is asked about again for that customer, not for one of the same name', async () => {
  const phone = (id: number) => `1390000000${id}`
  const row = (id: number) => ({ id, htid: `${4000 + id}`, dpmc: '沙县小吃', phone: phone(id) })
  const screen = await openScreen('qiangquansongquan', {
    as: 'sales',
    data: {
      'drainage/kehuchi': { keHuMessageVoList: [row(1), row(2)] },
      'drainage/sendCoupon': null,
    },
  })
  // Takes the place of the first answer only; the second customer's coupon gets the null from
  // `data`.
  screen.reply('drainage/sendCoupon', 'Bad gateway')
  const sendTo = async (place: number) => {
    await screen.tap('发券', place)
    await screen.tap('确定')
  }
  // 4001 stays unanswered, 4002 goes through despite the same name, and the third round ends in a
  // question about 4001. That makes two requests.
  await sendTo(0)
  await sendTo(1)
  await sendTo(0)
  expect(screen.text).toContain(`上次没有收到“给沙县小吃 ${phone(1)}的引流券”的结果`)
  expect(screen.sentTo('drainage/sendCoupon').map(({ htid }) => htid)).toEqual(['4001', '4002'])
})

test('the pool opens once its filters are here, and what got no answer takes no second batch', async () => {
  const lost = new Set(['/drainage/selectCustomerStatus', '/drainage/oneClickSnatch'])
  const screen = await openScreen('qiangquansongquan', {
    as: 'sales',
    answer: (response, path) => (lost.delete(path) ? new Response('', { status: 502 }) : response),
  })
  const { ccno } = screen.backend.member('sales')
  const mine = () => customerShopsOf(screen.backend).shops.filter(({ ryId }) => ryId === ccno)
  const before = mine().length
  // The statuses sent as khzt come from the filter whose answer was lost, so the pool isn't read
  // without them.
  expect(screen.sentTo('drainage/kehuchi')).toEqual([])
  await screen.tap('重新加载')
  expect(screen.sentTo('drainage/kehuchi')).toMatchObject([{ khzt: '2,3,5' }])

  // `answer` is handed the backend's finished response, so the customers have been taken although
  // the page sees a 502. The records therefore show 3 more, and the pool falls from 5 to 2.
  await screen.tap('一键抢')
  expect(mine()).toHaveLength(before + 3)
  expect(screen.text).toContain('客户池 2')
  await screen.tap('一键抢')
  await screen.tap('先核对')
  expect(mine()).toHaveLength(before + 3)
})

test('the customer that is ticked or opened is the one that is taken, changed and given back', async () => {
  const screen = await openScreen('qiangquansongquan', { as: 'sales' })
  const { ccno } = screen.backend.member('sales')
  const { shops } = customerShopsOf(screen.backend)
  const mine = () => shops.filter(({ ryId }) => ryId === ccno)
  const before = mine()
  const second = () => screen.root.querySelectorAll('article')[1]!
  await screen.tap(second().querySelector('[role=checkbox]')!)
  const name = second().querySelector('[role=checkbox]')!.getAttribute('aria-label')
  await screen.tap('一键抢')
  expect(screen.text).toContain('不是已勾选的 1 家')
  await screen.tap('取消')
  await screen.tap('抢客户')
  // The records are changed in place, so comparing the objects themselves finds the shop that is
  // new among one's own.
  expect(mine().filter(shop => !before.includes(shop))).toMatchObject([{ dpmc: name }])

  // The tab's label holds a count that changes, so it is read from the screen.
  await screen.tap(/我的客户 \d+/.exec(screen.text)![0])
  // Contacts by place, to be compared with those after saving. The places match as long as no shop
  // joins or leaves one's own in between.
  const old = mine().map(({ lxr }) => lxr)
  const opened = second().querySelector('[role=checkbox]')!.getAttribute('aria-label')
  await screen.tap('今日电话')
  await screen.tap('今日未打')
  await screen.tap('拨打', 1)
  // What was said is still to be noted.
  expect(screen.text).toContain(opened)
  await screen.tap('发券', 1)
  await screen.tap('确定')
  await screen.tap('发券', 1)
  expect(screen.text).toContain(`今天已给${opened}发过引流券`)
  await screen.tap('取消')
  await screen.tap('今日未打')
  await screen.tap('今日已打')
  expect(screen.text).toContain(opened)
  await screen.tap('今日已打')
  await screen.tap('全部')
  const phone = '13900009999'
  await screen.tap('录入', 1)
  const contact = screen.root.querySelector<HTMLInputElement>('[placeholder=请输入联系人]')!
  expect(contact.value).toBe(shops.find(({ dpmc }) => dpmc === opened)!.lxr)
  // The number changes in the backend while the form is open. Saving a new contact has to keep it
  // and not write back the one the form was opened with.
  shops.find(({ dpmc }) => dpmc === opened)!.lxdh = phone
  await screen.type('联系人', '新来的老板')
  // The list leaves out whoever has refused: why is still to be noted.
  await screen.tap('已拒绝')
  await screen.tap('确定')
  const changed = mine().filter(({ lxr }, place) => lxr !== old[place])
  expect(changed).toMatchObject([{ dpmc: opened, lxr: '新来的老板', lxdh: phone }])
  await screen.tap(second().querySelector('[role=checkbox]')!)
  await screen.tap('放回客户池')
  expect(screen.text).toContain(`确定将${opened}放回客户池吗？`)
  await screen.tap('确定')
  // One was taken and one given back, so the count is that of the start, though the two are
  // different customers.
  expect(mine()).toHaveLength(before.length)
  expect(mine()).not.toContain(changed[0])
})

test('a customer whom a colleague has taken does not hold up those that are ticked under other words', async () => {
  const screen = await openScreen('qiangquansongquan', { as: 'sales' })
  // The search is labelled with its present word, so the second round has to open it by the first
  // customer's name.
  let word = '搜索'
  for (const name of ['徐记小炒', '书院路煲仔饭']) {
    await screen.tap(word, 0)
    await screen.type('店铺名称或编号', name)
    await screen.tap('确定')
    await screen.tap(screen.root.querySelector(`[aria-label="${name}"]`)!)
    word = name
  }
  const { shops } = customerShopsOf(screen.backend)
  // The colleague gets the customer after it was ticked, so the page learns of it from the attempt
  // to take it.
  shops.find(({ dpmc }) => dpmc === '徐记小炒')!.ryId = 'colleague'
  await screen.tap('抢客户')
  await screen.tap('确定')
  expect(screen.text).toContain('徐记小炒已被抢走')
  // 徐记小炒 is no longer among the ticked, so the second attempt takes the remaining one.
  await screen.tap('抢客户')
  expect(screen.text).toContain('已抢到 1 家客户')
})

test.each([
  ['counts calls', false],
  ['counts none', true],
])(
  'who was just rung stays when those who are still to be called are given back, if the service %s',
  async (_, isUnknown) => {
    const screen = await openScreen('qiangquansongquan', {
      as: 'sales',
      answer(response, path) {
        // For a service that doesn't count calls, what the backend has just noted is wiped and a
        // 404 returned. The page then has only its own memory of the call to go by.
        if (!isUnknown || path !== '/drainage/addCall') return response
        const [{ n000053id }] = screen.sentTo('drainage/addCall')
        customerPoolOf(screen.backend).find(n000053id)!.called = undefined
        return new Response('', { status: 404 })
      },
    })
    await screen.tap(/我的客户 \d+/.exec(screen.text)![0])
    await screen.tap('今日电话')
    await screen.tap('今日未打')
    const listed = screen.root.querySelectorAll('article').length
    await screen.tap('拨打', 1)
    const [{ n000053id }] = screen.sentTo('drainage/addCall')
    const rows = [...screen.root.querySelectorAll('article')]
    // The customer stays at the place it was rung from, 1, and is marked there and nowhere else.
    expect(rows.map(row => row.textContent!.includes('已处理')).indexOf(true)).toBe(1)
    expect(screen.text.match(/已处理/g)).toHaveLength(1)
    await screen.tap('全选')
    await screen.tap('放回客户池')
    await screen.tap('确定')
    const [{ ids }] = screen.sentTo('drainage/qiang')
    // 全选 passes over whoever was rung, so one fewer than listed is given back.
    expect(ids.split(',')).toHaveLength(listed - 1)
    expect(ids).not.toContain(n000053id)
    // A 404 is an answer, so the call isn't reported a second time with the lists read since.
    expect(screen.sentTo('drainage/addCall')).toHaveLength(1)

    // After a sign-out whoever has rung them still knows, and nobody else.
    const { info } = session
    // Leaves in storage what outlasts a sign-out. `info` is taken from the session before, as
    // `setInfo` replaces it for each of the two accounts.
    keepStored(OF_DEVICE)
    const knows = [info, { ccno: 'colleague' }].map(who => {
      setInfo(who)
      return wasRungToday({ id: n000053id })
    })
    expect(knows).toEqual([true, false])
  },
)

test('a number that a colleague has corrected meanwhile stays, though the list leaves its customer out by now', async () => {
  const screen = await openScreen('qiangquansongquan', { as: 'sales' })
  const sent = () => screen.sentTo('drainage/insertCustomerInformation')
  await screen.tap('录入', 1)
  const entry = customerPoolOf(screen.backend).ofShop(4022)!
  // Number and status change after the form was opened. The save has to find the customer although
  // the list leaves out the refused, and to send the colleague's number along with the new
  // contact.
  entry.shop.lxdh = '13900009999'
  entry.status = customerStatuses.find(({ name }) => name === '已拒绝')!.id
  await screen.type('联系人', '新来的老板')
  await screen.tap('确定')
  expect(sent()).toMatchObject([{ khId: '4022', lxr: '新来的老板', lxDh: '13900009999' }])

  await screen.tap('录入', 1)
  // Now the customer belongs to somebody else, so the save is held back and the count of requests
  // stays at 1.
  entry.shop.ryId = screen.backend.member('manager').ccno
  await screen.type('联系人', '刘姐')
  await screen.tap('确定')
  expect(screen.text).toContain('已不在当前列表里')
  expect(sent()).toHaveLength(1)
})

test('a filter that the service refuses says why, and its customers are listed all the same', async () => {
  const answer = (response: Response, path: string) =>
    path.endsWith('county/list') ? Response.json({ code: 500, msg: '没有权限' }) : response
  const screen = await openScreen('qiangquansongquan', { as: 'sales', answer })
  expect(screen.text).toMatch(/1\. .*没有权限/)
})

test.each([
  ['package', (records: Packages) => Object.assign(records.packages[0]!, { status: 30172 })],
  ['group', (records: Packages) => Object.assign(records.groups()[0]!, { 套餐状态: 101 })],
])('whoever has a paused %s gets no coupon', async (_, pause) => {
  const screen = await openScreen('qiangquansongquan', { as: 'sales' })
  const { backend } = screen
  // The pause comes after the list was read, so it has to be noticed when the coupon is sent.
  pause(couponPackagesOf(backend))
  await screen.tap('发券', 1)
  await screen.tap('确定')
  expect(screen.text).toContain('这家客户的券套餐已暂停')
  expect(backend.shop.coupons.filter(({ issued }) => issued)).toEqual([])
})

test('a coupon that is tapped again at once is asked about again, not told as sent', async () => {
  const screen = await openScreen('qiangquansongquan', { as: 'sales' })
  await screen.tap('发券', 1)
  await screen.tap('取消')
  // 发券 reads the customer anew before it asks. This refusal of a repeated request concerns that
  // reading, so it must not pass for a coupon sent.
  screen.reply('drainage/kehuchi', { code: 500, msg: '操作已生效，请勿重复操作！' })
  await screen.tap('发券', 1)
  await screen.wait(1000)
  expect(screen.text).toContain('给学府食堂二楼发一张引流券？')
  expect(screen.text).not.toContain('操作已生效')
})

test('of two branches of one name and one phone the question tells which one is given back', async () => {
  // Name and phone are the same for both, so the question has to go on to the 编号; where phones
  // differ, as in the coupon test above, the phone is enough.
  const branch = { dpmc: '沙县小吃', phone: '13900000001' }
  const rows = [1, 2].map(id => ({ ...branch, id, htid: `400${id}` }))
  const data = { 'drainage/kehuchi': { keHuMessageVoList: rows } }
  const screen = await openScreen('qiangquansongquan', { as: 'sales', data })
  await screen.tap('我的客户 7')
  await screen.tap(screen.root.querySelectorAll('article [role=checkbox]')[1]!)
  await screen.tap('放回客户池')
  expect(screen.text).toContain('确定将沙县小吃 13900000001 编号 4002放回客户池吗？')
})

// Ten o'clock plus 15 hours is 01:00 on the next day.
test.each([
  ['the same day', 0, '2026-12-22'],
  ['the next day', 15 * 3_600_000, undefined],
])('a call without a network is reported with the next list: %s', async (_, later, day) => {
  const screen = await openScreen('qiangquansongquan', { as: 'sales' })
  await screen.tap(/我的客户 \d+/.exec(screen.text)![0])
  screen.network.down = true
  await screen.tap('拨打', 1)
  await screen.tap('拨打', 2)
  await screen.tap('拨打', 3)
  // Once after each call, and once with the list that is read then: all others would get no answer, either.
  expect(screen.sentTo('drainage/addCall')).toHaveLength(6)
  // The first request belongs to the first customer rung; whether it gets through is read from the
  // backend's entry.
  const [{ n000053id }] = screen.sentTo('drainage/addCall')
  const called = () => customerPoolOf(screen.backend).find(n000053id)!.called
  expect(called()).toBe(undefined)
  screen.network.down = false
  // The clock moves before the list is read again. On the same day the waiting call is recorded; a
  // day later it is not, as it would count for the wrong day.
  vi.setSystemTime(Date.now() + later)
  await screen.tap('今日电话')
  await screen.tap('今日未打')
  expect(called()).toBe(day)
})

test('a call during which the phone closes the app is reported once it is opened again, and once only', async () => {
  const screen = await openScreen('qiangquansongquan', { as: 'sales' })
  // Requests go out, but their answers are held back, so the call is still pending when storage is
  // copied.
  screen.network.silent = true
  await screen.tap('拨打', 1)
  const stored = { info: session.info, rungCustomers: getStored('rungCustomers') }
  // A list is read before the answer is here.
  await screen.tap(/我的客户 \d+/.exec(screen.text)![0])
  const sent = screen.sentTo('drainage/addCall')
  // Reading a list reports waiting calls, but not one whose request is still under way.
  expect(sent).toHaveLength(1)
  screen.network.silent = false
  await screen.wait(5000)
  // The second screen plays the restart and knows of the call from `stored` alone. It has to
  // report the very same call, once.
  const later = await openScreen('qiangquansongquan', { as: 'sales', stored })
  expect(later.sentTo('drainage/addCall')).toEqual(sent)
})
