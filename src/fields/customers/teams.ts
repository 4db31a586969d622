import { patiently } from '@/common/patiently'
import { type CallSettings, reportCalls } from '@/common/requests'

/** Teams that win merchants for the platform. */
export interface RecruitmentTeam {
  tdid: number
  tdname: string
  tdryshu: number
  stataname: string
  list?: TeamMember[] | null
}

export interface TeamMember {
  /** The member's record in the team. */
  n000149id: number
  ryname: string
  rydh: string
  sqName: string
  /** The bank that pays out to the member; empty while there is no card. */
  bankName?: string | null
  bankNo?: string | null
  bankSkr?: string | null
  banklhno?: string | null
}

interface TeamAttribute {
  id: number
  text: string
}

/** A person who can join a team. */
export interface TeamCandidate {
  n112: number
  n15137id: number
  ryname: string
  rydh?: string
}

/** A member who answers for those who join after. */
export interface TeamAuthoriser {
  n000149id: number
  ryname: string
}

export const attributeLooks: Record<string, 'success' | 'primary' | 'warning' | 'default'> = {
  正式: 'success',
  预备: 'primary',
  申请: 'warning',
  取消: 'default',
}

/** Two lists whose positions correspond. */
const joined = (people: readonly TeamCandidate[]) => ({
  n112: people.map(({ n112 }) => n112).join(),
  n15137: people.map(({ n15137id }) => n15137id).join(),
})

/** The list says by itself that it was refused. */
export async function loadTeams(settings: CallSettings = { refused: false }) {
  const { data } = await reportCalls.post<{
    data1?: RecruitmentTeam[] | null
    data2?: TeamAttribute[] | null
  } | null>('/zhaoshang/tongji', {}, settings)
  return { teams: data?.data1 ?? [], attributes: data?.data2 ?? [] }
}

export async function findPeople(keys: string) {
  const { data } = await reportCalls.post<TeamCandidate[] | null>('zhaoshang/listrenyuan', {
    keys,
    type: '',
  })
  return data ?? []
}

export async function authorisersOf({ tdid }: RecruitmentTeam) {
  const asked = { n112: '', n15137: '', tdid }
  const ask = () =>
    reportCalls.post<TeamAuthoriser[] | null>('/zhaoshang/listShouQuanRenList', asked)
  return (await patiently(ask)).data ?? []
}

export const formTeam = (people: readonly TeamCandidate[]) =>
  reportCalls.post(
    '/zhaoshang/addTuandui',
    { ...joined(people), tdid: '' },
    { once: people.map(({ ryname }) => `${ryname}的团队`) },
  )

/** The service spells the authoriser's key with a zero more than its own replies. */
export const addToTeam = (people: readonly TeamCandidate[], by: TeamAuthoriser) =>
  reportCalls.post(
    '/zhaoshang/addTuanduiren',
    { ...joined(people), n0000149id: by.n000149id },
    { once: people.map(({ ryname }) => `添加${ryname}`) },
  )

export const giveAttribute = ({ tdid }: RecruitmentTeam, { id }: TeamAttribute) =>
  reportCalls.post('/zhaoshang/updateTuanduishuxing', { n0000148: tdid, type: id })

export interface BankCard {
  xingming: string
  yinhangkahao: string
  kaihuhang: string
  yinlianhao: string
}

export const cardOf = ({ bankSkr, bankNo, bankName, banklhno }: TeamMember): BankCard => ({
  xingming: bankSkr ?? '',
  yinhangkahao: bankNo ?? '',
  kaihuhang: bankName ?? '',
  yinlianhao: banklhno ?? '',
})

export const cardChecks = [
  ({ xingming }: BankCard) => !xingming && '请先填写姓名',
  ({ yinhangkahao }: BankCard) => (!yinhangkahao || yinhangkahao === '0') && '请先填写银行卡号',
  ({ kaihuhang }: BankCard) => !kaihuhang && '请先填写开户行',
  ({ yinlianhao }: BankCard) => !yinlianhao && '请先填写银联号',
]

export const saveCard = ({ n000149id }: TeamMember, card: BankCard) =>
  reportCalls.post('/zhaoshang/updateTuanduiBank', {
    bankName: card.kaihuhang,
    bankNo: card.yinhangkahao,
    bankSkr: card.xingming,
    banklhno: card.yinlianhao,
    n000149id,
    n15137id: '',
  })
