/*
 * Registers the handlers for signing in, SMS codes, WeChat's consent page and changes to an
 * account. The closure holds the state they share: guests by phone, encrypted passwords by member
 * and the time of each telephone's last SMS. Sign-ins by password, SMS or WeChat end in the local
 * `grant`, which hands the guest's carts to the member before it asks the platform for a session.
 * An SMS has to be requested before any step that checks its code, because `checkCaptcha` looks
 * for the recorded time.
 */
import { round } from '@/common/amount'
import { strEnc } from '@/fields/account/strEnc'
import { type Call, needs, type Platform, refuse } from '../platform'
import { type AccountName, accountNames, guest, isStaff, type Member } from '../records/accounts'
import { buyerOf } from '../records/buyers'
import { intoCart } from '../records/cart'
import { makeDeliveries } from '../records/deliveries'
import { tillRecords } from '../records/till'
import type { SocketFrame } from '../sockets'

/** Every SMS reads the same, so that whoever tries the app out knows it. */
const CAPTCHA = '1234'
/**
 * Milliseconds, to be set against a difference of two `Date.now()` values: 5 * 60,000 = 300,000.
 */
const CAPTCHA_HOLDS = 5 * 60_000
const UNKNOWN = '该手机号未注册'

/**
 * 'member/desKey' sends this very object, and `sealed` encrypts with it, so a password encrypted
 * with the sent keys can equal the one kept here.
 */
const keys = { key1: 'velmora', key2: '鲜', key3: '2026' }
/**
 * Logins compare the results as texts, so the same password must give the same text on each run.
 */
const sealed = (password: string) => strEnc(password, keys.key1, keys.key2, keys.key3)

