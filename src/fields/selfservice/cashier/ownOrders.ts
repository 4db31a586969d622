import { shallowRef } from 'vue'
import { nightDay } from '@/common/period'
import { setStored, storedList } from '@/common/storage'
import { session } from '@/state/session'

/** What this device keeps of an order that was at its till: those of other tills may be in use there. */
interface OwnOrder {
  /** 0 where the next one has yet to come: nobody goes on with the last, also after a restart. */
  id: number
  store: string
  /** Who has served it last, and on which day. */
  ccno?: string
  day: string
  /** Goods wait on it, or may; it was empty when it was last seen; or it is over: paid, or deleted. */
  state: 'waiting' | 'empty' | 'over'
}

const KEY = 'shoukuandan'
const MOST = 50
const changes = shallowRef(0)
const all = () => {
  // Screens follow.
  void changes.value
  return storedList<OwnOrder>(KEY)
}
function keep(orders: OwnOrder[]) {
  setStored(KEY, orders.slice(0, MOST))
  changes.value++
}

/** The orders of this device, the one at its till first, as the till of one store sees them. */
export function ownOrders(storeId: string | number) {
  const store = String(storeId)
  const server = () => ({ ccno: session.info.ccno, day: nightDay() })
  const isOf = (id: number) => (own: OwnOrder) => own.id === id
  const open = (id: number) => all().find(own => own.id === id && own.state !== 'over')
  const change = (id: number, more: Partial<OwnOrder>) =>
    keep(all().map(own => (own.id === id ? { ...own, ...more } : own)))
  /** What is over stays so: a reading may come late. */
  const noteGoods = (id: number, hasGoods: boolean) =>
    open(id) && change(id, { state: hasGoods ? 'waiting' : 'empty' })
  return {
    /** What was at the till last, in whichever store. */
    last: () => all().find(({ id }) => id),
    /** What was at this store's till last, unless it is over: what is parked for others doesn't take its place. */
    lastHere() {
      const last = all().find(own => own.store === store)
      return last && open(last.id)
    },
    of: (id: number) => all().find(isOf(id)),
    /** It comes to the till in place of the last one here: nobody comes back for what is empty or over. */
    putFirst(id: number, state: OwnOrder['state']) {
      const stays = (own: OwnOrder) => own.state === 'waiting' || own.store !== store
      const others = all().filter(own => (!id || own.id !== id) && stays(own))
      keep([open(id) ?? { id, store, state, ...server() }, ...others])
    },
    /** Before goods are sent: without an answer nobody knows whether they stand on it. */
    markWaiting(id: number) {
      if (all().some(isOf(id))) return noteGoods(id, true)
      const [atTill, ...others] = all()
      const own: OwnOrder = { id, store, state: 'waiting', ...server() }
      keep(atTill ? [atTill, own, ...others] : [own])
    },
    noteGoods,
    markOver: (id: number) => change(id, { state: 'over' }),
    served: (id: number) => change(id, server()),
    /** Another cashier served it, or it was another day. Right after a login nobody may be known yet. */
    isOfOthers(id: number) {
      const own = open(id)
      if (!own) return false
      const { ccno, day } = server()
      return own.day !== day || Boolean(own.ccno && own.ccno !== ccno)
    },
    forget: (id: number) => keep(all().filter(own => own.id !== id)),
    waiting: () => new Set(all().flatMap(({ id, state }) => (state === 'waiting' ? [id] : []))),
  }
}
