import { session } from '@/state/session'

type Id = string | number

/** Asks a list call of the shelf for one goods alone. */
export const oneGoods = (mcid: Id, shid: Id = session.shid) => ({
  pageNum: 1,
  pageSize: 10,
  state: '',
  changxian: 1,
  shid,
  date: '',
  keys: '',
  mcid,
})
