import { inject, reactive, watch } from 'vue'
import { afterPaint } from '@/common/afterPaint'
import { eventBus, pageEvents } from '@/common/events'
import { confirm } from '@/common/feedback'
import { topPage } from '@/common/navigation'
import { patiently } from '@/common/patiently'
import { type CallSettings, isUnanswered, type Reply, storeService } from '@/common/requests'
import { spaced } from '@/common/spaced'
import { moments } from '@/components/useFresh'
import { openScreen, useScreen } from '@/components/useScreen'
import { session } from '@/state/session'
import { type GoodsSpec, type Mode, operatorOf } from '../goods'

export type CartSpec = Pick<GoodsSpec, 'cphtid' | 'sl' | 'buhuo'> & {
  /** Its name and size, on a cart line and in a list. */
  cpname?: string
  norms?: string
  mcname?: string
  smsl?: unknown
  smdw?: unknown
}

/** With its size, which tells it from others of the same goods; stores add code and grade to that. */
export const nameOf = ({ cpname, norms, mcname = '商品', smsl, smdw }: CartSpec) =>
  spaced(
    cpname ?? mcname,
    norms?.replace('规格:', '').split(' · ')[0] ?? (smdw ? `${smsl ?? ''}${smdw}` : ''),
  )

/** How a cart is read and changed, and who hears of its changes. */
export interface CartProfile {
  /** Tells it from other carts. */
  name: string
  /** All that it holds: ids and quantities. Nothing where whoever shows its lines has told them. */
  read?(settings: CallSettings): Promise<[id: unknown, quantity: unknown][] | undefined>
  path: string
  send?: CallSettings['send']
  /** The field by which the cart knows its goods; `cphtid` unless given. */
  id?: string
  fields: Record<string, unknown>
  announce(cphtid: number): void
}

interface SentLine {
  cphtid: number
  shuliang: number | string
}
const quantities = (lines: SentLine[]) =>
  lines.map(({ cphtid, shuliang }): [unknown, unknown] => [cphtid, shuliang])

export const freshCart = (mode: Mode): CartProfile => ({
  name: mode,
  async read(settings) {
    type Groups = { product: SentLine[] | null }[] | null
    const { data } = await storeService.get<{ tomorrow?: Groups; afterTomorrow?: Groups } | null>(
      '/shopping/shoppingCart',
      operatorOf(mode),
      settings,
    )
    const groups = [...(data?.tomorrow ?? []), ...(data?.afterTomorrow ?? [])]
    return quantities(groups.flatMap(({ product }) => product ?? []))
  },
  path: 'web/addcart',
  send: 'form',
  fields: operatorOf(mode),
  announce(cphtid) {
    eventBus.emit('gouwushuliang', cphtid)
    pageEvents.emit('heji-zongjine', '')
    eventBus.emit('add-to-cart', cphtid)
  },
})

type ShopGroups = { data?: SentLine[] | null }[] | null

/** Every other industry keeps a cart for each of its shops. */
export const shopCart = (shid: string | number, hyid: string | number): CartProfile => ({
  name: `${hyid} ${shid}`,
  async read(settings) {
    const { data } = await storeService.post<ShopGroups>(
      'web/cartListNew',
      { shid, hyid },
      settings,
    )
    return quantities((data ?? []).flatMap(group => group.data ?? []))
  },
  path: 'web/addcartNew',
  fields: { shid, hyid },
  announce(cphtid) {
    eventBus.emit('gouwushuliang', cphtid)
    eventBus.emit('new-gwuchenum')
  },
})

/** General merchandise of all shops lies in one cart. */
export const merchandiseCart = (shid: string | number, hyid: string | number): CartProfile => ({
  ...shopCart(shid, hyid),
  name: String(hyid),
  async read(settings) {
    const { data } = await storeService.post<ShopGroups>(
      'shopping/getUserGoodsNew',
      { hyid },
      settings,
    )
    return quantities((data ?? []).flatMap(group => group.data ?? []))
  },
})

/** What the user wants of a goods: so many, or what follows from how many there are. */
export type Wanted = number | ((held: number) => number)
interface Wish {
  to: Wanted
  /** 2 up, 1 down; follows from the quantity unless it was typed. */
  type?: 1 | 2
  /** How many stood there when somebody began to type. */
  seen?: number
}

/** For so many milliseconds what a cart has told is taken for granted: then another phone may have changed it. */
export const RECENT = 5000

/** Taps and the way to the cart wait for an answer, but no more than so many milliseconds. */
export const PATIENCE = 10_000

