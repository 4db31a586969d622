import { toldApart } from '@/common/toldApart'

type Id = string | number

/** Who may have to bear the cost of a case, in the order in which they are shown. */
const posts: Record<string, number> = {
  配送: 1629,
  分拣: 1628,
  投框: 1922,
  商户: 20017,
  公司人员: 20018,
  公司: 20019,
}
/** They are charged as a whole. */
const WHOLE = -1
const wholes = ['商户', '公司']

export interface PostPerson {
  gw: string
  name: string
  ccno: Id
}

/** What one post bears of a case. */
export interface Share {
  gw: string
  people: { name: string; ccno: Id }[]
  /** The chosen person. */
  value: Id
  /** Yuan as typed; empty for nothing. */
  fakuan: string
}

/** All posts: first those for which the service names people, who come with the first of them chosen. */
export function sharesOf(people: PostPerson[]): Share[] {
  const named = [...new Set(people.map(({ gw }) => gw))].map(gw => {
    const own = toldApart(
      people.filter(person => person.gw === gw),
      'name',
      'ccno',
    )
    return { gw, people: own, value: own[0]!.ccno, fakuan: '' }
  })
  const others = Object.keys(posts).filter(gw => named.every(share => share.gw !== gw))
  return [
    ...named,
    ...others.map(gw => {
      const whole = wholes.includes(gw)
      return {
        gw,
        people: whole ? [{ name: gw, ccno: WHOLE }] : [],
        value: whole ? WHOLE : '',
        fakuan: '',
      }
    }),
  ]
}

/** The chosen one; nobody once the service names others. */
export const personOf = ({ people, value }: Share) => people.find(({ ccno }) => ccno === value)
export const lacksPerson = (share: Share) =>
  share.fakuan !== '' && share.people.length > 0 && !personOf(share)

/** The party whose cost the company's staff bear. */
export const COMPANY_STAFF = 1862
export const staffShare = (shares: Share[]) => shares.find(({ gw }) => gw === '公司人员')

export const isAmount = (text: Id) => /^\d+(\.\d{1,2})?$/.test(String(text))

/** The shares that bear something, as the three lists in which they travel. */
export function chargedLists(shares: Share[]) {
  const charged = shares.filter(({ fakuan }) => fakuan !== '')
  return {
    posts: charged.map(({ gw }) => posts[gw] ?? gw).join(),
    people: charged.map(share => personOf(share)?.ccno ?? '').join(),
    amounts: charged.map(({ fakuan }) => fakuan).join(),
  }
}
