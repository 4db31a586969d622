import { session } from '@/state/session'
import { withAppsNames } from './assumedFields'
import { baseUrl, baseUrl_2, baseUrl_pc, dazheUrl, url_2 } from './config'
import { below, confirm, masked, toast } from './feedback'
import { keptRecords } from './keptRecords'
import { openPage, topPage } from './navigation'

/** The body of a service's reply, whole: some calls carry their payload beside `data`. */
export interface Reply<T = unknown> {
  code: number
  msg: string
  data: T
  // biome-ignore lint/suspicious/noExplicitAny: each call names the further fields it reads.
  [field: string]: any
}

export const OFFLINE = '未能连接到服务,请检查网络或者稍后再试~'
/** Refusal texts that screens leave unsaid: the user can't do anything about them. */
export const LOGIN_OR_REPEAT = ['登录', '重复操作']
export const REPEATED = ['操作已生效，请勿重复操作！']

export interface CallSettings {
  method?: 'GET' | 'POST'
  /** How the data of a POST travels. */
  send?: 'json' | 'form' | 'query'
  headers?: Record<string, string>
  /** Send neither token nor device id. */
  anonymous?: boolean
  /** The service sets cookies for the web version. */
  cookies?: boolean
  /** The text of a mask that blocks the screen until the reply. */
  mask?: string
  success?: number | ((reply: Reply) => boolean)
  /**
   * What the user reads after a refusal: the service's own text unless given; false for nothing. An ended
   * login is told all the same, unless `offline` is false, too.
   */
  refused?: string | false
  /** Milliseconds that a refusal stands on the screen. */
  stays?: number
  /** Never show refusals that contain one of these texts. */
  unsaid?: string[]
  /** What the user reads in place of 操作已生效: whoever only asks would take that for success. */
  repeated?: string
  /** An expired login opens the login page, or is a refusal like any other: its text is told first. */
  expired?: 'login' | 'refusal'
  /** What the user reads when no usable reply comes, after the words of an error 5xx; false for nothing. */
  offline?: string | false
  timeout?: number
  /**
   * For what would be there twice if it were sent twice: what the user calls it (“菜心 5斤”). While no
   * answer has come, whoever sends the same thing again is asked first, also from another page or after
   * a restart. Things that may go along with others the next time are named one by one, and those of a store
   * name the store, too. Orders, payments and refunds look up themselves what has become of them.
   */
  once?: string | readonly string[]
  /** Calls of several paths that do the same thing ask for one another: what they have in common. */
  onceAs?: string
  /** Done at a desk for others: whoever works there next is asked, too. */
  atDesk?: boolean
  /** No document names the path (`assumed`): a service that doesn't know it has refused, and has done nothing. */
  assumed?: boolean
  /** Nothing can follow without `data`, or without rows: a reply that lacks them is as good as none. */
  needsData?: boolean | 'rows'
}

/**
 * A call that brought nothing. It says nothing itself: whoever has started the work does, by `tell`, and whoever
 * catches it keeps it to themselves.
 */
export class CallError extends Error {
  override name = 'CallError'
  isTold = false
  constructor(
    /** `unsent`: the app has sent nothing, as after its user's no to sending it again. */
    readonly kind: 'refused' | 'offline' | 'unsent',
    message: string,
    readonly reply?: Reply,
    /** What its user would read; nothing where there is nothing to say. */
    public say?: () => void,
  ) {
    super(message)
  }
}

/**
 * Says what a tap has come to where its call has brought nothing: once, however many tell it. The app's own faults go
 * to the console.
 */
export function tell(problem?: unknown) {
  if (problem && !(problem instanceof CallError)) console.error(problem)
  if (!(problem instanceof CallError) || problem.isTold || !problem.say) return
  problem.isTold = true
  problem.say()
}

/** So of what follows a tap by itself, such as the reading of a page: it doesn't cover what the tap has come to. */
export const tellBelow = (problem?: unknown) => below(() => tell(problem))

