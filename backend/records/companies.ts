import { type Platform, refuse } from '../platform'

export interface Company {
  qyId: number
  name: string
  tradeId: number
  socialCode: string
  businessLicense: string
  /** The member number of whoever is in charge. */
  cjrId: string
  /** What they have called themselves in founding it. */
  cjr?: string
  /** 101: whoever wants to join waits for a review. */
  sfSh: 100 | 101
}
/** A department, below the company (-1) or another one. */
export interface Unit {
  id: number
  companyId: number
  parentId: number
  level: number
  name: string
  managerCcno: string
  /** Who looks after the department's stores. */
  storeHead?: number
}
/** Somebody's place in a company, or in one of its departments. */
export interface Membership {
  organizeMemberId: number
  companyId: number
  unitId: number
  ccno: string
  applyId: number
}
export interface Application {
  applyId: number
  companyId: number
  unitId: number
  ccno: string
  state: 0 | 1 | 2
}
export interface Binding {
  companyId: number
  unitId: number
  /** 1 a store, 2 a merchant. */
  type: 1 | 2
  id: number
}

function makeCompanies(platform: Platform) {
  const code = (account: Parameters<Platform['member']>[0]) => platform.member(account).ccno
  const company = (
    qyId: number,
    name: string,
    tradeId: number,
    head: Parameters<Platform['member']>[0],
  ): Company => ({
    qyId,
    name,
    tradeId,
    cjrId: code(head),
    socialCode: `91430100MA4${qyId}X7P2K`,
    businessLicense: '📜',
    sfSh: 101,
  })
  const unit = (id: number, companyId: number, name: string, parentId = -1): Unit => ({
    id,
    companyId,
    parentId,
    name,
    managerCcno: '',
    level: parentId === -1 ? 1 : 2,
  })

  let last = 700
  const records = {
    companies: [
      company(401, '邻鲜供应链有限公司', 1, 'manager'),
      company(402, '河畔自助店管理公司', 5, 'manager'),
      company(403, '青禾农业合作社', 1, 'supplier'),
    ],
    units: [
      unit(501, 401, '运营部'),
      unit(502, 401, '仓配部'),
      unit(503, 401, '客服部'),
      unit(504, 401, '河畔组', 501),
      unit(511, 403, '采收部'),
    ],
    memberships: [] as Membership[],
    applications: [] as Application[],
    bindings: [
      { companyId: 401, unitId: 501, type: 1, id: 6001 },
      { companyId: 401, unitId: 501, type: 2, id: 2001 },
    ] as Binding[],

    company: (id: unknown) =>
      records.companies.find(({ qyId }) => qyId === Number(id)) ?? refuse('没有这个企业'),
    unit: (id: unknown) =>
      records.units.find(one => one.id === Number(id)) ?? refuse('没有这个部门'),
    person: (ccno: unknown) =>
      platform.members.find(member => member.ccno === ccno) ?? refuse('没有这个会员'),
    nextId: () => ++last,

    /** Puts somebody into a company; once there, into another department. */
    join(companyId: number, unitId: number, ccno: string, applyId = 0) {
      records.person(ccno)
      const isThere = records.memberships.some(
        one => one.companyId === companyId && one.unitId === unitId && one.ccno === ccno,
      )
      if (isThere) refuse('该人员已是成员')
      records.memberships.push({
        companyId,
        unitId,
        ccno,
        applyId,
        organizeMemberId: records.nextId(),
      })
    },
  }
  records.join(401, 501, code('sales'))
  records.join(401, 503, code('service'))
  records.join(401, 502, code('warehouse'))
  records.join(401, 502, code('driver'))
  records.join(401, 504, code('store'))
  for (const [place, account] of (['restaurant', 'member', 'supplier'] as const).entries())
    records.applications.push({
      applyId: 801 + place,
      companyId: 401,
      unitId: 501,
      ccno: code(account),
      state: place === 2 ? 2 : 0,
    })
  return records
}

/** Companies with their departments, who belongs to them, and what they look after. */
export const companiesOf = (platform: Platform) => platform.keep(makeCompanies)