/** Logins, the device that they come from, and what members change about their accounts. */
export default function account(platform: Platform) {
  // `shop` is kept whole rather than its `cart`, because `grant` puts a new array in `shop.cart`
  // and a cart taken out here would go stale.
  const { members, shop } = platform
  const open = { open: true }

  /** Who each phone is signed in as without a user. */
  const guests = new Map<string, Member>()
  // Creates a phone's guest on first use and returns the same one afterwards. Ids count down from
  // the size of the map: the first phone gets -1, the second -2. Nothing is removed from `guests`,
  // so no id comes up twice.
  function guestOn(phone: string) {
    if (!guests.has(phone)) {
      // Worked out before `set` enlarges the map; afterwards the first guest would get -2.
      const memberId = -1 - guests.size
      guests.set(phone, { ...guest, memberId })
      // The buyer record is copied from the common guest's, with a `movements` list of its own, so
      // that phones don't write into one shared list.
      shop.buyers.push({ ...buyerOf(shop, guest.memberId), memberId, movements: [] })
    }
    return guests.get(phone)!
  }
  const till = tillRecords(platform)
  // Moves the guest's store lines to the member. Where the member's cart of that store already has
  // the same `n000069`, the quantities are added up and the guest's line is dropped; otherwise the
  // line just changes its owner.
  function intoStoreCarts(member: Member, former: number) {
    // `filter` makes a separate array, so dropping lines inside the loop doesn't disturb the
    // iteration.
    for (const line of till.carts.filter(({ memberId }) => memberId === former)) {
      const { id, n000069, storeId, sl } = line
      const held = till.cartOf(member, storeId).find(one => one.n000069 === n000069)
      if (!held) line.memberId = member.memberId
      else {
        // Rounding removes the residue of binary fractions: 0.1 + 0.2 would otherwise stay
        // 0.30000000000000004.
        held.sl = round(held.sl + sl, 3)
        till.dropLines([id])
      }
    }
  }
  /** Whoever signs in takes over what the phone's guest has put into the carts. */
  function grant(member: Member | undefined, { data }: Call, problem = '账号或密码错误') {
    // Stops both a member who wasn't found and one without a phone, before any cart is touched.
    if (!member?.phone) return refuse(problem)
    // Undefined when this phone never had a guest. The ids are negative and so truthy, which is
    // why a plain `if (former)` is enough below.
    const former = guests.get(data.phoneUUID)?.memberId
    const left = shop.cart.filter(({ memberId }) => memberId === former)
    // The guest's lines leave the cart before `intoCart` gets them for the member, so none stays
    // behind under the guest's id.
    shop.cart = shop.cart.filter(line => !left.includes(line))
    intoCart(shop, member.memberId, left)
    if (former) intoStoreCarts(member, former)
    return platform.grant(member)
  }

  // The sign-in links of `npm start` and `npm run look`.
  platform.on(
    'development/login',
    ({ data }) =>
      accountNames.includes(data.as)
        ? platform.grant(platform.member(data.as as AccountName))
        : refuse(`no account ${data.as}`),
    open,
  )

  platform.on('development/frame', ({ data }) => platform.sockets.push(data as SocketFrame), open)

  platform.on('member/device_id', () => ({ deviceId: crypto.randomUUID() }), open)
  // The password is split off so that the reply doesn't carry it. A member without `ccno` is asked
  // to sign in instead of getting the data.
  platform.on('member/info', ({ member: { password: _, ...info } }) =>
    info.ccno ? info : refuse('请先登录'),
  )
  // Who is signed in to the mini program around a page: the restaurant, unless the page knows better.
  platform.on(
    'member/gettoken',
    ({ data, member }) => {
      needs(data, 'thirdurl')
      return platform.grant(member?.ccno ? member : platform.member('restaurant')).token
    },
    open,
  )
  // For staff and for members with a `gysId` the answer is 101, whatever their own `customerFlag`
  // says.
  platform.on('member/customerFlag', ({ member }) =>
    member.gysId || isStaff(member) ? 101 : member.customerFlag,
  )
  platform.on('business/SelectGysByRyID', ({ data, member }) => {
    needs(data, 'shId')
    return { gysId: member.gysId || '' }
  })

  // Filled once, with the member objects themselves as keys, so a lookup needs the same object and
  // not a copy. Password changes are written here and leave `member.password` as it was.
  const passwords = new Map(members.map(member => [member, sealed(member.password)]))
  const withPhone = (telephone: string) => members.find(({ phone }) => phone === telephone)

  const codes = new Map<string, number>()
  // Returns quietly when the code holds, and otherwise throws through `refuse`, so callers just
  // carry on after it. A telephone that was sent nothing gets the same refusal as a wrong code. At
  // exactly 300,000 ms the code still passes.
  function checkCaptcha(telephone: string, captcha: string) {
    const sent = codes.get(telephone)
    if (!sent || captcha !== CAPTCHA) return refuse('验证码错误')
    if (Date.now() - sent > CAPTCHA_HOLDS) return refuse('验证码已过期，请重新获取')
  }
  // A second request overwrites the time and starts the five minutes anew. Keys are stored as
  // text, so the telephone has to be text when it is checked, too. `void` keeps the map out of the
  // reply.
  platform.on(
    'message/send/captcha',
    ({ data }) => void codes.set(String(data.telephone), Date.now()),
    open,
  )

  platform.on('member/desKey', () => keys, open)
  // The username may be the phone or the `ccno`. The password has to arrive encrypted, since it is
  // compared with the encrypted one as it is.
  const byPassword = ({ data }: Call) =>
    members.find(
      member =>
        [member.phone, member.ccno].includes(data.username) &&
        passwords.get(member) === data.password,
    )
  platform.on('member/login/app', call => grant(byPassword(call), call), open)
  platform.on(
    'member/login/oneClick',
    call => {
      const { telephone, captcha } = call.data
      checkCaptcha(telephone, captcha)
      return grant(withPhone(telephone), call, UNKNOWN)
    },
    open,
  )
  // A device by itself, or the repeated request of an SMS login.
  platform.on(
    'member/login/uuid',
    call => {
      const { telephone, phoneUUID } = call.data
      return telephone
        ? grant(withPhone(telephone), call, UNKNOWN)
        : platform.grant(guestOn(String(phoneUUID)))
    },
    open,
  )

  // WeChat's user is the restaurant.
  const wechatUser = platform.member('restaurant')
  // Accepts the one code that the consent page's link for agreeing carries. The phone and password
  // that it returns fit the username and password which the WeChat logins below compare.
  const exchange = ({ data }: Call) =>
    data.code === 'simulated'
      ? { b124: wechatUser.phone, b121: wechatUser.password, nickName: wechatUser.uname }
      : refuse('授权已失效，请重试')
  for (const path of ['wechat/app', 'wechat', 'wechat/xcx'])
    platform.on(`${path}/getAccessToken`, exchange, open)
  // These logins compare with the plain `member.password`, unlike `byPassword`, so a password
  // changed through the handlers below has no effect on them.
  for (const way of ['wechatApp', 'wechat', 'xcx'])
    platform.on(
      `member/login/${way}`,
      call =>
        grant(
          members.find(
            ({ phone, password }) =>
              phone === call.data.username && password === call.data.password,
          ),
          call,
        ),
      open,
    )
  platform.on(
    'member/login/weixin/offiaccount',
    call => {
      needs(call.data, 'nickName', 'avatarUrl', 'openId', 'unionId', 'code')
      return grant(wechatUser, call)
    },
    open,
  )
  platform.on(
    'development/wechat',
    ({ data }) => wechatConsent(data.redirect_uri, data.state),
    open,
  )

  platform.on(
    'member/resetPassword',
    ({ data }) => {
      checkCaptcha(data.telephone, data.captcha)
      const member = withPhone(data.telephone)
      if (!member) return refuse(UNKNOWN)
      // Stored as it comes: the new password must already be encrypted with the keys of
      // 'member/desKey', or `byPassword` won't match it.
      passwords.set(member, data.password)
    },
    open,
  )
  platform.on('member/modify/password', ({ member, data }) => {
    if (passwords.get(member) !== data.oldPassword) return refuse('旧密码不正确')
    passwords.set(member, data.password)
  })

  platform.on('member/modify/returnOldTel', ({ member }) => member.phone)
  // Without a telephone in the call the member's own is assumed, and only the code is left to
  // check.
  platform.on('member/modify/memberIdentify', ({ member, data }) =>
    (data.telephone ?? member.phone) === member.phone
      ? checkCaptcha(member.phone, data.captcha)
      : refuse('手机号不正确'),
  )
  /** Whoever drives is known by their name and telephone there, too. */
  function known({ memberId, uname: name, phone }: Member) {
    // The list of drivers holds names and phones of its own, so a change to the member has to be
    // copied there. For members who don't drive nothing happens.
    const driver = platform.keep(makeDeliveries).drivers.find(({ sjid }) => sjid === memberId)
    if (driver) Object.assign(driver, { name, phone })
  }
  platform.on('member/modify/newTelIdentify', ({ member, data }) => {
    // The code must have gone to the new number, not to the one on record.
    checkCaptcha(data.telephone, data.captcha)
    // The member's present number is refused as well, because `withPhone` finds the member under
    // it.
    if (withPhone(data.telephone)) return refuse('该手机号已绑定其他账号')
    // Changes the member in place, so logins find the account under the new number at once.
    // `known` has to follow, as it copies the phone from here.
    member.phone = data.telephone
    known(member)
  })
  platform.on('member/modify/returnOldUsername', ({ member }) => member.uname)
  platform.on('member/modify/updateUsername', ({ member, data }) => {
    member.uname = data.name
    known(member)
  })

  const end = ({ headers }: Call) => platform.expire(headers.get('authorization') ?? '')
  platform.on('member/logout', end)
  platform.on('member/login/accountCancellation', call => {
    // Companies, roles and orders still name whoever has left.
    Object.assign(call.member, { uname: '已注销', phone: '' })
    end(call)
  })

  // Shared by the two handlers below: what 'mobileversion' sets is what 'getversion' reports from
  // then on.
  let version = '8.1.521'
  platform.on('getversion', () => ({ version }))
  platform.on('mobileversion', ({ data }) => {
    needs(data, 'enforcement')
    version = data.version
  })
  platform.on('web/wuliu', ({ member }) =>
    ['restaurant', 'member'].includes(member.account) ? 0 : 1,
  )
}

/** The page on which WeChat asks its user, and from which it leads back with a code or without. */
function wechatConsent(back: string, state: string) {
  // Builds one link back. `state` returns with either answer, and `code` only with consent, so its
  // absence tells of a refusal.
  const way = (answer: object) => {
    // `URL` throws on a text that isn't an absolute address.
    const address = new URL(back)
    // Replaces the whole query, including whatever `back` brought along.
    address.search = new URLSearchParams({ ...answer, state }).toString()
    // The address goes into an HTML attribute, where `code=simulated&state=7` has to read
    // `code=simulated&amp;state=7`.
    return address.href.replaceAll('&', '&amp;')
  }
  const page = `<!doctype html><meta charset="utf-8"><meta name="viewport" content="width=device-width">
    <title>模拟微信</title>
    <body style="display:grid;gap:16px;padding:96px 24px;font:16px sans-serif;text-align:center">
    <h1 style="font-size:20px">模拟微信</h1>
    <p>Velmora 申请使用你的昵称和头像</p>
    <a href="${way({ code: 'simulated' })}">允许</a>
    <a href="${way({})}">拒绝</a>`
  return new Response(page, { headers: { 'content-type': 'text/html' } })
}