/** What a tap rests on is told even where its reading keeps refusals to itself. */
export function tellWhy(problem: unknown) {
  // An answer that the app can't use has no words of its own.
  if (problem instanceof Error && !(problem instanceof CallError)) toast(OFFLINE)
  // Who was asked whether to send something again has chosen not to.
  if (problem instanceof CallError && problem.kind !== 'unsent')
    problem.say ??= () => toast(refusalOf(problem) || OFFLINE)
  tell(problem)
}

/** The same failure in words that help more than the service's own. */
export function inWords(problem: unknown, text: string, milliseconds?: number) {
  if (!(problem instanceof CallError)) {
    toast(text, milliseconds)
    return problem
  }
  const { say } = problem
  problem.say = () => {
    // An ended login leads to the login page all the same.
    say?.()
    toast(text, milliseconds)
  }
  return problem
}

/** What the app turns down itself, after a look at what stands there by now. */
export const refusal = (problem: string) =>
  new CallError('refused', problem, undefined, () => toast(problem))

/** Whether a service refused: it did nothing. */
export const isRefusal = (problem: unknown): problem is CallError =>
  problem instanceof CallError && problem.kind === 'refused'

/** What a service says to whoever has asked, or sent, the same a moment ago: it is no answer. */
export const saysRepeated = ({ msg }: Pick<Reply, 'msg'>) => Boolean(msg?.includes('重复'))

/** Whether a service refused only because the same was sent a moment ago: it may have been done then. */
export const isRepeated = (problem: unknown) =>
  isRefusal(problem) && saysRepeated({ msg: problem.message })

/** Whether no usable answer came: nobody knows what the service has done. */
export const isUnanswered = (problem: unknown): problem is CallError =>
  problem instanceof CallError && problem.kind === 'offline'

/**
 * Whether it may have been done although no answer says so. A phone sends again by itself what got none when the
 * connection broke; all that the service says then is that it was sent twice.
 */
export const mayBeDone = (problem: unknown) =>
  isUnanswered(problem) || (isRefusal(problem) && problem.message.includes('重复操作'))

/** Why a service refused, where that is for the user to read; nothing after other failures. */
export const refusalOf = (problem: unknown) =>
  isRefusal(problem) && !LOGIN_OR_REPEAT.some(part => problem.message.includes(part))
    ? problem.message
    : ''

/** Why some of several things were refused, each reason once: it stands below how many they are. */
export function refusalsOf(problems: readonly unknown[]) {
  // An ended login leads to the login page at once, whatever else is said of what it has refused.
  for (const one of problems) if (isRefusal(one) && one.reply && isExpired(one.reply)) tell(one)
  return [...new Set(problems.map(refusalOf))]
    .filter(Boolean)
    .map(reason => `\n${reason}`)
    .join('')
}

/** Brings the login of the app's start, until that has ended. */
let startingLogin: (() => Promise<unknown>) | undefined

/** Has calls wait for a login while there is none. If it fails, the next call tries again. */
export function awaitLogin(signIn: () => Promise<unknown>) {
  signInAgain = signIn
  let running: Promise<unknown> | undefined
  const login = () => {
    running ??= signIn().then(
      () => {
        if (startingLogin === login) startingLogin = undefined
      },
      () => {
        running = undefined
      },
    )
    return running
  }
  startingLogin = login
  return login
}

let signInAgain: (() => Promise<unknown>) | undefined
let renewal: { token: string; done: Promise<unknown> } | undefined

/** Renews a login that has run out while the app is open: once for all calls that it refuses. */
function renewed(token: string) {
  if (renewal?.token !== token) {
    const done = Promise.resolve(signInAgain?.()).catch(() => {
      // Without a network nothing is settled: the next call tries again.
      renewal = undefined
    })
    renewal = { token, done }
  }
  return renewal.done
}

/** For what is only nice to know: nobody waits for it long, or reads that it failed. */
export const inPassing = { refused: false, offline: false, timeout: 5000 } as const

/** A few calls take a bare value. */
type Data = Record<string, unknown> | unknown[] | FormData | string | number

