/*
 * Plays chats on the real pages against a test backend: one member has the screen, the other side
 * speaks through a socket of its own, and the visible text, the backend's record and the stored
 * unsentMessages are compared. Many tests break one link on the way of a message, from the phone
 * to the service and back: they empty the backend's hearers, mute tell, or silence the network.
 * The waits matter, since a text that does not come back is marked 未发送 only after a while. Where a
 * resend is to succeed, the link is mended first or a new connection takes over.
 */
import { createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { application } from '@/app/application'
import { closeSockets, connectliaotian } from '@/app/sockets'
import { pageEvents } from '@/common/events'
import { goBack, openPage, relaunch } from '@/common/navigation'
import { getStored } from '@/common/storage'
import { beginVisit, session, setInfo } from '@/state/session'
import { makeChats } from '../../../../../backend/records/chats'
import type { GoodsCard } from '../../records'

const groupId = 20_011_001
const query = { groupId, mingcheng: '青禾蔬菜', num: 3, merchantId: 2001, groupMemberType: 2 }
const open = () => openScreen('/pages/xiaoxi2/liaotian', { as: 'restaurant', query })

/** What the shop says on its own phone. */
function answer({ backend }: Awaited<ReturnType<typeof open>>, content: string) {
  // The shop gets a token and a connection of its own, so its words pass through the backend and
  // come to the screen as a push. Nothing is awaited here: callers settle the screen before they
  // look.
  const { token } = backend.grant(backend.member('supplier'))
  const phone = backend.sockets.connect(`/vlm-ecology-member/websocket/${token}`, () => {})
  phone.receive(JSON.stringify({ type: 1001, groupId, msgType: 'text', content }))
}

/**
 * Splitting at a word that occurs once gives two parts, hence the minus one.
 */
const times = (text: string, word: string) => text.split(word).length - 1

test('both sides of a chat read each other at once, and each message once', async () => {
  const vibrate = vi.fn()
  Object.assign(navigator, { vibrate })
  const screen = await open()
  expect(screen.text).toContain('21:00 前都可以🙂')

  await screen.type('消息', '加 2 份')
  await screen.tap('发送')
  expect(vibrate).not.toHaveBeenCalled()
  answer(screen, '好的<img src=x onerror=alert(1)>')
  // Goes straight to the page as an event, past the backend, so it is a second arrival beside the
  // shop's answer.
  const message = { msgId: 9_000_000, fromUserType: 3, msgType: 'text', content: '客服已加入' }
  const data = JSON.stringify({ type: 2003, messageGroupId: groupId, message })
  pageEvents.emit('liaotiandata', { data })
  await screen.settle()
  expect(screen.text).toContain('客服已加入')
  // Two messages from others have come by now, yet one vibration is expected; the member's own
  // message caused none.
  expect(vibrate).toHaveBeenCalledOnce()
  expect(times(screen.text, '加 2 份')).toBe(1)
  expect(screen.text).toContain('好的<img src=x onerror=alert(1)>')
  // Markup in a message has to stay text: it is readable as typed, and no element was made from
  // it.
  expect(screen.root.querySelector('[onerror]')).toBeNull()

  // Long enough for the mark to appear if the returning message had not been matched with the one
  // sent.
  await screen.wait(6000)
  expect(screen.text).not.toContain('未发送')
})

test('an empty chat says so all the time when somebody comes back to it', async () => {
  const screen = await openScreen('/pages/xiaoxi2/liaotian', {
    as: 'restaurant',
    query,
    data: { 'message/pullGroupMessageDetail': [] },
  })
  const isEmpty = () => screen.text.includes('还没有消息')
  // Collects every state from here on, as a check at the end would miss a notice that vanished
  // briefly while the chat was read again.
  const seen = new Set([isEmpty()])
  new MutationObserver(() => seen.add(isEmpty())).observe(screen.root, {
    childList: true,
    subtree: true,
  })
  pageEvents.emit('appShown')
  await screen.settle()
  expect([...seen]).toEqual([true])
})

test('a message that the service does not send back outlasts the chat and can be sent again', async () => {
  let screen = await open()
  const { hear } = screen.backend.sockets
  // splice empties the list in place, so the connection stays open but nothing at the backend acts
  // on what is sent. The removed hearers are kept for later.
  const lost = (screen.backend.sockets as unknown as { hearers: unknown[] }).hearers.splice(0)
  for (const text of ['在吗', '六点半前能到吗？', '不用了']) {
    await screen.type('消息', text)
    await screen.tap('发送')
  }
  await screen.wait(6000)
  expect(screen.text).toContain('六点半前能到吗？ 未发送')
  const unsentMessages =
    getStored<Record<number, { messages: { at: number }[] }>>('unsentMessages')!
  // Moves the third message back by a day in milliseconds, which is why a date is expected before
  // its mark below.
  unsentMessages[groupId]!.messages[2]!.at -= 24 * 3_600_000
  // A new screen with the stored messages and the same backend stands for an app that was closed
  // and opened again.
  screen = await openScreen('/pages/xiaoxi2/liaotian', {
    as: 'restaurant',
    query,
    stored: { unsentMessages },
    backend: screen.backend,
  })
  expect(screen.text).toContain('六点半前能到吗？ 未发送')
  expect(screen.text).toMatch(/不用了 \d+月\d+日未发送/)

  // hear was taken off its object above, so it needs call to have the sockets as its this.
  for (const one of lost) hear.call(screen.backend.sockets, one as never)
  await screen.tap('删除', 2)
  expect(screen.text).toContain('放弃这条消息吗？ 不用了')
  await screen.tap('确定')
  // After the deletion two are left, and index 1 is the later one. It goes out first, which shows
  // that a resend takes the tapped message and not simply the oldest.
  await screen.tap('重发', 1)
  expect(screen.text).toContain('在吗 未发送')
  expect(times(screen.text, '未发送')).toBe(1)
  expect(times(screen.text, '六点半前能到吗？')).toBe(1)
  await screen.tap('重发')
  // Nothing may remain, not even an empty entry under the group's number.
  expect(getStored('unsentMessages')).toEqual({})
})

test.each([
  ['gets lost', true],
  ['arrives', false],
])('whoever leaves a chat at once hears whether what they wrote %s', async (_, isLost) => {
  const screen = await openScreen('/pages/xiaoxi2/xiaoxixinban', { as: 'supplier' })
  await screen.tap(screen.root.querySelectorAll('article')[1]!)
  const { sockets } = screen.backend
  if (isLost) (sockets as unknown as { hearers: unknown[] }).hearers.splice(0)
  await screen.type('消息', '今晚多送 5 斤')
  // Clicked directly instead of through the awaited tap, so that the chat is left before the
  // sending has had time to finish.
  screen.root.querySelector<HTMLElement>('.van-button--primary')!.click()
  await goBack()
  await screen.settle()
  expect(screen.text).toContain('我的订单')
  await screen.wait(5000)
  expect(screen.text.includes('刚才的消息可能没有发出')).toBe(isLost)
  // The names on either side tie the mark to the row of the chat that was left.
  expect(/陈静 .*\[未发送\].*罗师傅/.test(screen.text)).toBe(isLost)
})

test('whoever leaves a chat at once hears, too, that a message could not be sent again', async () => {
  const screen = await open()
  // The backend still takes the message in but tells nobody, so it never comes back to the sender.
  vi.spyOn(screen.backend.sockets, 'tell').mockImplementation(() => {})
  await screen.type('消息', '加 2 份')
  await screen.tap('发送')
  screen.network.silent = true
  await screen.wait(6000)
  // While the chat is open there is no such notice. It is expected only after goBack, once the
  // second attempt has failed as well.
  expect(screen.text).not.toContain('可能没有发出')
  await screen.tap('重发')
  await goBack()
  await screen.wait(10_000)
  expect(screen.text).toContain('刚才的消息可能没有发出')
})

test('a message to somebody who is busy elsewhere says nothing of a lost connection', async () => {
  let offline = false
  const screen = await openScreen('/pages/xiaoxi2/xiaoxixinban', {
    as: 'restaurant',
    answer(response) {
      // fetch rejects with a TypeError when the network fails, so this looks like a phone without
      // a connection.
      if (offline) throw new TypeError('offline')
      return response
    },
  })
  await openPage('/pages/xiaoxi2/xitontonzhi')
  offline = true
  answer(screen, '西兰花卖完了')
  await screen.settle()
  // One request from opening the list and one caused by the message. The second proves that a
  // request did fail, without which the missing notice would show nothing.
  expect(screen.sentTo('message/pullGroupMessageList')).toHaveLength(2)
  expect(screen.text).not.toContain('未能连接')
})

test('a message that went out by a dead connection is sent again by a new one', async () => {
  const screen = await open()
  const { send } = WebSocket.prototype
  let dead: WebSocket | undefined
  // The first socket that sends anything becomes the dead one and swallows every frame without an
  // error. Any other passes its text to the original send, which needs the socket as its this.
  WebSocket.prototype.send = function (text) {
    dead ??= this
    if (this !== dead) send.call(this, text)
  }
  await screen.type('消息', '加 2 份')
  await screen.tap('发送')
  await screen.wait(5000)
  await screen.tap('重发')
  expect(screen.text).toContain('加 2 份')
  expect(screen.text).not.toContain('未发送')
  // Right after a resend the mark is gone in any case; only a second wait shows that the message
  // really came back.
  await screen.wait(5000)
  expect(screen.text).not.toContain('未发送')
})

test('whoever had to sign in again within a chat still sends what did not get out before', async () => {
  const screen = await open()
  const { sockets } = screen.backend as unknown as { sockets: { hearers: unknown[] } }
  const hearers = sockets.hearers.splice(0)
  await screen.type('消息', '再加 10 箱')
  await screen.tap('发送')
  await screen.wait(6000)
  // The service hears again before the sign-in, so what is still marked afterwards was kept by the
  // app and not lost anew.
  sockets.hearers.push(...hearers)

  await openPage('/pages/login/login', { back: 1 })
  await screen.settle()
  await screen.type('用户名或手机号', screen.backend.member('restaurant').phone)
  await screen.type('密码', '123456')
  await screen.tap(screen.root.querySelector('form .van-button--primary')!)
  await screen.wait(4000)
  expect(screen.text).toContain('再加 10 箱 未发送')
  await screen.tap('重发')
  expect(getStored('unsentMessages')).toEqual({})
})

test('who is not known yet after a sign-in sees what did not get out, and so once they are', async () => {
  const screen = await open()
  // Kept before setInfo() empties it, so that the same member can be made known again below.
  const { info } = session
  beginVisit()
  setInfo()
  const { sockets } = screen.backend as unknown as { sockets: { hearers: unknown[] } }
  sockets.hearers.splice(0)
  await screen.type('消息', '再加 10 箱')
  await screen.tap('发送')
  await screen.wait(6000)
  expect(screen.text).toContain('再加 10 箱 未发送')
  setInfo(info)
  await screen.settle()
  // Once the member is known, the message must not be listed a second time.
  expect(times(screen.text, '再加 10 箱 未发送')).toBe(1)
})

test('a message that has arrived, though it did not come back, is not sent twice', async () => {
  const screen = await open()
  const { sockets } = screen.backend
  // The message gets through, but its return is cut off, so the phone cannot tell this from a
  // loss.
  const lost = vi.spyOn(sockets, 'tell').mockImplementation(() => {})
  await screen.type('消息', '加 10 斤菜心')
  await screen.tap('发送')
  screen.network.silent = true
  await screen.wait(6000)
  lost.mockRestore()
  // With the network silent there is no way to find out whether the message had arrived, so this
  // attempt must not send it blindly.
  await screen.tap('重发')
  await screen.wait(10_000)
  screen.network.silent = false
  await screen.tap('重发')
  expect(screen.text).not.toContain('未发送')
  // Counts what came in at the backend. A second entry would mean that the last 重发 sent the text
  // again instead of finding it there.
  const sent = sockets.received.filter(({ text }) => text.includes('加 10 斤菜心'))
  expect(sent).toHaveLength(1)
})

// The first case rejects, so the app learns of the failure; the second resolves as if all were
// well although nothing was sent.
test.each([
  ['never left the phone', () => Promise.reject(new Error('closed'))],
  ['went out by a dead connection', async () => {}],
])('words that %s are not taken for the same ones said yesterday', async (_, lose) => {
  const question = '今晚还能改单吗？'
  let offline = true
  const screen = await openScreen('/pages/xiaoxi2/liaotian', {
    as: 'restaurant',
    query,
    answer(response, path) {
      // Keeps the history away at first, so yesterday's identical question is not on the screen
      // yet when the new one is written.
      if (offline && path.includes('pullGroupMessageDetail')) throw new TypeError('offline')
      return response
    },
  })
  // Only the first sending is replaced; 重发 further down uses the real one.
  const send = vi.spyOn(application, 'sendliaotian').mockImplementationOnce(lose)
  await screen.type('消息', question)
  await screen.tap('发送')
  offline = false
  pageEvents.emit('memberSocketOpened', true)
  await screen.settle()
  // Yesterday's question and today's unsent one. Were they matched by their words alone, the new
  // one would vanish and the count would be 1.
  expect(times(screen.text, question)).toBe(2)
  await screen.wait(6000)
  await screen.tap('重发')
  expect(times(screen.text, question)).toBe(2)
  expect(screen.text).not.toContain('未发送')
  send.mockRestore()
})

test('what was said while the socket was lost is asked for until it has come', async () => {
  const screen = await open()
  closeSockets()
  // Said while no socket is open, so it cannot come as a push and has to be fetched.
  answer(screen, '今晚不行')
  // The first reading after the reconnect gets a page instead of JSON. Only a further attempt,
  // within the wait below, can bring the message.
  screen.reply('message/pullGroupMessageDetail', '<html>502')
  connectliaotian()
  await screen.settle()
  expect(screen.text).not.toContain('今晚不行')
  await screen.wait(5000)
  expect(screen.text).toContain('今晚不行')
})

test('whoever scrolls up reads on, however much was said since the chat was opened', async () => {
  const backend = createBackend()
  const chat = backend.keep(makeChats).chats.find(one => one.groupId === groupId)!
  const say = (msgId: number) => {
    const message = { ...chat.messages[0]!, msgId, content: `第${msgId}句` }
    chat.messages.push(message)
    return message
  }
  // 150 messages stand in the history before the chat is opened, and 30 more come live. The live
  // ones lengthen the list beyond what was fetched, which must not upset where reading further
  // back goes on.
  for (let id = 101; id <= 250; id++) say(id)
  const screen = await openScreen('/pages/xiaoxi2/liaotian', { as: 'restaurant', query, backend })
  for (let id = 251; id <= 280; id++)
    backend.sockets.push(JSON.stringify({ type: 2003, messageGroupId: groupId, message: say(id) }))
  await screen.settle()
  expect(screen.text).not.toContain('第200句')
  // The event alone stands for scrolling up, as scrollTop was never set.
  screen.root.querySelector('.list')!.dispatchEvent(new Event('scroll'))
  await screen.settle()
  expect(screen.text).toContain('第200句')
})

test('what is said while a long chat is still being read stays in it', async () => {
  const backend = createBackend()
  const { messages } = backend.keep(makeChats).chats.find(one => one.groupId === groupId)!
  const say = (msgId: number) => ({ ...messages[0]!, msgId, content: `第${msgId}句` })
  for (let id = 101; id <= 160; id++) messages.push(say(id))
  const screen = await openScreen('/pages/xiaoxi2/xiaoxixinban', {
    as: 'restaurant',
    backend,
    answer(response, path) {
      if (path.endsWith('pullGroupMessageDetail'))
        backend.sockets.push(
          JSON.stringify({ type: 2003, messageGroupId: groupId, message: say(161) }),
        )
      return response
    },
  })
  await openPage('/pages/xiaoxi2/liaotian', query)
  await screen.settle()
  expect(screen.text).toContain('第160句')
  expect(screen.text).toContain('第161句')
})

test('whoever looks something up further above is told that somebody has written meanwhile', async () => {
  const screen = await open()
  answer(screen, '好的')
  await screen.settle()
  expect(screen.text).not.toContain('有新消息')
  const list = screen.root.querySelector('.list')!
  // The end lies at 2000 - 500 = 1500, so a scrollTop of 300 leaves 1200 below the reader: too far
  // up to be moved down by a new message.
  Object.defineProperties(list, { scrollHeight: { value: 2000 }, clientHeight: { value: 500 } })
  list.scrollTop = 300
  answer(screen, '请马上回电话')
  await screen.settle()
  expect(list.scrollTop).toBe(300)
  await screen.tap('有新消息')
  // Sent by hand so that the page notices where the list now stands and drops its notice.
  list.dispatchEvent(new Event('scroll'))
  await screen.settle()
  expect(screen.text).not.toContain('有新消息')
})

test('of two messages in a row the second one is read, too, where the chat lies open', async () => {
  let readAt = 0
  let reads = 0
  const screen = await openScreen('/pages/xiaoxi2/liaotian', {
    as: 'restaurant',
    query,
    answer(response, path) {
      if (!path.endsWith('message/groupInfo')) return response
      // Refuses a reading within 500 ms of the last accepted one. The refusal is a normal HTTP
      // answer with code 500 in its body, and it does not move readAt.
      if (Date.now() - readAt < 500) return Response.json({ code: 500, msg: '请勿重复操作！' })
      readAt = Date.now()
      reads++
      return response
    },
  })
  // Lets those 500 ms pass after the opening, so the first of the two messages is sure to be
  // accepted.
  await screen.wait(1000)
  const before = reads
  answer(screen, '西兰花卖完了')
  answer(screen, '换成菜花可以吗？')
  await screen.settle()
  expect(reads).toBe(before + 1)
  await screen.wait(1000)
  // The second message fell into the blocked time, so its reading has to be made up for later
  // without anything new arriving.
  expect(reads).toBe(before + 2)
})

test('a picture that is still uploading when its chat is closed arrives all the same', async () => {
  const screen = await open()
  let finish = () => {}
  const { fetch } = globalThis
  globalThis.fetch = async (...given) => {
    // Holds only the upload until finish is called. Up to then finish does nothing, so the upload
    // has to have begun before the test calls it.
    if (String(given[0]).includes('img_file')) await new Promise<void>(done => (finish = done))
    return fetch(...given)
  }
  await screen.tap(screen.root.querySelector('[aria-label=更多]')!)
  await screen.tap('相册')
  await screen.pickFiles(new File(['leaf'], 'leaf.png', { type: 'image/png' }))
  expect(screen.text).toContain('图片发送中')
  await relaunch('/pages/xiaoxi2/xiaoxixinban')
  finish()
  await screen.settle()
  await openPage('/pages/xiaoxi2/liaotian', query)
  await screen.settle()
  const pictures = [...screen.root.querySelectorAll<HTMLImageElement>('.list .own img')]
  // Comparing the whole array also rules out a second copy of the picture.
  expect(pictures.map(({ src }) => src)).toEqual([expect.stringContaining('leaf.png')])
  expect(screen.text).not.toMatch(/图片发送中|未发送/)
})

test('a picture that was still uploading when the app was closed is known to be missing', async () => {
  let screen = await open()
  screen.network.silent = true
  await screen.tap(screen.root.querySelector('[aria-label=更多]')!)
  await screen.tap('相册')
  await screen.pickFiles(new File(['leaf'], 'leaf.png', { type: 'image/png' }))
  // Read while the upload still hangs, which is the state an app closed at that moment leaves
  // behind.
  const stored = { unsentMessages: getStored('unsentMessages') }
  screen = await openScreen('/pages/xiaoxi2/liaotian', { as: 'restaurant', query, stored })
  // A lost text offers 重发, but here the entry asks for the picture to be sent anew and can only be
  // deleted.
  expect(screen.text).toContain('图片 未发送，请重新发一次 删除')
})

test('whoever sends a picture that is refused reads why: sending it again would never help', async () => {
  const screen = await open()
  screen.reply('upload/img_file', { code: 413, msg: '文件太大' })
  await screen.tap(screen.root.querySelector('[aria-label=更多]')!)
  await screen.tap('相册')
  await screen.pickFiles(new File(['leaf'], 'leaf.png', { type: 'image/png' }))
  expect(screen.text).toMatch(/未发送.*文件太大/)
})

test('an order that is sent from the list reaches its shop, where a family account has a name', async () => {
  const screen = await openScreen('/pages/xiaoxi2/myGoodsList', { as: 'restaurant' })
  const { backend } = screen
  // Makes the second account family of the restaurant, so that it can open the same chat below and
  // find the order there under a name.
  backend.keep(makeChats).family.push({
    familyId: 1,
    owner: backend.member('restaurant').memberId,
    member: backend.member('member'),
    identity: '店员',
  })
  await screen.tap('发送', 6)
  await screen.settle()
  expect(screen.text).toMatch(/西兰花刚到，很新鲜.* 订单 100101 /)

  const family = await openScreen('/pages/xiaoxi2/liaotian', { as: 'member', query, backend })
  expect(family.text).toMatch(/湘味小馆 刘姐 订单 100101 /)
})

test('a card goes once however often it is tapped, and counts as sent although the service writes it otherwise', async () => {
  const screen = await open()
  const { sockets } = screen.backend
  const tell = sockets.tell.bind(sockets)
  sockets.tell = (member, frame, kind) => {
    const message = frame.message as { product: GoodsCard }
    // The card comes back with its mcid as text and without its picture. A comparison of whole
    // cards would fail and leave the message marked as unsent.
    const product = { ...message.product, mcid: String(message.product.mcid), img: null }
    tell(member, { ...frame, message: { ...message, product } }, kind)
  }
  await screen.tap(screen.root.querySelector('[aria-label=更多]')!)
  await screen.tap('商品')
  await screen.type('搜索商品', '白菜')
  const card = screen.root.querySelector('.sheet li')!
  await screen.tap(card)
  // Uses the element found before the first tap, so both taps hit the same card even if the sheet
  // has gone by then.
  await screen.tap(card)
  await screen.wait(6000)
  const cards = [...screen.root.querySelectorAll('.list :is(.product, .order)')]
  expect(cards.map(card => card.textContent)).toEqual([expect.stringContaining('小白菜')])
  expect(screen.text).not.toContain('未发送')
})

test('a message with a long number stands once, though it comes live and again with the others', async () => {
  // Kept as text because the number is beyond 2^53, where JavaScript numbers lose their last
  // digits. Both ways it arrives, live and with the history, must still lead to the same message.
  const message = '{"msgId":1893456789012345679,"msgType":"text","content":"到了","fromUser":"x"}'
  const screen = await openScreen('/pages/xiaoxi2/liaotian', {
    as: 'restaurant',
    query,
    answer: (response, path) =>
      path.endsWith('pullGroupMessageDetail')
        ? new Response(`{"code":200,"data":[${message}]}`)
        : response,
  })
  screen.backend.sockets.push(`{"type":2003,"messageGroupId":${groupId},"message":${message}}`)
  await screen.settle()
  expect(times(screen.text, '到了')).toBe(1)
})

test('the list of chats follows what is written, and is not for others to read', async () => {
  const screen = await openScreen('/pages/xiaoxi2/xiaoxixinban', { as: 'restaurant' })
  expect(screen.text).toContain('青禾蔬菜')
  answer(screen, '西兰花卖完了')
  await screen.settle()
  expect(screen.text).toContain('西兰花卖完了')

  // A member outside this chat gets a list of their own, without the shop.
  const other = await openScreen('/pages/xiaoxi2/xiaoxixinban', { as: 'member' })
  expect(other.text).not.toContain('青禾蔬菜')
})

test('the tapped chat opens, and the tapped account is no longer family', async () => {
  const screen = await openScreen('/pages/xiaoxi2/xiaoxixinban', { as: 'supplier' })
  await screen.tap(screen.root.querySelectorAll('article')[1]!)
  expect(screen.text).toContain('与陈静洽谈中')
  expect(screen.text).toContain('五花肉今天做活动')

  for (const phone of ['13800000002', '13800000005']) {
    await openPage('/pages/xiaoxi2/addqinqing')
    await screen.settle()
    await screen.type('账号', phone)
    await screen.tap('发送绑定邀请')
    await screen.wait(1500)
  }
  await openPage('/pages/xiaoxi2/selectqinqing')
  await screen.settle()
  // Index 1 is the second of the two accounts bound above. The first has to stay, which shows that
  // the tapped row counts.
  await screen.tap('解绑', 1)
  await screen.tap('确定解绑')
  expect(screen.text).toContain('陈静')
  expect(screen.text).not.toContain('罗师傅')
})

test('notices count until their list was opened, or all are marked as read', async () => {
  const screen = await openScreen('/pages/xiaoxi2/xiaoxixinban', { as: 'member' })
  const counts = () => [...screen.root.querySelectorAll('.kinds li')].map(li => li.textContent)
  expect(counts()[1]).toMatch(/\d/)
  await screen.tap(screen.root.querySelectorAll('.kinds button')[1]!)
  await goBack()
  await screen.settle()
  expect(counts()[1]).not.toMatch(/\d/)
  // Opening one kind clears its own count only; the others wait for 全部已读.
  expect(counts()[0]).toMatch(/\d/)
  await screen.tap('全部已读')
  await screen.tap('确定')
  expect(counts().join()).not.toMatch(/\d/)
})

test('words that were sent from the same chat further on do not wait beneath to be sent again', async () => {
  const screen = await open()
  await screen.type('消息', '小白菜再加 2 份')
  // Opens the same chat a second time on top of the first, which still holds the typed but unsent
  // words.
  await openPage('/pages/xiaoxi2/liaotian', query)
  await screen.settle()
  await screen.tap('发送')
  await goBack()
  await screen.settle()
  expect(times(screen.text, '小白菜再加 2 份')).toBe(1)
  // The field of the lower page must have been emptied too, or the same words could go out twice.
  expect(screen.root.querySelector('textarea')!.value).toBe('')
})
