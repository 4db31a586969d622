import { pictureAddress } from '@/common/pictureAddress'
import { storeCalls } from '@/common/requests'

/** What the platform knows of the signed-in account as a customer. */
const fields = [
  'dhhm',
  'dprid',
  'dzmc',
  'dzms',
  'htid',
  'jd',
  'khmc',
  'lxr',
  'rid',
  'sfz',
  'wd',
  'wjlj',
  'xxdz',
  'qu',
] as const
type CustomerInfo = Record<(typeof fields)[number], string | number>

/** The account's default shop; undefined for accounts without one. */
export async function ownShop() {
  const { data } = await storeCalls.post<{ htrid?: number } | null>('/web/myhome/profile/info')
  return data?.htrid || undefined
}

export async function loadOwnInfo(htid: number) {
  const { data: profile } = await storeCalls.post<Partial<CustomerInfo> | null>(
    '/web/myhome/profile/get',
    { htid },
  )
  // An empty form could be saved over what is there.
  if (!profile) return undefined
  return Object.fromEntries(fields.map(name => [name, profile[name] ?? ''])) as CustomerInfo
}

/** The door's photo is stored with its whole address, once; the form holds its name. */
export const photoName = (path: string | number) => String(path).replace(/^.*\/Corvid\//, '')

export const saveOwnInfo = (info: CustomerInfo) =>
  storeCalls.post('/web/myhome/profile/info/update', {
    ...info,
    wjlj: info.wjlj && pictureAddress(String(info.wjlj)),
  })