export const call = <T>(address: string, data: Data = {}, settings: CallSettings = {}) =>
  (settings.once ? callOnce : callNow)(address, data, settings) as Promise<Reply<T>>

/** What was sent by `once` and not answered: a sign-out doesn't end it, and nobody else is asked about it. */
const unanswered = keptRecords<{ sent: string }>('unanswered')
const underWay = new Map<string, Promise<Reply>>()

/** The same call while the first still runs gets the first one's answer. */
function callOnce(address: string, data: Data, settings: CallSettings) {
  const same = JSON.stringify([session.visit, address, settings.once, data])
  const running =
    underWay.get(same) ?? askAndCall(address, data, settings).finally(() => underWay.delete(same))
  underWay.set(same, running)
  return running
}

async function askAndCall(address: string, data: Data, settings: CallSettings) {
  const names = [settings.once ?? []].flat()
  // Goods of two merchants may be called the same.
  const { shid, info } = session
  const whose = settings.atDesk ? 'desk' : `${info.ccno} ${shid}`
  const thing = (name: string) => `${whose} ${settings.onceAs ?? address} ${name}`
  const unclear = names.filter(name => unanswered.of(thing(name)))
  const more = unclear.length > 2 ? ` 等 ${unclear.length} 项` : ''
  const when = unanswered.when(thing(unclear[0] ?? ''))
  const question = `${when}没有收到“${unclear.slice(0, 2).join('、')}${more}”的结果，可能已经办好，请先核对。再来一次吗？`
  const wording = { confirm: '再来一次', cancel: '先核对' }
  if (unclear.length && !(await confirm(question, wording)))
    throw new CallError('unsent', `${address}: not sent again`)
  const sent = crypto.getRandomValues(new Uint32Array(2)).join()
  for (const name of names) unanswered.keep(thing(name), { sent })
  // Another try may be under way by now: its answer is still to come.
  const settle = (answered: string[]) => {
    for (const one of answered.map(thing))
      if (unanswered.of(one)?.sent === sent) unanswered.forget(one)
  }
  const away = !navigator.onLine
  try {
    const reply = await callNow(address, data, settings)
    settle(names)
    return reply
  } catch (problem) {
    // Whoever has to sign in, or has no network at all, has sent nothing: what was unanswered before still is.
    const isUnsent = isRefusal(problem) ? isExpired(problem.reply!) : away && !navigator.onLine
    if (isUnsent) settle(names.filter(name => !unclear.includes(name)))
    else if (isRefusal(problem) && !mayBeDone(problem)) settle(names)
    throw problem
  }
}

let noted: unknown[] | undefined
/** Runs `ask`, and tells what it has sent at once, as text; nothing if it first waits for something else. */
export function questionOf<Answer>(ask: () => Answer): [answer: Answer, question: string] {
  const before = noted
  const sent: unknown[] = []
  noted = sent
  try {
    return [ask(), sent.length ? JSON.stringify(sent) : '']
  } finally {
    noted = before
  }
}

async function callNow(address: string, data: Data, settings: CallSettings): Promise<Reply> {
  noted?.push(address, data)
  const { mask } = settings
  const page = topPage.value?.id
  let token = ''
  const { ccno } = session.info
  const asked = async () => {
    const login = settings.anonymous ? undefined : startingLogin
    if (!session.holds) await login?.()
    token = session.token
    const reply = await ask(address, data, settings)
    if (settings.anonymous || !token || !isExpired(reply)) return reply
    // What an old login was refused can be asked again with the new one.
    await (login ? login() : session.token === token && renewed(token))
    // What one person has tapped is not sent for another who has signed in meanwhile.
    if (session.token === token || (ccno && ccno !== session.info.ccno)) return reply
    token = session.token
    return ask(address, data, settings)
  }
  const reply = await (mask ? masked(mask, asked) : asked())
  if (!succeeded(reply, settings))
    throw new CallError('refused', reply.msg, reply, refusalToSay(reply, settings, { token, page }))
  const { needsData, offline = '服务没有给出结果，请稍后再试' } = settings
  const found = needsData === 'rows' ? (reply.data as unknown[] | null)?.[0] : reply.data
  if (!needsData || (found ?? undefined) !== undefined) return reply
  throw new CallError('offline', `${address}: the reply has no data`, undefined, saying(offline))
}