/** What this device knows of a cart. */
interface KnownCart {
  /** By the ids of its goods; once it was read `whole`, others aren't in it. */
  held: Map<string, number>
  whole: boolean
  /** When it was read; 0 once something else on this device may have changed it. */
  told: number
  /** On their way to the cart. */
  wishes: Map<string, Wish[]>
  /** Quantities that were sent without an answer, while their page stands there. */
  unanswered: Map<string, number>
  /** It is about to be read. */
  due: boolean
}
const carts = reactive(new Map<string, KnownCart>())
/** Whose they are. */
let visit = session.visit

/** Carts are read and changed by one call at a time: no answer is older than what is shown. */
let lastTurn: Promise<unknown> = Promise.resolve()
let changes = lastTurn
function inTurn(run: () => Promise<unknown>) {
  const done = lastTurn.then(run)
  lastTurn = done.catch(() => {})
  return done
}

/** Ends once the carts hold what is shown; after each change it is another promise. */
export const cartChanges = () => changes

function knownCart({ name }: CartProfile) {
  if (visit !== session.visit) {
    carts.clear()
    lastTurn = changes = Promise.resolve()
    visit = session.visit
  }
  const known = carts.get(name)
  if (known) return known
  const [held, wishes, unanswered] = [new Map(), new Map(), new Map()]
  carts.set(name, { held, whole: false, told: 0, wishes, unanswered, due: false })
  return carts.get(name)!
}

/** What one call changes another cart may hold, too. */
function doubtCarts(but?: KnownCart) {
  for (const known of carts.values()) if (known !== but) known.told = 0
}
watch(
  () => topPage.value?.id,
  () => {
    doubtCarts()
    for (const { unanswered } of carts.values()) unanswered.clear()
  },
  { flush: 'sync' },
)

/** Services send ids as numbers or as texts. */
const idOf = (spec: CartSpec, { id = 'cphtid' }: CartProfile) =>
  String((spec as Record<string, unknown>)[id])

const ofThisVisit = ({ name }: CartProfile) =>
  visit === session.visit ? carts.get(name) : undefined

function heldOf(spec: CartSpec, cart: CartProfile) {
  const known = ofThisVisit(cart)
  return known?.held.get(idOf(spec, cart)) ?? (known?.whole ? 0 : Number(spec.sl) || 0)
}

/**
 * How many of a spec a cart holds, taps that are on their way included. What its list says, `sl`, may be
 * older than the last tap: it counts only until the cart is known.
 */
export function quantityOf(spec: CartSpec, cart: CartProfile) {
  const wishes = ofThisVisit(cart)?.wishes.get(idOf(spec, cart)) ?? []
  return wishes.reduce((num, { to }) => (typeof to === 'number' ? to : to(num)), heldOf(spec, cart))
}

/** So many of a line are in its cart. */
export const holdLine = (line: CartSpec, cart: CartProfile) =>
  knownCart(cart).held.set(idOf(line, cart), line.sl)

/** A line that its cart has just told: from now on its quantity follows each change. */
export function followLine(line: CartSpec, cart: CartProfile) {
  const told = { ...line }
  holdLine(line, cart)
  Object.defineProperty(line, 'sl', { get: () => quantityOf(told, cart) })
}

async function read(cart: CartProfile, settings?: CallSettings) {
  const known = knownCart(cart)
  const lines = await patiently(() =>
    cart.read!({ unsaid: ['重复'], timeout: PATIENCE, ...settings }),
  )
  if (!lines) return
  known.held = new Map(lines.map(([id, quantity]) => [String(id), Number(quantity) || 0]))
  known.whole = true
  known.told = Date.now()
}

function readAgain(cart: CartProfile) {
  const known = knownCart(cart)
  known.told = 0
  if (known.due || !cart.read) return
  known.due = true
  inTurn(() => {
    known.due = false
    return read(cart)
  }).catch(() => {})
}

/** Reads a cart once for all that a page shows of it: when it is shown, pulled down, after a sign-in. */
export function followCart(cart: () => CartProfile) {
  const { visible } = inject(openScreen)!
  const { listen } = useScreen()
  const again = () => visible.value && readAgain(cart())
  watch([visible, () => cart().name], () => knownCart(cart()).told || again(), { immediate: true })
  watch(moments, again)
  listen(pageEvents, 'pulled', again)
  listen(eventBus, 'zhuangtai', again)
  listen(eventBus, 'cartLines', again)
}

/** Lines were removed, or changed by their own numbers: wherever their goods are shown, the carts are read again. */
export function tellLines() {
  doubtCarts()
  eventBus.emit('cartLines')
  eventBus.emit('new-gwuchenum')
}

