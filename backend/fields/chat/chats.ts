/*
 * Serves the chats between customers and shops, along with the orders, cases and family ties shown
 * beside them. Handlers reach a chat through `own`, which admits only chats the member has a side
 * in; `chatOf` and `named` narrow that to one. New messages arrive as socket frames, are added to
 * the records and sent on to the members of the chat. What a member has read is a single message
 * id in the chat's `seen` map, which reading moves forward and the read marks are compared with.
 */
import { type Call, done, type Platform, paged, refuse } from '../../platform'
import type { Member } from '../../records/accounts'
import { afterSalesOf } from '../../records/afterSales'
import { fullLines, priceOf, yuan } from '../../records/cart'
import { type Chat, makeChats, PLATFORM } from '../../records/chats'
import { customerShopsOf } from '../../records/customerShops'
import { ordersOf, paidEach, paidFor, soldAmount, soldLines } from '../../records/orders'
import { noticesOf } from './notices'

const person = ({ ccno, uname, avatarUrl }: Member) => ({ ccno, name: uname, avatarUrl })

/** The chats of customers with shops. */
export default function chats(platform: Platform) {
  const { shop, sockets, members } = platform
  const records = platform.keep(makeChats)

  // `sideOf` yields nothing for outsiders, so this filter is also the check on who may read or
  // write in a chat.
  const own = (member: Member) => records.chats.filter(chat => records.sideOf(chat, member))
  // The search covers the member's own chats only, so somebody else's chat gets the same answer as
  // one that does not exist.
  const chatOf = (member: Member, id: unknown) =>
    own(member).find(({ groupId }) => groupId === Number(id)) ?? refuse('没有这个会话')
  const named = ({ data, member }: Call) => chatOf(member, data.groupId)

  // Kinds without a label fall through to their content, and missing content becomes an empty text
  // rather than 'undefined'.
  const textOf = ({ msgType, content }: Record<string, unknown>) =>
    ({ image: '[图片]', voice: '[语音]', product: '[商品]', order: '[订单]' })[msgType as string] ??
    String(content ?? '')

  // The message fields fall back to empty texts when nothing has been said yet; the list sorts by
  // lastMessageTime and needs a string there.
  function row(chat: Chat, member: Member) {
    const last = chat.messages.at(-1)
    const { customer } = chat
    return {
      groupId: chat.groupId,
      groupName: chat.shop.name,
      groupMemberType: records.sideOf(chat, member),
      groupMemberNum: records.membersOf(chat).length,
      merchantId: chat.shop.shid,
      merchantTel: chat.shop.phone,
      merchantAvatarUrl: '',
      customerName: customer.uname,
      customerCcno: customer.ccno,
      customerAvatarUrls: [{ avatarUrl: customer.avatarUrl }],
      shhyid: chat.shop.hyid,
      unReadNum: records.unread(chat, member),
      lastMessageContext: last ? textOf(last) : '',
      lastMessageSender: last?.fromUserOrangeName ?? '',
      lastMessageTime: last?.time ?? '',
    }
  }

  // The keyword is looked for in the shop's and the customer's name joined together. Sorting comes
  // before paging, so the first page holds the latest chats.
  platform.on('message/pullGroupMessageList', ({ data, member }) =>
    paged(
      own(member)
        .filter(({ messages }) => messages.length)
        .map(chat => row(chat, member))
        .filter(one => `${one.groupName}${one.customerName}`.includes(data.keyword ?? ''))
        .sort((one, other) => other.lastMessageTime.localeCompare(one.lastMessageTime)),
      data,
    ),
  )
  platform.on('message/pullGroupMessageDetail', call => {
    const chat = named(call)
    const { pageNum, pageSize } = call.data
    // Page 1 holds the newest messages, so only that page marks the chat as read. Leafing back
    // through older pages changes nothing, and an empty chat records 0.
    if (Number(pageNum) === 1) chat.seen.set(call.member.memberId, chat.messages.at(-1)?.msgId ?? 0)
    // Pages count from the end. With 45 messages and a size of 20, page 1 is 25 to 45, page 2 is 5
    // to 25 and page 3 is 0 to 5. Page 4 would end at -15; the clamp to 0 makes it empty, where a
    // negative index would make slice count from the back.
    const end = chat.messages.length - (pageNum - 1) * pageSize
    return chat.messages.slice(Math.max(0, end - pageSize), Math.max(0, end))
  })
  platform.on('message/groupInfo', call => {
    const chat = named(call)
    chat.seen.set(call.member.memberId, chat.messages.at(-1)?.msgId ?? 0)
    return {
      groupName: chat.shop.name,
      demander: records.buyersOf(chat).map(person),
      supplier: records.agentsOf(chat.shop.shid).map(person),
      servicer: records.agentsOf(PLATFORM).map(person),
      disturbFlag: 0,
      blacklistFlag: 0,
    }
  })
  platform.on('message/personInfo', ({ data, member }) => {
    // It calls the chat by the name of its merchant.
    const people = records.membersOf(chatOf(member, data.gysId))
    // The person is sought among the members of this chat alone, so the phone number below is
    // given only to somebody who shares the chat.
    const found = people.find(({ ccno }) => ccno === data.ryId) ?? refuse('没有这个成员')
    const { ccno, uname, avatarUrl, phone, memberId } = found
    const htid = customerShopsOf(platform).currentOf(memberId)?.htid ?? ''
    return { ryId: ccno, name: uname, avatarUrl, isBlock: 0, tel: phone, htid }
  })
  platform.on('message/singleMessageDetail', call => {
    const chat = named(call)
    const message =
      chat.messages.find(({ msgId }) => msgId === Number(call.data.msgId)) ?? refuse('消息不存在')
    return {
      fromUserName: message.fromUserOrangeName,
      createTime: message.time,
      content: textOf(message),
      messageReadStatusList: records.membersOf(chat).map(one => ({
        msgReadStatus: Number((chat.seen.get(one.memberId) ?? 0) >= message.msgId),
        userType: records.sideOf(chat, one),
        userAvatarUrl: one.avatarUrl,
        userName: one.uname,
        user: one.ccno,
      })),
    }
  })

  const unread = (member: Member) =>
    own(member).reduce((all, chat) => all + records.unread(chat, member), 0)
  platform.on('member/unReadMessageNum', ({ member }) => ({ unReadMessageNum: unread(member) }))
  platform.on('message/clearUnReadMessage', ({ member }) => {
    // Chats are marked up to their last message, and `see` without a list of types does the same
    // for every kind of notice.
    for (const chat of own(member)) chat.seen.set(member.memberId, chat.messages.at(-1)?.msgId ?? 0)
    noticesOf(platform).see(member.memberId)
  })

  platform.on('groupchat/build', ({ data, member }) => {
    // When `open` gives no chat, that empty result is the answer itself.
    const chat = records.open(member, Number(data.gysid))
    return (
      chat && {
        groupId: chat.groupId,
        groupName: chat.shop.name,
        number: records.membersOf(chat).length,
        phone: chat.shop.phone,
      }
    )
  })

  // What has been sent comes back to everybody in the chat, the sender included.
  sockets.hear((frame, member) => {
    if (frame.type !== 1001) return
    // The type and the group id steer the frame and are taken off, so that only the rest is handed
    // on as the message.
    const { type: _, groupId, ...payload } = frame
    const chat = own(member).find(one => one.groupId === Number(groupId))
    // Nobody waits for an answer to a frame, so one for a chat the sender does not belong to is
    // dropped silently.
    if (!chat) return
    const message = records.add(chat, member, payload)
    for (const one of records.membersOf(chat))
      sockets.tell(one, { type: 2003, messageGroupId: chat.groupId, message }, 'member')
  })

  // The shop's hyid selects the offer and the second filter narrows it to this shop. The price and
  // size shown are those of the first spec, which must exist.
  platform.on('chatwindow/goods', ({ data }) =>
    shop
      .offered(shop.shops.find(({ shid }) => shid === Number(data.shid))?.hyid)
      .filter(({ shid }) => shid === Number(data.shid))
      .map(({ mcid, name, img, hyid, specs: [spec] }) => ({
        mcid,
        mcname: name,
        img,
        hyid,
        gg: `${spec!.smsl}${spec!.smdw}`,
        price: yuan(priceOf(spec!, 'member')),
      })),
  )
  /** What the customer has ordered of the shop. */
  const ordersWith = ({ customer, shop: { shid } }: Chat) =>
    ordersOf(shop, customer.memberId)
      .sort((one, other) => other.placed.localeCompare(one.placed))
      .flatMap(order => {
        // An order may hold goods of several shops, so number and amount cover this shop's lines
        // only: 2 of 3 lines give num 2. Orders without any are left out.
        const own = soldLines(shop, order, shid)
        return own.length
          ? {
              orderId: order.ddid,
              gysid: shid,
              xdsj: order.placed,
              status: order.state === 'done' ? 100 : 101,
              num: own.length,
              totalAmount: soldAmount(shop, order, shid),
            }
          : []
      })
  /** And what was wrong with it. */
  const casesWith = ({ customer, shop: { shid } }: Chat) => {
    // A case names only its order line, so the shop has to be looked up through `lineOf`. State
    // 101 stays as it is, and anything else, such as 102, is reported as 100.
    const { cases, lineOf } = afterSalesOf(platform)
    return cases
      .filter(({ memberId }) => memberId === customer.memberId)
      .filter(({ ddmxid }) => lineOf(ddmxid).goods.shid === shid)
      .map(({ ddid, ddmxid, shouhouid, chulistate, submitted, tkje }) => ({
        orderId: ddid,
        gysid: shid,
        shouhouid,
        state: chulistate === 101 ? 101 : 100,
        xdsj: submitted,
        num: lineOf(ddmxid).portions,
        totalAmount: tkje,
      }))
  }
  platform.on('groupchat/getOrderMessage', call => {
    const chat = named(call)
    // Orders come first and cases after them; the two are not merged by date.
    return [...ordersWith(chat), ...casesWith(chat)]
  })
  platform.on('chatwindow/myOrder', ({ data, member }) =>
    ordersOf(shop, member.memberId)
      .filter(({ state }) => {
        // Each order falls under exactly one of the two types, 100 when it is over and 101
        // otherwise, which is why the rows can repeat the requested type as their status.
        const isOver = ['done', 'refunded', 'cancelled'].includes(state)
        return (isOver ? 100 : 101) === Number(data.type)
      })
      .flatMap(order =>
        fullLines(shop, order.lines).map(full => ({
          orderId: order.ddid,
          gysid: full.goods.shid,
          xdsj: order.placed,
          status: Number(data.type),
          pic: full.goods.img,
          pinji: 'A级',
          productName: full.goods.name,
          guige: `${full.spec.smsl}${full.spec.smdw}`,
          price: paidEach(full.line),
          num: full.line.shuliang,
          totalAmount: paidFor(full.line),
        })),
      ),
  )
  platform.on('message/AftersaleDetailMessage', ({ data }) => {
    const { ddid, ddmxid, shouhouid, htid } = afterSalesOf(platform).find({
      shouhouid: data.shouhouid,
      ddid: data.ddid,
    })
    return { ddid, ddmxid, shouhouid, htid }
  })

  // The ids come from the position, starting at 1, so reordering the names would change what a
  // client's typeId selects. Ties store the name, not the id.
  const identities = ['家人', '店员', '合伙人'].map((typeName, place) => ({
    typeId: place + 1,
    typeName,
  }))
  platform.on('message/identityType', () => identities)
  platform.on('message/familyNumber', ({ member }) =>
    records.family
      .filter(({ owner }) => owner === member.memberId)
      .map(({ familyId, member: tied, identity }) => ({
        familyId,
        ccno: tied.ccno,
        head: tied.avatarUrl,
        name: tied.uname,
        identity,
        status: '已绑定',
      })),
  )
  platform.on('message/familyNumberBind', ({ data, member }) => {
    // The request must carry the ccno of the member who is logged in.
    if (data.ccno !== member.ccno) refuse('没有这个账号')
    const typed = String(data.input)
    // Type 1 looks the input up as a phone number, any other type as a ccno. The comparison is
    // strict, hence the conversion to text above.
    const found = members.find(one => (Number(data.type) === 1 ? one.phone : one.ccno) === typed)
    if (!found || found.memberId === member.memberId) refuse('没有找到这个账号')
    // Ties run one way: this looks only at what the member has bound, not at who has bound the
    // member.
    if (records.family.some(tie => tie.owner === member.memberId && tie.member === found))
      refuse('已经绑定过这个账号')
    // The new id is one above the highest: after 1 and 3 comes 4. The 0 makes the first id 1, as
    // Math.max without numbers gives -Infinity.
    records.family.push({
      familyId: 1 + Math.max(0, ...records.family.map(({ familyId }) => familyId)),
      owner: member.memberId,
      member: found!,
      identity:
        identities.find(({ typeId }) => typeId === Number(data.identityTypeId))?.typeName ?? '',
    })
    return done('绑定成功')
  })
  platform.on('message/familyNumberUnbind', ({ data, member }) => {
    // Owner, tie and account must all match, so nobody can undo a tie that belongs to another
    // member.
    const tie =
      records.family.find(
        ({ familyId, owner, member: tied }) =>
          owner === member.memberId &&
          familyId === Number(data.familyId) &&
          tied.ccno === data.ryid,
      ) ?? refuse('没有这个亲情号')
    records.family = records.family.filter(one => one !== tie)
    return '解绑成功'
  })
}