const saying = (text: string | false, milliseconds?: number) =>
  text ? () => toast(text, milliseconds) : undefined

/** The service did nothing: whoever calls has to sign in first. */
export const isExpired = ({ code }: Pick<Reply, 'code'>) => [401, 402].includes(Number(code))

function succeeded(reply: Reply, { success = 200 }: CallSettings) {
  return typeof success === 'function' ? success(reply) : Number(reply.code) === success
}

/** The login that a call was refused, and the page that asked. */
interface Asker {
  token: string
  page?: string
}

function refusalToSay(reply: Reply, settings: CallSettings, asker: Asker) {
  const { expired = 'login', refused, repeated, offline, stays, unsaid = [], anonymous } = settings
  if (expired === 'login' && isExpired(reply)) return () => askForLogin(asker)
  // Whoever was at work signs in and goes on: what they have typed waits below the login page.
  if (isExpired(reply) && !anonymous && session.info.ccno)
    return refused === false && offline === false
      ? undefined
      : () => askForLogin(asker, reply.msg || undefined)
  const words = refused ?? (reply.msg || '操作没有成功，请稍后再试')
  const text = words && reply.msg?.includes('重复操作') ? (repeated ?? words) : words
  return unsaid.some(part => `${reply.msg} ${text}`.includes(part))
    ? undefined
    : saying(text, stays)
}

const LOGIN_PAGE = '/pages/login/login'
/** From where the user is being sent there. */
let askedFrom = ''

/** Once for all calls of a page that an expired login refuses at the same time. */
function askForLogin({ token, page }: Asker, text = '登录过期，请先授权登录') {
  // Whoever has signed in or out meanwhile, or is about to, need not be sent there.
  const over = () => session.token !== token || topPage.value?.address === LOGIN_PAGE
  const from = `${session.visit} ${page}`
  if (askedFrom === from || over()) return
  askedFrom = from
  toast(text)
  setTimeout(() => {
    askedFrom = ''
    // Who has gone on is sent there once something is refused on that page. Whoever signs in there goes on here.
    if (!over() && (!page || topPage.value?.id === page)) openPage(LOGIN_PAGE, { back: 1 })
  }, 2000)
}

/** An error 5xx: whatever its body says, nobody knows what was done. */
class Broken extends Error {
  constructor(
    status: number,
    readonly words = '',
  ) {
    super(`status ${status} ${words}`)
  }
}

async function ask(address: string, data: Data, settings: CallSettings): Promise<Reply> {
  const { timeout = 60_000, offline, refused, unsaid = [] } = settings
  const clock = new AbortController()
  let timer: ReturnType<typeof setTimeout>
  // The packaged apps send by the phone's own client, which can't be stopped.
  const silence = new Promise<never>((_, reject) => {
    timer = setTimeout(() => {
      clock.abort()
      reject(new Error('no answer in time'))
    }, timeout)
  })
  try {
    return await Promise.race([answerTo(address, data, settings, clock.signal), silence])
  } catch (problem) {
    const words = problem instanceof Broken && refused !== false ? problem.words : ''
    const told = words && !unsaid.some(part => words.includes(part)) ? [words, offline] : [offline]
    const text = offline !== false && (told.filter(Boolean).join('\n') || OFFLINE)
    throw new CallError('offline', `${address}: ${problem}`, undefined, saying(text))
  } finally {
    clearTimeout(timer!)
  }
}

const TOO_LARGE = 413
/** No such path, or none that takes this method. */
const UNKNOWN = [404, 405]

