import { baseImgUrl } from '@/common/config'
import { patiently } from '@/common/patiently'
import { pictureAddress } from '@/common/pictureAddress'
import { CallError, type CallSettings } from '@/common/requests'
import { webLink } from '@/common/sharing'
import { spaced } from '@/common/spaced'
import { toldApart } from '@/common/toldApart'
import { session } from '@/state/session'
import { memberCalls } from './memberCalls'

type Id = string | number

export interface Company {
  qyId: Id
  name: string
  tradeName?: string | null
  socialCode?: string | null
  businessLicense?: string | null
  /** Who is in charge: their name and member number. */
  cjr?: string | null
  cjrId?: string | null
  /** 101: joining needs a review, 100: it doesn't. */
  sfSh?: Id | null
}
export const companySummary = async (settings?: CallSettings) =>
  (await memberCalls.post<Company[] | null>('company/selectCompanySummary', undefined, settings))
    .data ?? []

/** A department, or somebody who belongs there. */
export interface LevelRow {
  id: Id
  companyId: Id
  name: string
  level?: Id | null
  img?: string | null
}
export const portrait = (img?: string | null) =>
  img ? pictureAddress(img) : `${baseImgUrl}/avatar/default.png`
export const COMPANY_HEAD = '企业负责人'
export const isPerson = ({ level, img }: LevelRow) =>
  !level || Boolean(img) || [COMPANY_HEAD, '部门负责人'].includes(String(level))

export interface MemberDetail {
  name?: string
  tel?: string
  img?: string
}
export const memberInfo = async (organizeMemberId: Id) =>
  (await memberCalls.get<MemberDetail[] | null>('organize/memberInfo', { organizeMemberId }))
    .data?.[0] ?? {}

/** Members of one name beside each other get their phone numbers, so that the right one is moved or removed. */
function withPhones<Row extends { name: string }>(
  rows: readonly Row[],
  memberOf: (row: Row) => Id | null | undefined | false,
): Promise<Row[]> {
  const members = rows.filter(memberOf)
  async function named(row: Row) {
    const member = memberOf(row)
    if (!member || members.filter(({ name }) => name === row.name).length < 2) return row
    try {
      const { tel } = await memberInfo(member)
      return { ...row, name: spaced(row.name, tel) }
    } catch (problem) {
      if (problem instanceof CallError) return row
      throw problem
    }
  }
  return Promise.all(rows.map(named))
}

/** What stands directly below a company, or below one of its departments. */
export async function levelRows(company: Id, department: Id | undefined, keyword = '') {
  const [path, whose] =
    department === undefined
      ? ['selectLevelOne', { companyId: company }]
      : ['selectLevelMore', { departmentId: department }]
  const asked = { ...whose, keyword }
  const ask = () => memberCalls.get<LevelRow[] | null>(`organize/${path}`, asked)
  const rows = (await patiently(ask)).data ?? []
  const isMember = (row: LevelRow) => isPerson(row) && row.level !== COMPANY_HEAD
  // A search finds those of all levels: somebody may belong to several departments.
  const units = await withPlaces(rows.filter(row => !isPerson(row)))
  const phoned = await withPhones(rows.filter(isMember), ({ id }) => id)
  const members = await withPlaces(phoned, 'organizeMemberId')
  return rows.map(row => {
    if (row.level === COMPANY_HEAD) return row
    return (isPerson(row) ? members : units).find(({ id }) => id === row.id)!
  })
}

/** A company's departments with their members. */
export interface MemberNode {
  id: Id
  name: string
  /** -1 for a department. */
  ccno: Id
  applyId?: Id | null
  organizeMemberId?: Id | null
  organizeId?: Id | null
  companyId?: Id
  children?: MemberNode[] | null
}
export const isDepartment = ({ ccno }: MemberNode) => Number(ccno) === -1
export const nodeIcon = (node: MemberNode) => (isDepartment(node) ? 'cluster-o' : 'user-o')
const withPhonesBelow = async (nodes: readonly MemberNode[]): Promise<MemberNode[]> =>
  Promise.all(
    (await withPhones(nodes, ({ organizeMemberId }) => organizeMemberId)).map(async node => ({
      ...node,
      children: await withPhonesBelow(node.children ?? []),
    })),
  )
async function plainTree() {
  const path = 'organize/membernottree'
  const ask = () => memberCalls.post<MemberNode[] | null>(path)
  return (await patiently(ask)).data ?? []
}
export const memberTree = async () => withPhonesBelow(await plainTree())

export const allBelow = <Node extends { children?: Node[] | null }>(
  nodes: readonly Node[],
): Node[] => nodes.flatMap(node => [node, ...allBelow(node.children ?? [])])

export interface OrgUnit {
  id: Id
  name: string
  companyId: Id
}
/** Departments of one name, as each branch has, or members get what they stand below. */
async function withPlaces<Row extends Pick<OrgUnit, 'id' | 'name'>>(
  rows: readonly Row[],
  key: 'organizeId' | 'organizeMemberId' = 'organizeId',
) {
  if (new Set(rows.map(({ name }) => name)).size === rows.length) return rows
  const nodes = allBelow(await plainTree().catch(() => []))
  const above = ({ id }: Row) =>
    nodes.find(({ children }) => children?.some(one => String(one[key]) === String(id)))
  return toldApart(rows, 'name', row => above(row)?.name ?? `编号 ${row.id}`)
}
/** All departments of a company. */
export async function companyUnits(companyId: Id) {
  const path = 'organize/selectNoTree'
  const ask = () => memberCalls.get<OrgUnit[] | null>(path, { companyId })
  return withPlaces((await patiently(ask)).data ?? [])
}

/** The parts of a tree of one company, where it names companies. */
export const ofCompany = (nodes: readonly MemberNode[], qyId: Id) =>
  nodes.filter(({ companyId }) => companyId == null || String(companyId) === String(qyId))

/** Puts members into a department. */
export const linkMembers = (members: readonly MemberNode[], organizeId: Id) => {
  const joined = (field: 'ccno' | 'applyId' | 'organizeMemberId') =>
    members.map(member => member[field] ?? '').join(',')
  return memberCalls.post('organize/memberadd', {
    ccno: joined('ccno'),
    applyId: joined('applyId'),
    organizeMemberId: joined('organizeMemberId'),
    organizeId,
  })
}

/** An invitation to a company, or to one of its departments. */
export interface Invitation {
  companyId: Id
  companyName: string
  organizeId?: Id | null
}
export const invitationLink = ({ companyId, organizeId }: Invitation) =>
  webLink('/pages/management/addcompany', {
    companyId,
    organizeId: organizeId ?? '',
    name: JSON.stringify(session.info.uname ?? ''),
  })

export interface JoinApplication {
  /** Some services call the same id `c1`. */
  applyId?: Id
  c1?: Id
  name: string
  /** 0 waits, 1 passed, 2 rejected. */
  state: Id
}