/**
 * Shows a new quantity at once and brings it to the cart, as a total: what follows from the present one
 * waits until that is known, and taps that come meanwhile go along.
 */
export function setCartQuantity(
  spec: CartSpec,
  to: Wanted,
  cart: CartProfile,
  { type, seen }: Omit<Wish, 'to'> = {},
) {
  const { wishes } = knownCart(cart)
  const id = idOf(spec, cart)
  wishes.set(id, [...(wishes.get(id) ?? []), { to, type, seen }])
  // The user sees it first: to send it takes a slow phone as long as a frame lasts.
  const drawn = afterPaint(() => {})
  const sent = inTurn(() => drawn.then(() => bring(spec, cart)))
  changes = sent.catch(() => {})
  return sent
}

/** One more, from a button that doesn't show how many there are: after a lost answer it is the same piece. */
export function addPiece(spec: CartSpec, cart: CartProfile) {
  const asked = knownCart(cart).unanswered.get(idOf(spec, cart))
  return setCartQuantity(spec, held => (asked ? Math.max(held, asked) : held + 1), cart)
}

async function bring(spec: CartSpec, cart: CartProfile) {
  const known = knownCart(cart)
  const id = idOf(spec, cart)
  const wishes = () => known.wishes.get(id) ?? []
  let taken = wishes()
  // They went along with an earlier one.
  if (!taken.length) return
  let held: number | undefined
  let asked: number | undefined
  try {
    if (cart.read && Date.now() - known.told > RECENT)
      await read(cart, { refused: false }).catch(problem => {
        if (isUnanswered(problem)) throw problem
      })
    taken = wishes()
    known.unanswered.delete(id)
    held = heldOf(spec, cart)
    const wanted = quantityOf(spec, cart)
    const typed = taken.at(-1)!.type
    if (wanted === held && !typed) return
    if (isOverwritten(taken, held) && !(await mayOverwrite(spec, held, wanted))) return
    do {
      // Beyond the stock only one step is tried: its refusal leaves all that can be had.
      asked = Math.min(wanted, Math.max(spec.buhuo ?? wanted, held + 1))
      await send(spec, { num: asked, type: typed ?? (asked > held ? 2 : 1) }, cart)
      held = asked
      doubtCarts(known)
      cart.announce(spec.cphtid)
    } while (held < wanted)
  } catch (problem) {
    if (asked !== undefined && isUnanswered(problem)) known.unanswered.set(id, asked)
    // Whoever shows the cart looks what has become of it.
    cart.announce(spec.cphtid)
    readAgain(cart)
    throw problem
  } finally {
    if (held !== undefined) known.held.set(id, held)
    known.wishes.set(id, wishes().slice(taken.length))
  }
}

/** Whether somebody has typed over a quantity that was no longer the cart's. */
function isOverwritten(wishes: Wish[], held: number) {
  let num = held
  return wishes.some(({ to, seen = num }) => {
    const isOther = seen !== num
    num = typeof to === 'number' ? to : to(num)
    return isOther
  })
}
const mayOverwrite = (spec: CartSpec, held: number, wanted: number) =>
  confirm(`${nameOf(spec)}在别的手机上已改为 ${held} 份，仍改为 ${wanted} 份吗？`)

async function send(spec: CartSpec, change: object, cart: CartProfile) {
  const { id = 'cphtid', path, send, fields } = cart
  const goods = { [id]: (spec as Record<string, unknown>)[id] }
  const settings = { send, success: succeeded, unsaid: ['重复操作'], timeout: PATIENCE }
  const post = (more: CallSettings) =>
    patiently(() =>
      storeService.post(path, { ...goods, ...change, ...fields }, { ...settings, ...more }),
    )
  await post({ offline: false }).catch(problem => {
    if (!isUnanswered(problem)) throw problem
    // It may have arrived. Being a total, it can be sent again.
    return post({})
  })
}

/** Some replies carry their outcome in `result`. */
const succeeded = (reply: Reply) => Number(Object.assign(reply, reply.result).code) === 200

/** What a typed quantity counts as, and what the user is told about it. */
export function typedQuantity(text: string, stock: number, name = '商品') {
  const typed = Number(text)
  if (!(typed >= 1)) return { num: 1, problem: '商品数量不能小于1' }
  const num = Math.trunc(typed)
  if (text.includes('.')) return { num, problem: '商品数量不能输入小数' }
  return num > (stock ?? num) ? { num: 1, problem: `${name}剩余库存不足` } : { num, problem: '' }
}
