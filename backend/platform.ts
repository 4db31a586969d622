import { Hono } from 'hono/quick'
import { today } from '@/common/period'
import { Body, type Call, type Handler, Refusal, refuse, type Sent } from './calls'
import { type AccountName, demoMembers, isStaff, type Member } from './records/accounts'
import { createShop } from './records/createShop'
import { customerShopsOf } from './records/customerShops'
import { actedFor } from './records/orders'
import type { Shops } from './records/shop'
import { SocketHub } from './sockets'

export { body, type Call, done, needs, paged, refuse } from './calls'

/** Customers' files and the handling of their cases. */
const FOR_STAFF =
  /^(kefushouhou(?!\/zerengangwei)|quanshenqing|drainage)\/|^store\/(ordering|recordOf|purchaseC|contactR)/

/** Suppliers can keep goods from either: what a buyer is depends on the place that they order for. */
function askerOf(platform: Platform, { account, memberId }: Member): Shops['asker'] {
  if (account !== 'restaurant' && account !== 'member') return undefined
  const place = customerShopsOf(platform).currentOf(memberId)
  return { kind: place?.kind === '企业地址' ? 'restaurant' : 'household', htid: place?.htid }
}

/** What the stand-ins of all fields share: members, logins, sockets and the way calls are answered. */
export class Platform {
  readonly members = demoMembers()
  readonly shop = createShop()
  /** The self-service store that each member has chosen. */
  readonly chosenStores = new Map<number, number>()
  readonly sockets = new SocketHub(token => this.sessions.get(token))
  private readonly answered = new Set<string>()
  private readonly kept = new Map<unknown, unknown>()
  private readonly sessions = new Map<string, Member>()
  // The services share one path space: a prefix only names the deployment, and slashes may double.
  private readonly services = new Hono({
    getPath: request =>
      new URL(request.url).pathname
        .replace(/\/{2,}/g, '/')
        .replace(/^\/vlm-ecology-(store-order|store|report|member)(?=\/)/, ''),
  })

  private readonly mornings: (() => void)[] = []
  private readonly always: (() => void)[] = []
  private day = today()
  fetch = (request: Request) => {
    if (this.day !== today()) {
      this.day = today()
      for (const run of this.mornings) run()
    }
    for (const run of this.always) run()
    return this.services.fetch(request)
  }

  /** What the first call of a new day finds done. */
  eachMorning(run: () => void) {
    this.mornings.push(run)
  }

  /** What each call finds done: things that begin and end at a certain minute. */
  eachCall(run: () => void) {
    this.always.push(run)
  }

  /**
   * Answers a path; what the handler returns becomes `data`. `open` calls need no login; what is for the
   * platform's staff is also for the people of the shop that `seller` names.
   */
  on(
    path: string,
    handler: Handler,
    { open = false, seller }: { open?: boolean; seller?(sent: Sent): number | undefined } = {},
  ) {
    if (this.answered.has(path)) throw new Error(`Two stand-ins answer ${path}; join them.`)
    this.answered.add(path)
    this.services.all(`/${path}`, async ({ req }) => {
      const call: Call = {
        method: req.method,
        data: this.watched({ ...req.param(), ...req.query(), ...(await sentBody(req.raw)) }, path),
        member: this.sessions.get(req.header('authorization') || req.header('cokieid') || '')!,
        deviceId: req.header('deviceid') ?? '',
        headers: req.raw.headers,
      }
      if (!call.member && !open)
        return Response.json({ code: 401, msg: '登录已过期，请重新登录', data: null })
      try {
        const sells = () =>
          seller && actedFor(this.shop, call.member).some(({ shid }) => shid === seller(call.data))
        if (FOR_STAFF.test(path) && !isStaff(call.member) && !sells()) refuse('您没有权限查看')
        this.shop.asker = call.member && askerOf(this, call.member)
        const answer = await handler(call)
        if (answer instanceof Response) return answer
        return Response.json(
          answer instanceof Body
            ? answer.json
            : { code: 200, msg: '操作成功', data: answer ?? null },
        )
      } catch (problem) {
        if (problem instanceof Refusal) return Response.json(problem.reply)
        throw problem
      }
    })
  }

  /** Tests hear what a stand-in looks for and was not sent. */
  missed?: (field: string, path: string) => void
  private watched = (sent: Sent, path: string) =>
    new Proxy(sent, {
      get: (_, field) => {
        if (!(field in sent)) this.missed?.(String(field), path)
        return Reflect.get(sent, field)
      },
    })

  /**
   * Records that several fields read and write: made when first asked for, once per backend. Those that
   * build on others take these from the platform that `make` is given.
   */
  keep<Records>(make: (platform: Platform) => Records): Records {
    if (!this.kept.has(make)) this.kept.set(make, make(this))
    return this.kept.get(make) as Records
  }

  /** Every stand-in has registered what it answers. */
  complete = false
  /**
   * As `keep`, for what takes long to make: it waits until something of the records is asked for, which no start of
   * the backend may do.
   */
  later<Records extends object>(make: (platform: Platform) => Records) {
    const records = () => {
      if (!this.complete)
        throw new Error(`Read ${make.name} within an answer, not while it is registered.`)
      return this.keep(make)
    }
    return new Proxy({} as Records, {
      get: (_, name) => Reflect.get(records(), name),
      set: (_, name, value) => Reflect.set(records(), name, value),
    })
  }

  member(account: AccountName) {
    return this.members.find(member => member.account === account)!
  }

  /** Opens a login as the login services do. */
  grant(member: Member) {
    const token = `${member.account}-${crypto.randomUUID()}`
    this.sessions.set(token, member)
    const expiry = new Date(Date.now() + 30 * 86_400_000)
    return { token, exp: expiry.toISOString().slice(0, 19).replace('T', ' ') }
  }

  /** Ends a login, so that its next call is answered with 401. */
  expire(token: string) {
    this.sessions.delete(token)
  }
}

async function sentBody(request: Request): Promise<Sent> {
  if (request.method === 'GET') return {}
  const type = request.headers.get('content-type') ?? ''
  if (type.includes('form')) return Object.fromEntries(await request.formData())
  const text = await request.text()
  const sent = text ? JSON.parse(text) : {}
  // A few calls send a bare value.
  return typeof sent === 'object' ? sent : { sent }
}