async function answerTo(
  address: string,
  data: Data,
  settings: CallSettings,
  signal: AbortSignal,
): Promise<Reply> {
  const response = await (takeAsked(address) ?? fetch(...request(address, data, settings, signal)))
  // What stands before the services turns large files away in words of its own.
  if (response.status === TOO_LARGE)
    return envelope({ code: TOO_LARGE, msg: '文件太大，请换小一点的' })
  if (UNKNOWN.includes(response.status)) {
    if (settings.assumed) return envelope({ code: response.status, msg: '这项功能还没有开通' })
    // A path that documents name is only out of order: whatever the body says, nobody can tell what was done.
    throw new Error(`status ${response.status}`)
  }
  const text = await response.text()
  const body = withAppsNames(address, readWhole(text))
  if (response.status >= 500) throw new Broken(response.status, body?.msg)
  if (!response.ok && body?.code === undefined) throw new Error(`status ${response.status}`)
  const clean = UNCLEAN.test(text) || REMAINDER.test(text) ? cleaned(body) : body
  return envelope(BLANK.test(text) ? withoutBlanks(clean) : clean)
}

const LONG = /[[,:]\s*\d{17}/
const LITERALS = /"[^"\\]*(?:\\.[^"\\]*)*"|[-+.\w]+/g
const wholly = (literal: string) => (/^\d{17,}$/.test(literal) ? `"${literal}"` : literal)
/** A bank card's number, or an id, may have more digits than a binary one holds: it is read as a text. */
export const readWhole = (text: string) =>
  JSON.parse(LONG.test(text) ? text.replace(LITERALS, wholly) : text)

/** Marks that turn the direction of all that follows them, prices included. */
const TURNING = /[\u202a-\u202e\u2066-\u2069]/g
/** What binary numbers make of a sum: 0.30000000000000004, or 5.684341886080802e-14 in place of 0. */
const REMAINDER = /\.\d*(0{6}|9{6})\d|\.\d{9,}e-/i
/** What may have to be cleaned: thousands of records are not looked through for nothing. */
const UNCLEAN = /[\u202a-\u202e\u2066-\u2069]|\\u20[26]|[[,]\s*null/
/** Services write "" for nothing, where `??` would let it through as a price or a count of 0. */
const BLANK = /:\s*""/
const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null

/**
 * What no screen can use: `null` between the records of a list, marks that garble the page, and what adding up has
 * left of an amount or a weight.
 */
function cleaned(value: unknown): unknown {
  if (typeof value === 'string') return value.replace(TURNING, '')
  if (typeof value === 'number') {
    // Above a million binary numbers have no eight decimals to spare.
    const scale = Math.abs(value) < 1e6 ? 1e8 : 1e4
    const near = Math.round(value * scale) / scale
    return Math.abs(near - value) < 0.1 / scale ? near || 0 : value
  }
  if (!isRecord(value)) return value
  if (Array.isArray(value)) {
    // Between figures `null` is a gap, and keeps the others in their places.
    const plain = value.some(one => one !== null && !isRecord(one))
    return (plain ? value : value.filter(one => one !== null)).map(cleaned)
  }
  // With lists of their names, and all values written back, thousands of records would take twice the time.
  for (const name in value) {
    const one = value[name]
    const clean = cleaned(one)
    if (clean !== one) value[name] = clean
  }
  return value
}

/** Where services write "" for nothing: a record that goes back holds it there again, as it came. */
const blanks = new Set<string>()

function withoutBlanks(value: unknown) {
  if (Array.isArray(value)) for (const one of value) withoutBlanks(one)
  else if (isRecord(value))
    for (const name in value) {
      const one = value[name]
      if (typeof one === 'object') withoutBlanks(one)
      // The words of a service are always text, and an empty id stands for all of them.
      else if (one === '' && !/^msg$|id$/i.test(name)) {
        blanks.add(name)
        value[name] = null
      }
    }
  return value
}

/** What the page has asked while this code was on its way (tools/vite/firstVisit.ts); once. */
function takeAsked(address: string) {
  const { asked } = globalThis as { asked?: Record<string, Promise<Response>> }
  const answer = asked?.[address]
  delete asked?.[address]
  return answer
}

function request(
  address: string,
  data: Data,
  { method = 'POST', send = 'json', headers, anonymous, cookies }: CallSettings,
  signal: AbortSignal,
): [string, RequestInit] {
  const sent = new Headers(
    anonymous ? {} : { Authorization: session.token, deviceId: session.deviceId },
  )
  const init: RequestInit = { method, headers: sent, signal, cache: 'no-store' }
  if (cookies || address.includes('vlm-ecology-member')) init.credentials = 'include'
  if (data instanceof FormData) init.body = data
  else if (method === 'GET' || send === 'query') address = withQuery(address, data)
  else {
    sent.set(
      'Content-Type',
      send === 'form' ? `${FORM};charset=UTF-8` : 'application/json;charset=UTF-8',
    )
    init.body = send === 'form' ? formText(data) : JSON.stringify(data, asItCame)
  }
  for (const [name, value] of Object.entries(headers ?? {})) sent.set(name, value)
  return [address, init]
}

const FORM = 'application/x-www-form-urlencoded'

const asItCame = (name: string, value: unknown) => (value === null && blanks.has(name) ? '' : value)

function formText(data: Data) {
  const given = Object.entries(data).filter(([, value]) => value !== undefined)
  // What a record lacks goes back empty, also by another name: services want the field.
  return new URLSearchParams(given.map(([name, value]) => [name, String(value ?? '')])).toString()
}

function withQuery(address: string, data: Data) {
  const query = formText(data)
  return query ? `${address}${address.includes('?') ? '&' : '?'}${query}` : address
}

/** Numbered procedures answer bare rows, whose first may carry the outcome as RET and MSG. */
function envelope(body: unknown): Reply {
  if (!Array.isArray(body)) {
    if (isRecord(body)) return body as unknown as Reply
    throw new Error('the reply is no record')
  }
  const { RET = 100, MSG = '' } = body[0] ?? {}
  const empty = Number(RET) === 101 || MSG === '无数据'
  return {
    code: Number(RET) === 100 || empty ? 200 : Number(RET),
    msg: MSG,
    data: empty ? [] : body,
    /** Why there are no rows. */
    reason: empty ? MSG : '',
  }
}

/** One of the platform's services; `with` fixes the manners of a whole field of work. */
export class Service {
  constructor(
    private readonly base: string,
    private readonly manners: CallSettings = {},
  ) {}

  with(manners: CallSettings) {
    return new Service(this.base, { ...this.manners, ...manners })
  }

  get<T>(path: string, data?: Data, settings?: CallSettings) {
    return this.call<T>(path, data, { method: 'GET', ...settings })
  }

  post<T>(path: string, data?: Data, settings?: CallSettings) {
    return this.call<T>(path, data, settings)
  }

  /** A POST with a form body. */
  form<T>(path: string, data?: Data, settings?: CallSettings) {
    return this.call<T>(path, data, { send: 'form', ...settings })
  }

  private call<T>(path: string, data?: Data, settings?: CallSettings) {
    return call<T>(this.base + path, data, { ...this.manners, ...settings })
  }
}

export const storeService = new Service(baseUrl)
export const reportService = new Service(baseUrl_2)
export const procedures = new Service(baseUrl_pc)
export const memberService = new Service(`${url_2}vlm-ecology-member/`)
export const rideService = new Service(`${dazheUrl}vlm-ecology-store-order/`)

/** For screens that show every refusal as the service words it, an expired login included. */
export const storeCalls = storeService.with({ expired: 'refusal' })
export const reportCalls = reportService.with({ expired: 'refusal' })

/** The calls of screens that leave mask and failures to the request itself. */
interface ServerOptions {
  url: string
  data?: Data
  method?: 'GET' | 'POST'
  /** Any text: the screen shows its own loading state. */
  no_loading?: string
}

const serverOf =
  (base: string) =>
  <T>({ url, data, method, no_loading }: ServerOptions) =>
    call<T>(base + url, data, { method, mask: no_loading ? '' : '加载中', unsaid: LOGIN_OR_REPEAT })

export const server = serverOf(baseUrl)
export const server2 = serverOf(baseUrl_2)
export const server_pc = serverOf(baseUrl_pc)
export const ldm_server = server
