/*
 * Drives the after-sales and coupon pages from the outside: a test opens a page with `openScreen`,
 * taps and types by the labels a user sees, and then checks the text shown, the requests sent and
 * the records of the in-memory backend. Applications, decisions, refunds, the bearing of costs and
 * coupon requests are covered, mostly where an answer is lost, a colleague is faster or the app is
 * restarted. Trouble is staged with `screen.reply`, an `answer` hook or a replaced `fetch`, and
 * has to be in place before the tap that sends the request. `line`, `photo`, `addPhoto` and
 * `instead` are shared by several tests, while backends and screens are made anew in each.
 */
import { createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { openPage, relaunch } from '@/common/navigation'
import { shiftDays, today } from '@/common/period'
import { getStored } from '@/common/storage'
import { stepBack } from '@/components/useWayBack'
import { grantLogin } from '@/state/session'
import { afterSalesOf } from '../../../backend/records/afterSales'

/**
 * The file's name comes back in what is sent: the first test expects `1-leaf.png` as the `tp` of
 * the application.
 */
const photo = new File(['leaf'], 'leaf.png', { type: 'image/png' })

/**
 * Takes the three steps of adding a picture: the button, the choice of the album, the file.
 * Several pages or tabs may be in the document at once, so the first button outside inert or
 * hidden parts is taken; tapping the first of them all could add the picture to a form nobody
 * sees. The selector relies on the inline style reading `display: none` with its space.
 */
async function addPhoto(screen: Awaited<ReturnType<typeof openScreen>>) {
  const buttons = [...screen.root.querySelectorAll('[aria-label=添加图片]')]
  await screen.tap(buttons.find(button => !button.closest('[inert], [style*="display: none"]'))!)
  await screen.tap('从相册选择')
  await screen.pickFiles(photo)
}

test('a buyer applies, staff settle the case once, and the refund is in the balance', async () => {
  const screen = await openScreen('/pages/index/shouhoufuwu', { as: 'restaurant' })
  const { backend } = screen
  // The balance is noted before anything is done, as it is compared twice: it must be unchanged
  // after the application and higher by the refund after the decision.
  const buyer = backend.shop.buyers.find(({ memberId }) => memberId === 1001)!
  const balance = buyer.balance

  await screen.tap(screen.root.querySelector('[aria-expanded]')!)
  expect(screen.text).toContain('上海青')
  // Places count from 0, so this is the second of the order's goods, which is why the application
  // is expected to carry `ddmx` 10010201 and not 10010200.
  await screen.tap('申请售后', 1)
  await screen.tap('提交')
  expect(screen.text).toContain('请选择售后类型')
  await screen.tap('售后类型')
  await screen.tap('质量问题')
  // 120 is over the limit of 100 percent and is refused while typing. What is still missing is
  // asked for at each attempt to submit, first the type and then the picture, and nothing is sent
  // until both are there.
  await screen.type('补偿数量', '120')
  expect(screen.text).toContain('比例不能大于100')
  await screen.type('补偿数量', '50')
  await screen.type('备注', '有一半发黄')
  await screen.tap('提交')
  expect(screen.text).toContain('请上传图片')
  await addPhoto(screen)
  await screen.tap('提交')
  expect(screen.text).toContain('提交成功')
  // The order's other goods may not be as they should be either.
  expect(screen.text).toContain('上海青')
  const [sent] = screen.sentTo('shouhoumk/shouhoutj')
  expect(sent).toMatchObject({ ddmx: '10010201', bili: '50', tp: '1-leaf.png', htid1: '4001' })
  // The amount is read from the request instead of being written down here, so the later check of
  // the balance holds whatever the goods cost.
  const refund = Number(sent.tuikuanjine)
  expect(refund).toBeGreaterThan(0)
  expect(buyer.balance).toBe(balance)

  // From here staff are logged in on the same screen and backend, so the case they find is the one
  // the buyer has just made.
  grantLogin(backend.grant(backend.member('service')))
  await openPage('/pages/kefushouhou1/dingdanxuanze', { htid: 4001 })
  await screen.settle()
  await screen.tap('共4种商品')
  await screen.tap('去处理')
  expect(screen.text).toContain('有一半发黄')
  await screen.tap('提交')
  await screen.tap('确定')
  expect(screen.text).toContain('提交成功')
  expect(buyer.balance).toBeCloseTo(balance + refund)
  await screen.wait(0)
  expect(screen.text).toContain('选择商品')
  // The settlement must have gone out once, although the page was left through a question, a
  // message and a return to the list.
  expect(screen.sentTo('other/992817')).toHaveLength(1)
  // Nobody has chosen to.
  expect(screen.sent.some(({ path }) => /BlockCustomer|markMalicious/.test(path))).toBe(false)
})

// The case is opened twice, and the excluded type is added in between. The second opening must
// read the exclusion anew: without the doubling, 22.80 becomes 11.40.
test('what the company has left out of double compensation is refunded once', async () => {
  const backend = createBackend()
  const { excluded } = afterSalesOf(backend)
  const screen = await openScreen('shouhouIndex', { as: 'service', backend })
  await screen.tap('去处理', 1)
  expect(screen.text).toContain('退款 ￥22.80')
  await screen.tap('售后处理')
  excluded.types.add(2191)
  await screen.tap('去处理', 1)
  expect(screen.text).toContain('退款 ￥11.40')
})

/**
 * The goods for which many of the tests open a case. It serves as page parameters as it is, and
 * spread into `open` with a type and a percentage it makes a case in the backend.
 */
const line = { ddid: 100102, ddmxid: 10010200, cpmc: '上海青' }

test('a percentage does not turn into pieces with another type of problem', async () => {
  const screen = await openScreen('/pages/kefushouhou1/tianjiashouhou/tianjiashouhou', {
    as: 'service',
    query: { params: line },
  })
  // The 50 is typed as a percentage. Once the type counts pieces, keeping it would mean fifty
  // pieces, so the refund has to fall from 70.80 to 0.00 until somebody types a number of pieces.
  await screen.type('补偿数量', '50')
  expect(screen.text).toContain('￥70.80')
  await screen.tap('问题类型')
  await screen.tap('破损（按件补偿）')
  expect(screen.text).toContain('退款 ￥0.00')
})

test.each([
  ['已退款', true],
  ['', false],
])(
  'whoever handles goods that are "%s" reads that the money has gone back: %s',
  async (status, told) => {
    // The first row is another item of the order and has been refunded in both runs. A page that
    // looked at any row instead of the one whose `n15071C1` equals `ddmxid` would tell of a refund
    // in the second run, too.
    const orderProductMessageVos = [
      { n15071C1: 10010201, productName: '小葱', num: 1, status: '已退款' },
      { n15071C1: line.ddmxid, productName: line.cpmc, num: 1, status },
    ]
    // Set from within the `answer` hook, while the order's details are still on their way.
    // Stepping back at that moment must report true, and the message has to appear on the page it
    // belongs to.
    let waits = false
    const screen = await openScreen('/pages/index/shouhoufuwu', {
      as: 'service',
      answer(response, path) {
        if (path !== '/allOrder/orderDetail') return response
        // Over another page it would be about nothing.
        waits = stepBack()
        return Response.json({ code: 200, data: { orderProductMessageVos } })
      },
    })
    // Opened on top of the first page, so that there is a page to which a step back could lead.
    await openPage('/pages/kefushouhou1/tianjiashouhou/tianjiashouhou', { params: line })
    await screen.settle()
    expect(waits).toBe(true)
    expect(screen.text.includes('已经退过款')).toBe(told)
  },
)

/** What the service answers where it is asked which refunds are due. */
const instead = (list?: () => Response) => (answer: Response, path: string) =>
  path === '/kefushouhou/daibanshouhou' && list ? list() : answer
/**
 * `unknown` and `none` are functions because the body of a `Response` can be read only once; each
 * call needs a fresh one. They stand for different things: with `unknown` there is no list at all,
 * with `none` there is a list and nothing is due.
 */
const unknown = () => new Response('', { status: 404 })
const none = () => Response.json({ code: 200, data: null })

test.each([
  ['', undefined],
  [', after a question where no list tells what is due', unknown],
])('after a lost reply only what is missing is repeated%s', async (_, list) => {
  const screen = await openScreen('/pages/kefushouhou1/tianjiashouhou/tianjiashouhou', {
    as: 'service',
    query: { params: line },
    answer: instead(list),
  })
  await screen.type('补偿数量', '10')
  await screen.type('备注原因', '客户来电')
  await addPhoto(screen)
  let lost = true
  const { fetch } = globalThis
  // The real request is made first and its answer then dropped, so the backend has stored the case
  // while the page sees a network failure. `lost` limits this to the first submission; later calls
  // pass through.
  globalThis.fetch = async (...given) => {
    const answer = await fetch(...given)
    if (!lost || !String(given[0]).includes('shouhoutijiao')) return answer
    lost = false
    throw new TypeError('Failed to fetch')
  }
  await screen.tap('提交')
  expect(screen.text).toContain('元给湘味小馆(麓谷店)（上海青）')
  await screen.tap('确定')
  // The payment must wait for the answer to the submission: without that answer the page does not
  // know yet whether there is a case to pay for.
  expect(screen.sentTo('wecharpay/sendaftersalesmoney')).toEqual([])
  screen.reply('wecharpay/sendaftersalesmoney', { code: 500, msg: '账户繁忙' })
  // Staff may have typed something else meanwhile.
  await screen.tap('提交')
  await screen.tap('确定')
  expect(screen.text).toContain('以已提交的内容为准')
  await screen.tap('确定')
  // With no list to consult, the page cannot find out whether the money has gone out and has to
  // ask. In the other run the backend's own list answers, and no question comes up.
  if (list) await screen.tap('没有，继续退款')
  expect(screen.text).toContain('账户繁忙')
  await screen.tap('继续未完成的步骤')
  // One stored case and two attempts to pay it, the first refused and the second successful. Equal
  // bodies show that the repetition asks for the same refund.
  expect(screen.sentTo('kefushouhou/shouhoutijiao')).toHaveLength(1)
  const [first, second] = screen.sentTo('wecharpay/sendaftersalesmoney')
  expect(first).toEqual(second)
  const { movements } = screen.backend.shop.buyers.find(({ memberId }) => memberId === 1001)!
  // The newest movement comes first. A single refund above the deposit shows that the buyer was
  // paid once.
  expect(movements.map(({ text }) => text)).toEqual(['售后退款：上海青', '充值'])
})

// Three lists that cannot be relied on: one is not found, one has a row without a number, one is
// empty. After a plain refusal the first two let the payment be repeated without a question, but
// an empty list may mean that a colleague has paid, so there staff are asked.
test.each([
  ['that the service does not know', unknown],
  ['that names no numbers', () => Response.json({ code: 200, data: [{}] })],
  ['that has left it out', none],
])('a refused refund is paid at the next try, whatever is said by a list %s', async (_, list) => {
  const screen = await openScreen('/pages/kefushouhou1/tianjiashouhou/tianjiashouhou', {
    as: 'service',
    query: { params: line },
    answer: instead(list),
  })
  await screen.type('补偿数量', '10')
  await screen.type('备注原因', '客户来电')
  await addPhoto(screen)
  screen.reply('wecharpay/sendaftersalesmoney', { code: 500, msg: '账户繁忙' })
  await screen.tap('提交')
  await screen.tap('确定')
  await screen.tap('继续未完成的步骤')
  // With the empty list four payments are tried: the one at the submission and the first in the
  // loop are refused, the second in the loop gets no answer, and the last goes through. The
  // question has to come back before every repetition, as the earlier reply „no” covers only the
  // attempt it was given for.
  if (list === none) {
    // Colleagues may pay it before each try, and not even a lost answer means then that it has gone out.
    for (const answer of [{ code: 500, msg: '账户繁忙' }, 'no answer']) {
      screen.reply('wecharpay/sendaftersalesmoney', answer)
      await screen.tap('没有，继续退款')
      await screen.tap('继续未完成的步骤')
    }
    await screen.tap('没有，继续退款')
  }
  expect(screen.text).toContain('提交成功')
  const { movements } = screen.backend.shop.buyers.find(({ memberId }) => memberId === 1001)!
  expect(movements[0]!.text).toBe('售后退款：上海青')
})

test.each([
  ['a colleague has paid what the service refused before', undefined, false, /已不在待退款里/],
  ['nobody knows what has become of the first', unknown, true, /可能已经退给客户/],
])('no second refund goes out where %s', async (_, list, isLost, told) => {
  const screen = await openScreen('/pages/kefushouhou1/tianjiashouhou/tianjiashouhou', {
    as: 'service',
    query: { params: line },
    answer: instead(list),
  })
  await screen.type('补偿数量', '10')
  await screen.type('备注原因', '客户来电')
  await addPhoto(screen)
  const path = 'wecharpay/sendaftersalesmoney'
  // The two runs differ in what is known of the first attempt: a refusal says that it paid
  // nothing, while no answer leaves it open.
  screen.reply(path, isLost ? 'no answer' : { code: 500, msg: '账户繁忙' })
  await screen.tap('提交')
  await screen.tap('确定')
  const { cases, pay } = afterSalesOf(screen.backend)
  // Paid in the backend directly, between the first attempt and the next, so it adds no request to
  // those that the screen has sent. The last check can therefore expect exactly one.
  pay(cases.find(({ paid }) => !paid)!.lsh)
  await screen.tap('继续未完成的步骤')
  expect(screen.text).toMatch(told)
  await screen.tap('已经退款')
  expect(screen.text).toContain('提交成功')
  expect(screen.sentTo(path)).toHaveLength(1)
})

test.each([
  ['asks a shop, which does not see what is due', 'supplier', undefined],
  ['sees that none is due any more', 'service', none],
] as const)(
  'who submits a case again whose answer was lost pays no second refund, but %s',
  async (_, as, list) => {
    const backend = createBackend()
    const { open, pay } = afterSalesOf(backend)
    const one = open({ ...line, wtlx: 2191, bili: 10 })
    const query = { params: { shouhouid: one.shouhouid } }
    const screen = await openScreen('/pages/index/shouhou2', {
      as,
      backend,
      query,
      answer(response, path) {
        // The hook is given the backend's finished answer, so the decision has been stored by the
        // time this throws. Every submission of it loses its answer, not just the first.
        if (path === '/other/992817') throw new TypeError('Failed to fetch')
        return instead(list)(response, path)
      },
    })
    await screen.type('备注原因', '发黄')
    await screen.tap('提交')
    await screen.tap('确定')
    // The refund goes out between the two submissions. The second one must notice that the case is
    // settled and must not pay on the strength of that alone.
    pay(one.lsh)
    await screen.tap('提交')
    await screen.tap('确定')
    await screen.tap('确定')
    // A shop gets no list of what is due and has to say itself that the money has gone; for staff
    // the empty list settles it.
    if (!list) await screen.tap('已经退款')
    expect(screen.text).toContain('提交成功')
    expect(screen.sentTo('wecharpay/sendaftersalesmoney')).toEqual([])
  },
)

test('staff who were slower than a colleague or the buyer neither pay nor reject', async () => {
  const screen = await openScreen('shouhouIndex', { as: 'service' })
  const { cases, close, open } = afterSalesOf(screen.backend)
  const staff = screen.backend.member('service')
  // Filtered before anything is closed, so places 0 and 1 keep matching the cards that were on the
  // list at the beginning, whatever state the cases take on later.
  const waiting = cases.filter(({ chulistate }) => chulistate === 101)
  await screen.tap('去处理')
  // The opened case is rejected behind the page's back, and a new one of the same line is opened.
  // `findLine` then finds another `zbid` and reports the opened case as rejected; going by the
  // line alone, the page would take the new case for the one it shows.
  close(waiting[0]!, 102, staff)
  // The buyer is fast, too.
  open({ ddmxid: waiting[0]!.ddmxid })
  await screen.tap('提交')
  await screen.tap('确定')
  expect(screen.text).toContain('这个售后刚被驳回')
  await screen.tap('确定')
  await screen.tap('售后处理')

  await screen.tap('去处理', 1)
  // The reverse race: the case is settled with 100 while the reason for a rejection is being
  // typed, so the rejection must not be sent.
  close(waiting[1]!, 100, staff)
  await screen.tap('驳回')
  await screen.type('请输入驳回原因', '照片看不清')
  await screen.tap('确定')
  expect(screen.text).toContain('不能再驳回')
  await screen.tap('确定')

  await relaunch('/pages/kefushouhou1/tianjiashouhou/tianjiashouhou', { params: line })
  await screen.settle()
  await screen.type('补偿数量', '10')
  await screen.type('备注原因', '客户来电')
  await addPhoto(screen)
  // The third race: staff have filled in a case of their own when the buyer applies for the same
  // goods. Submitting it as well would make two cases of one line.
  open({ ddmxid: line.ddmxid })
  await screen.tap('提交')
  await screen.tap('确定')
  expect(screen.text).toContain('客户刚申请了这件商品的售后')
  // The paths that settle, reject, create or pay. After all three races not one of them may have
  // been called, though reading calls are allowed.
  const decisions = /992817|992810|shouhoutijiao|sendaftersalesmoney/
  expect(screen.sent.filter(({ path }) => decisions.test(path))).toEqual([])
})

test('a refund that could not be paid is paid by the next try, without a second application', async () => {
  const screen = await openScreen('/pages/index/addshouhou', {
    as: 'restaurant',
    query: { ddmxid: line.ddmxid },
  })
  await screen.tap('售后类型')
  await screen.tap('质量问题')
  await screen.type('补偿数量', '10')
  await screen.type('备注', '发黄')
  await addPhoto(screen)
  // This answer carries an `lsh`, so the page goes on to ask for the refund by itself. Both
  // payments must name 77, the number of the one application, and the application must not be sent
  // again.
  screen.reply('shouhoumk/shouhoutj', { code: 200, msg: '', lsh: 77 })
  screen.reply('wecharpay/sendaftersalesmoney', { code: 500, msg: '账户繁忙' })
  await screen.tap('提交')
  expect(screen.text).toContain('账户繁忙')
  screen.reply('wecharpay/sendaftersalesmoney', { code: 200, msg: '' })
  await screen.tap('继续退款')
  expect(screen.text).toContain('提交成功')
  expect(screen.sentTo('shouhoumk/shouhoutj')).toHaveLength(1)
  expect(screen.sentTo('wecharpay/sendaftersalesmoney')).toEqual([{ orderNo: 77 }, { orderNo: 77 }])
})

test('a refund that was not paid can still be asked for after a look at another tab', async () => {
  const backend = createBackend()
  const screen = await openScreen('/pages/index/shouhoufuwu', {
    as: 'restaurant',
    backend,
    // This service settles at once.
    answer(response, path) {
      // Stands in for a service that settles while it answers. It counts on the new case being the
      // first in `cases`; closing it with 100 yields the `lsh` that the page needs for the
      // payment.
      if (!path.endsWith('shouhoutj')) return response
      const { cases, close } = afterSalesOf(backend)
      const { lsh } = close(cases[0]!, 100, backend.member('service'))
      return Response.json({ code: 200, msg: '', lsh })
    },
  })
  await screen.tap(screen.root.querySelector('[aria-expanded]')!)
  await screen.tap('申请售后', 1)
  await screen.tap('售后类型')
  await screen.tap('质量问题')
  await screen.type('补偿数量', '50')
  await screen.type('备注', '有一半发黄')
  await addPhoto(screen)
  screen.reply('wecharpay/sendaftersalesmoney', 'no answer')
  await screen.tap('提交')
  // Changing tabs and coming back must not lose the open refund, or the buyer would have no way
  // left to ask for it.
  await screen.tap('处理中')
  await screen.tap('可申请')
  await screen.tap('继续退款')
  // It may have gone out all the same.
  expect(screen.sentTo('wecharpay/sendaftersalesmoney')).toHaveLength(1)
  await screen.tap('没有，继续退款')
  expect(screen.text).toContain('提交成功')
  const { movements } = backend.shop.buyers.find(({ memberId }) => memberId === 1001)!
  expect(movements[0]!.text).toContain('售后退款')
})

test('each of a buyer’s shops has after-sales cases of its own', async () => {
  const query = { current: 1 }
  const screen = await openScreen('/pages/index/shouhoufuwu', { as: 'restaurant', query })
  // The match runs from the first 麓谷店 to 草鱼, so a single hit in it means that the shop is named
  // once up to there. If nothing matches, the optional chain yields undefined and the check fails.
  expect(screen.text.match(/麓谷店.*草鱼/)?.[0].match(/麓谷店/g)).toHaveLength(1)
  await screen.tap('湘味小馆(麓谷店)')
  await screen.tap('湘味小馆(五一店)')
  expect(screen.text).toContain('湘味小馆(五一店)')
  expect(screen.text).not.toContain('草鱼')

  const { fetch } = globalThis
  // Holds back the list of shops for five seconds, long enough for the buyer to choose another
  // shop first. After the wait of six seconds the late list has arrived, and it must not put the
  // former shop back.
  globalThis.fetch = async (...given) => {
    const answer = await fetch(...given)
    const isLate = String(given[0]).includes('web/dianpu')
    if (isLate) await new Promise(resolve => setTimeout(resolve, 5000))
    return answer
  }
  await relaunch('/pages/index/shouhoufuwu', query)
  await screen.settle()
  await screen.tap('湘味小馆(麓谷店)')
  await screen.tap('湘味小馆(五一店)')
  await screen.wait(6000)
  expect(screen.text).toContain('湘味小馆(五一店)')
})

test('a case that a chat names is found though its buyer orders for another shop by now', async () => {
  const screen = await openScreen('/pages/my/qiehuanmendian', { as: 'restaurant' })
  await screen.tap('切换')
  // A waiting case of this buyer, made for the shop ordered for before the switch. The page is
  // given its `ddid` and has to show it under that shop, not search the present one alone.
  const { ddid } = afterSalesOf(screen.backend).cases.find(
    one => one.memberId === 1001 && one.chulistate === 101,
  )!
  openPage('/pages/index/shouhoufuwu', { type: 101, ddid })
  await screen.settle()
  expect(screen.text).toMatch(/麓谷店.*草鱼/)
})

test('an application whose answer was lost is found again, not sent twice', async () => {
  const screen = await openScreen('/pages/index/addshouhou', {
    as: 'restaurant',
    query: { ddmxid: line.ddmxid },
  })
  await screen.tap('售后类型')
  await screen.tap('质量问题')
  await screen.type('补偿数量', '10')
  await screen.type('备注', '发黄')
  await addPhoto(screen)
  const { fetch } = globalThis
  // No flag ends the loss here: every application would lose its answer. Success is reachable only
  // by finding the stored case, not by sending it again.
  globalThis.fetch = async (...given) => {
    const answer = await fetch(...given)
    if (!String(given[0]).includes('shouhoutj')) return answer
    throw new TypeError('Failed to fetch')
  }
  await screen.tap('提交')
  // Staff settle it meanwhile, and the refund goes out.
  const { cases, close, pay } = afterSalesOf(screen.backend)
  pay(close(cases[0]!, 100, screen.backend.member('service')).lsh)
  // The app was closed and opened.
  await relaunch('/pages/index/addshouhou', { ddmxid: line.ddmxid })
  await screen.settle()
  // Brings back what was typed before the restart. Submitting it must first look for a case of the
  // line, which by now exists and has been paid.
  await screen.tap('继续填写')
  await screen.tap('提交')
  expect(screen.text).toContain('已经申请过售后')
  await screen.tap('确定')
  expect(screen.text).toContain('提交成功')
  expect(screen.sentTo('shouhoumk/shouhoutj')).toHaveLength(1)
  expect(screen.sentTo('wecharpay/sendaftersalesmoney')).toEqual([])
})

test('a refund that was left unpaid waits in the list, and is paid from there once', async () => {
  const screen = await openScreen('shouhouIndex', { as: 'service' })
  const buyer = (id: number) => screen.backend.shop.buyers.find(({ memberId }) => memberId === id)!
  const { balance } = buyer(1002)
  // The second card is handled before the first, so the place of the other one does not shift when
  // a settled case leaves the list. Both refunds are refused and stay due.
  for (const [place, problem] of [
    [1, '两条死鱼'],
    [0, '碎了两个'],
  ] as const) {
    await screen.tap('去处理', place)
    expect(screen.text).toContain(problem)
    screen.reply('wecharpay/sendaftersalesmoney', { code: 500, msg: '账户繁忙' })
    await screen.tap('提交')
    await screen.tap('确定')
    await screen.tap('售后处理')
  }
  await screen.tap('待退款 2')
  await screen.tap('退款', 1)
  await screen.tap('确定')
  expect(screen.text).toContain('待退款 1')
  expect(buyer(1001).movements[0]!.text).toBe('售后退款：草鱼')
  expect(buyer(1002).balance).toBe(balance)

  // The other one is paid by a colleague while the question stands.
  await screen.tap('退款')
  // Pays whatever is settled but still due, while the screen is waiting for an answer. The page
  // has to check again after the confirmation, not before the question alone.
  for (const { lsh, paid, chulistate } of afterSalesOf(screen.backend).cases)
    if (chulistate === 100 && !paid) afterSalesOf(screen.backend).pay(lsh)
  await screen.tap('确定')
  expect(screen.text).toContain('这笔退款刚被同事付出')
  // Two were refused while the cases were settled.
  expect(screen.sentTo('wecharpay/sendaftersalesmoney')).toHaveLength(3)
})

test.each([
  ['it has settled itself', false, 2],
  ['staff have settled meanwhile', true, 0],
])('a shop pays the refund of a case that %s', async (_, isLate, payments) => {
  const backend = createBackend()
  const { open, close, pay } = afterSalesOf(backend)
  const one = open({ ...line, wtlx: 2191, bili: 10 })
  const query = { params: { shouhouid: one.shouhouid } }
  const screen = await openScreen('/pages/index/shouhou2', { as: 'supplier', backend, query })
  await screen.type('备注原因', '发黄')
  // In the late run the case is settled and paid before the shop submits, so the prepared lost
  // answer is never used and no payment is sent. In the other run the first payment is lost and
  // the second follows the question, which makes two.
  if (isLate) pay(close(one, 100, backend.member('service')).lsh)
  screen.reply('wecharpay/sendaftersalesmoney', 'no answer')
  await screen.tap('提交')
  await screen.tap('确定')
  await screen.tap(isLate ? '确定' : '继续未完成的步骤')
  if (!isLate) await screen.tap('没有，继续退款')
  expect(screen.text).toContain('提交成功')
  expect(screen.text).not.toContain('没有权限')
  expect(screen.sentTo('wecharpay/sendaftersalesmoney')).toHaveLength(payments)
})

test('a refund whose case was left without its answer can still be paid where no list tells what is due', async () => {
  const backend = createBackend()
  const one = afterSalesOf(backend).open({ ...line, wtlx: 2191, bili: 10 })
  const address = '/pages/index/shouhou2'
  const query = { params: { shouhouid: one.shouhouid } }
  const answer = instead(unknown)
  const screen = await openScreen(address, { as: 'supplier', backend, query, answer })
  await screen.type('备注原因', '发黄')
  screen.reply('wecharpay/sendaftersalesmoney', 'no answer')
  await screen.tap('提交')
  await screen.tap('确定')
  // Starts the page afresh, so what is known of the unfinished refund has to come from what was
  // kept, not from the page's own state.
  await relaunch(address, query)
  await screen.settle()
  await screen.tap('没有，继续退款')
  await screen.tap('继续未完成的步骤')
  expect(one.paid).toBe(true)
  await relaunch(address, query)
  await screen.settle()
  expect(screen.text).toContain('这个售后已经处理过了。')
})

test('a case is not settled for 0 when what was paid has not come', async () => {
  const screen = await openScreen('shouhouIndex', {
    as: 'service',
    async answer(response, path) {
      // Alters the details of the case alone. The body has been used up by `json()`, so a new
      // response is built, with null for what was paid. Taken as a number, null is 0, which would
      // give a refund of 0 instead of the message expected here.
      if (!path.endsWith('daichulixq')) return response
      const { data, ...reply } = await response.json()
      return Response.json({ ...reply, data: { ...data, zhifuje: null } })
    },
  })
  await screen.tap('去处理')
  await screen.tap('提交')
  expect(screen.text).toContain('不能计算退款')
})

test('a case is settled though its line was read only just now', async () => {
  const screen = await openScreen('shouhouIndex', { as: 'service' })
  await screen.tap('去处理')
  // The service answers so when the same question is repeated too soon. `findLine` asks through
  // `patiently`, so the words must not reach the user; the wait below gives the repetition time,
  // and the case is then settled once.
  screen.reply('shouhoumk/shouhouddmx', { code: 500, msg: '操作已生效，请勿重复操作！' })
  await screen.tap('提交')
  await screen.tap('确定')
  expect(screen.text).not.toContain('操作已生效')
  await screen.wait(1000)
  expect(screen.sentTo('other/992817')).toHaveLength(1)
})

test('a case that was left open overnight is still for the day after', async () => {
  const screen = await openScreen('shouhouIndex', { as: 'service' })
  await screen.tap('去处理')
  // The day changes while the form is open. Submitted on the 23rd, it must carry the 24th, the day
  // after the submission and not the day after the opening.
  vi.setSystemTime('2026-12-23T08:00')
  await screen.wait(30_000)
  await screen.tap('提交')
  await screen.tap('确定')
  expect(screen.sentTo('other/992817')).toMatchObject([{ riqi: '2026-12-24 00:00:00' }])
})

test('a day that has passed does not come back with what was typed', async () => {
  const screen = await openScreen('shouhouIndex', { as: 'service' })
  await screen.tap('去处理')
  vi.setSystemTime('2026-12-23T08:00')
  await screen.wait(30_000)
  await screen.type('备注原因', '三条死鱼')
  // The draft was kept on the 23rd, when the day after was the 24th. Five days later the typed
  // reason is to come back but not that date: the 29th is expected.
  vi.setSystemTime('2026-12-28T08:00')
  const panel = { component: 'shouhouIndex', name: '售后处理' }
  await relaunch('/pages/jinhuodan/yemian', { componentDetail: panel })
  await screen.settle()
  await screen.tap('去处理')
  await screen.tap('继续填写')
  await screen.tap('提交')
  await screen.tap('确定')
  expect(screen.sentTo('other/992817')).toMatchObject([
    { clyj: '三条死鱼', riqi: '2026-12-29 00:00:00' },
  ])
})

test('the opened case is rejected, no other one', async () => {
  const screen = await openScreen('shouhouIndex', { as: 'service' })
  await screen.tap('去处理', 1)
  await screen.tap('驳回')
  await screen.type('请输入驳回原因', '照片看不清')
  await screen.tap('确定')
  expect(screen.text).toContain('已驳回')
  // The second card, 草鱼, was rejected and has left the list, while the first, 土鸡蛋, is still there.
  // The two numbers sent must belong to that same case.
  expect(screen.text).toContain('土鸡蛋')
  expect(screen.text).not.toContain('草鱼')
  expect(screen.sentTo('other/992810')).toMatchObject([{ mxid: 890_004, zbid: 880_004 }])
})

test('the staff bear the refund while the company is the party', async () => {
  const screen = await openScreen('/pages/kefushouhou1/xiangqing3/xiangqing3', {
    as: 'service',
    query: { params: { shouhouid: 880_001 } },
  })
  await screen.tap('提交')
  expect(screen.text).toContain('请选择责任人')
  const choose = async (party: string) => {
    await screen.tap('责任方')
    await screen.tap(party, 0)
  }
  // The fifth amount is that of 公司人员, following the order of the posts: 配送, 分拣, 投框, 商户, 公司人员. It
  // is read anew at each call, as it is filled with 29 for the company and emptied for another
  // party.
  const borne = () => screen.root.querySelectorAll('input[placeholder=承担金额]')[4]
  // Posts and persons, which follow, are called the same.
  await choose('公司')
  expect(borne()).toHaveProperty('value', '29')
  await choose('仓库')
  expect(borne()).toHaveProperty('value', '')
  await choose('公司')
  await screen.type('商户', '4')
  // What `chargedLists` makes of 4 for 商户 and 29 for 公司人员. A shop is charged as a whole and gets
  // -1; no person is chosen among the staff, which leaves the empty entry after the comma. The
  // question adds the two up to 33.
  const decision = { jines: '4,29', lxids: '20017,20018', ryids: '-1,', zrrid: 1862 }
  const submit = async () => {
    await screen.tap('提交')
    expect(screen.text).toContain('让责任人共承担 33 元，确定提交吗？')
    await screen.tap('确定')
  }
  // The first attempt fails on the network but still counts as sent, so two equal decisions are
  // expected below. The second must go out even though the case itself has long been settled.
  screen.network.down = true
  await submit()
  screen.network.down = false
  // That the case was settled says nothing of who bears it.
  await submit()
  expect(screen.text).toContain('提交成功')
  expect(screen.sentTo('kefushouhou/shouhoudingze')).toMatchObject([decision, decision])
  expect(screen.sentTo('wecharpay/sendaftersalesmoney')).toEqual([])
})

test.each([
  ['9', { jines: '20,9', lxids: '20017,20018', zrrid: 1862 }],
  ['', { jines: '20', lxids: '20017', zrrid: 1862 }],
])('who bears a case, and how much, outlasts the app', async (own, sent) => {
  const open = (stored?: object) =>
    openScreen('/pages/kefushouhou1/xiangqing3/xiangqing3', {
      as: 'service',
      query: { params: { shouhouid: 880_001 } },
      stored: { drafts: stored },
    })
  let screen = await open()
  await screen.tap('责任方')
  await screen.tap('公司', 0)
  // Typed over the amount that the choice of the company fills in. Either 9 or an emptied field
  // must survive the restart; filling it in again would charge the staff with something that was
  // taken away on purpose. An empty share is left out of the lists.
  await screen.type('公司人员', own)
  await screen.type('商户', '20')
  // The drafts are read before the new screen is opened and handed to it, as a restarted app would
  // find them in its storage.
  screen = await open(getStored('drafts'))
  await screen.tap('继续填写')
  await screen.tap('提交')
  expect(screen.sentTo('kefushouhou/shouhoudingze')).toMatchObject([sent])
})

test('what somebody was to bear does not pass to another one whom the service names by then', async () => {
  const open = (names: string[], stored?: object) =>
    openScreen('/pages/kefushouhou1/xiangqing3/xiangqing3', {
      as: 'service',
      query: { params: { shouhouid: 880_001 } },
      data: {
        'kefushouhou/zerenren': names.map(name => ({ gw: '分拣', name, ccno: `VM${name}` })),
      },
      stored: { drafts: stored },
    })
  let screen = await open(['老谭', '小周'])
  await screen.tap('责任方')
  await screen.tap('仓库', 0)
  await screen.tap('老谭')
  // `sharesOf` chooses the first person named, so the second has to be picked by hand. When the
  // service later names the first alone, `personOf` finds nobody for the kept number and
  // `lacksPerson` stops the submission instead of moving the 5 yuan to whoever is left.
  await screen.tap('小周')
  await screen.type('分拣', '5')
  screen = await open(['老谭'], getStored('drafts'))
  await screen.tap('继续填写')
  await screen.tap('提交')
  expect(screen.text).toContain('请选择分拣的责任人')
  await screen.tap('请选择')
  await screen.tap('老谭')
  await screen.tap('提交')
  expect(screen.sentTo('kefushouhou/shouhoudingze')).toMatchObject([
    { jines: '5', ryids: 'VM老谭' },
  ])
})

test('a coupon can be asked for where the service refuses to tell of others; without its answer staff are asked first', async () => {
  const screen = await openScreen('/pages/kefushouhou-2/quanxiangqing', {
    as: 'service',
    query: { htid: 4001 },
  })
  screen.reply('quanshenqing/qsqjilu', 'Bad gateway')
  await screen.tap('售后补偿券', 1)
  await screen.tap('发送')
  expect(screen.text).toContain('没有查到湘味小馆(麓谷店)是否已有券在申请中，仍要继续吗？')
  await screen.tap('取消')
  expect(screen.sentTo('quanshenqing/zengquan')).toEqual([])
  // A code other than the family's 100, yet a proper answer: there is nothing to report, so the
  // coupon is requested without a question. The unreadable answer before it left open whether one
  // was pending.
  screen.reply('quanshenqing/qsqjilu', { code: 101, msg: '无数据' })
  await screen.tap('发送')
  expect(screen.text).not.toContain('无数据')
  expect(screen.sentTo('quanshenqing/zengquan')).toHaveLength(1)
})

test('a coupon that was asked for once is granted once, and all others tell how they fared', async () => {
  const screen = await openScreen('quanshenqing', { as: 'service' })
  const { backend } = screen
  await screen.tap('申请')
  await screen.tap('湘味小馆(麓谷店)')
  await screen.tap('发送')
  expect(screen.text).toContain('请选择优惠券')
  await screen.tap('售后补偿券', 1)
  await screen.type('备注信息', '菜送错了两次')
  await screen.tap('发送')
  expect(screen.text).toContain('已有券在申请中，仍再申请吗？\n售后补偿券 10元 客服 唐敏')
  await screen.tap('确定')
  expect(screen.text).toContain('操作成功')
  expect(screen.sentTo('quanshenqing/zengquan')).toEqual([
    { htid: '4001', yhqid: '6102', beizhu: '菜送错了两次' },
  ])

  grantLogin(backend.grant(backend.member('manager')))
  const open = () =>
    openPage('/pages/jinhuodan/yemian', {
      componentDetail: { component: 'vlmJshenhe', name: '券审核' },
    })
  await open()
  await screen.settle()
  // Filtered again at each call, so it shows the coupons as they are after the approval.
  const own = () => backend.shop.coupons.filter(({ name }) => name === '售后补偿券')
  await screen.tap('通过')
  await screen.tap('确定')
  expect(own()).toMatchObject([{ memberId: 1001, amount: 20, claimed: true }])
  // Refuses the next decision only. Of the two requests left one passes and one fails, and the
  // failed one stays on the list to be rejected below, which must not add a coupon.
  screen.reply('quanshenqing/quanshenqing/auditDo', { code: 500, msg: '该申请已审核' })
  await screen.tap('一键通过')
  await screen.tap('确定')
  expect(screen.text).toContain('通过 1 个，失败 1 个\n该申请已审核')
  const granted = backend.shop.coupons.length
  await screen.tap('驳回')
  await screen.tap('确定')
  expect(backend.shop.coupons).toHaveLength(granted)
  await screen.tap('已驳回')
  expect(screen.text).toContain('售后补偿券')
})

test.each(['通过', '驳回', '一键通过'])(
  'what a colleague has decided is not decided again: %s',
  async button => {
    const screen = await openScreen('vlmJshenhe', { as: 'manager' })
    await screen.tap(button)
    // The list empties between the button and the confirmation. The page has to read it again
    // before deciding, for single decisions and for all at once.
    screen.reply('quanshenqing/quanshenqing/auditList', { code: 200, data: [] })
    await screen.tap('确定')
    expect(screen.text).toContain('申请有变动')
    expect(screen.sentTo('quanshenqing/quanshenqing/auditDo')).toEqual([])
  },
)

test('what was asked for before the holidays is decided after them', async () => {
  const screen = await openScreen('vlmJshenhe', { as: 'manager' })
  const asked = screen.root.querySelectorAll('article').length
  // Nine days on, the requests lie outside the period shown. The event stands for the app coming
  // back to the front, upon which the page takes up the new day.
  vi.setSystemTime(new Date(`${shiftDays(today(), 9)}T08:00:00`))
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  expect(screen.text).toContain('这段时间没有待审核的券申请')
  await screen.type('餐馆名称', '没有这一家')
  await screen.tap('搜索')
  // The dates and the number depend on the clock and the data, so the label to tap is cut from the
  // text on the screen. The tap must also drop the name searched for, or the requests would stay
  // hidden.
  await screen.tap(/[\d-]+ 至 [\d-]+ 还有 \d+ 个没有审核的申请，点此查看/.exec(screen.text)![0])
  expect(screen.root.querySelectorAll('article')).toHaveLength(asked)
})

test('a request that a new one has moved on to the next page can be decided', async () => {
  const path = 'quanshenqing/quanshenqing/auditList'
  const rows = (...ids: number[]) => ids.map(id => ({ id, dpmc: `餐馆${id}` }))
  const data = { [path]: rows(1, 2, 3, 4, 5), 'quanshenqing/quanshenqing/auditDo': null }
  const screen = await openScreen('vlmJshenhe', { as: 'manager', data })
  await screen.tap('通过', 4)
  // The two replies are used up in turn: a new request 6 has pushed 5 from the first page to the
  // second. Looking at the first page alone, the page would take request 5 for decided.
  for (const page of [rows(6, 1, 2, 3, 4), rows(5)]) screen.reply(path, { code: 200, data: page })
  await screen.tap('确定')
  expect(screen.sentTo('quanshenqing/quanshenqing/auditDo')).toMatchObject([{ id: 5 }])
})

test('a request that came twice, since new ones have moved its page on, is granted once', async () => {
  const path = 'quanshenqing/quanshenqing/auditList'
  const rows = [1, 2, 3, 4, 5].map(id => ({ id, dpmc: `餐馆${id}` }))
  // The same five rows answer for every page, so loading more brings each request a second time.
  // Five decisions and not ten show that they are told apart by `id`.
  const data = { [path]: rows, 'quanshenqing/quanshenqing/auditDo': null }
  const screen = await openScreen('vlmJshenhe', { as: 'manager', data })
  await screen.tap('加载更多')
  await screen.tap('一键通过')
  await screen.tap('确定')
  expect(screen.sentTo('quanshenqing/quanshenqing/auditDo')).toHaveLength(5)
})

test('a login that runs out in between stops no others, and only what has passed is counted', async () => {
  const screen = await openScreen('vlmJshenhe', { as: 'manager' })
  const asked = screen.root.querySelectorAll('article').length
  // With a single request the test would say nothing of the others that must go on after the
  // expired login.
  expect(asked).toBeGreaterThan(1)
  screen.reply('quanshenqing/quanshenqing/auditDo', { code: 401, msg: '登录过期' })
  await screen.tap('一键通过')
  await screen.tap('确定')
  expect(screen.text).toContain(`通过 ${asked} 个`)
  expect(screen.text).toContain('这段时间没有待审核的券申请')
})

test.each([
  ['still due', 1],
  ['paid by a colleague meanwhile', 0],
])('the refund of a settled case is paid from its old card if it is %s', async (_, payments) => {
  const backend = createBackend()
  const { cases, pay } = afterSalesOf(backend)
  const settled = cases.find(({ shouhouid }) => shouhouid === 880_001)!
  const query = { params: { shouhouid: settled.shouhouid } }
  const open = (more = {}) =>
    openScreen('/pages/index/shouhou2', { as: 'service', backend, query, ...more })
  expect((await open()).text).toContain('这个售后已经处理过了。 确定')
  // Makes the refund due again on a case that is already settled, which is what its old card has
  // to notice.
  settled.paid = false
  // That the number of another one is missing says nothing of it.
  if (payments) Object.assign(cases.find(one => one.paid)!, { paid: false, lsh: -1 })
  // With the list out of reach, the card must say that it could not find out, not that the refund
  // was paid.
  const answer = (reply: Response, path: string) =>
    path === '/kefushouhou/daibanshouhou' ? new Response('', { status: 502 }) : reply
  expect((await open({ answer })).text).toContain('没有查到退款是否付出')
  let waits = false
  const screen = await openScreen('/pages/index/shouhoufuwu', {
    as: 'service',
    backend,
    answer(reply, path) {
      // Told over the next case, it would pass for that one's.
      if (path === '/kefushouhou/daibanshouhou') waits ||= stepBack()
      return reply
    },
  })
  await openPage('/pages/index/shouhou2', query)
  await screen.settle()
  expect(waits).toBe(true)
  await screen.tap('继续退款')
  // Paid after the card was opened as due, so what the card knew is out of date. The next step
  // must ask the list again and send no payment.
  if (!payments) pay(settled.lsh)
  // The same was asked just before, as the case was opened.
  screen.reply('kefushouhou/daibanshouhou', { code: 500, msg: '操作已生效，请勿重复操作！' })
  await screen.tap('继续未完成的步骤')
  await screen.wait(1000)
  expect(screen.sentTo('wecharpay/sendaftersalesmoney')).toHaveLength(payments)
  expect(screen.sentTo('other/992817')).toEqual([])
})

test.each([
  ['/pages/index/shouhou2', '这个售后已经驳回', '退款金额'],
  ['/pages/kefushouhou1/xiangqing3/xiangqing3', '没有退款。仍要定责吗？', '责任方'],
])('%s of a rejected case knows it from a newer one of the same line', async (page, told, form) => {
  const backend = createBackend()
  const { cases, close, open } = afterSalesOf(backend)
  const former = cases.find(({ chulistate }) => chulistate === 101)!
  close(former, 102, backend.member('service'))
  // The newer case belongs to the same line, so a look at the line by `ddmxid` finds this one. Its
  // `zbid` differs from the `shouhouid` passed to the page, and by that the page must recognise
  // its own case as the rejected one.
  open({ ddmxid: former.ddmxid, tkje: 3 })
  const { shouhouid, ddid, ddmxid } = former
  const query = { params: { shouhouid, ddid, ddmxid } }
  const screen = await openScreen(page, { as: 'service', backend, query })
  expect(screen.text).toContain(told)
  // Each page closes the message with a button of its own. Afterwards the form must not be there,
  // as it would act on a case that is closed.
  await screen.tap(page.includes('shouhou2') ? '确定' : '返回')
  expect(screen.text).not.toContain(form)
})
