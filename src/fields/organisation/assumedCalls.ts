import { assumed, memberService, reportService } from '@/common/assumedServices'
import { spaced } from '@/common/spaced'
import { memberCalls as members } from './memberCalls'

const memberCalls = assumed(members)

/*
 * Calls whose real addresses nobody has named yet: enter them here. What they send and answer follows
 * from the screens.
 */

/** A node of the menu that all rights build on. */
export interface FunctionNode {
  id: string | number
  name: string
  component?: string | null
  iconName?: string | null
  /** An event's path, written with ":". */
  code?: string | null
  /** What kind of node it is. */
  type?: string | number | null
  children?: FunctionNode[] | null
}
export type NodeFields = Record<string, string | undefined>

export const functionCalls = {
  tree: () => memberCalls.post<FunctionNode[] | null>('function/tree'),
  add: ({ id: parentId, name }: FunctionNode, fields: NodeFields, type: FunctionNode['type']) =>
    memberCalls.post(
      'function/add',
      { parentId, type, ...fields },
      { once: spaced(name, fields.label) },
    ),
  update: ({ id }: FunctionNode, fields: NodeFields) =>
    memberCalls.post('function/update', { id, ...fields }),
  remove: ({ id }: FunctionNode) => memberCalls.post('function/delete', { id }),
  /** Up or down among its siblings. */
  move: ({ id }: FunctionNode, step: -1 | 1) => memberCalls.post('function/sort', { id, step }),
}

export interface ReportPerson {
  peopleId: string | number
  peopleName: string
}
export interface ReportItem {
  dlId: string | number
  dlName: string
}
export interface GoodsClass {
  dlId: string | number
  dlname: string
}
export const reportRights = {
  people: () => memberCalls.get<ReportPerson[] | null>('reportpower/people'),
  items: (peopleId: string | number) =>
    memberCalls.get<ReportItem[] | null>('reportpower/items', { peopleId }),
  classes: (keyword: string, pageNum: number, pageSize: number) =>
    memberCalls.get<GoodsClass[] | null>('reportpower/classes', { keyword, pageNum, pageSize }),
  /** Without a rebate, one that is set already stays. */
  add: (phone: string, dlIds: string, rebate?: string) =>
    memberCalls.post('reportpower/add', { phone, dlIds, rebate }),
  /** One item, or the person with all of them. */
  remove: (peopleId: string | number, dlId?: string | number) =>
    memberCalls.post('reportpower/delete', { peopleId, dlId }),
}

type Id = string | number

/** What the pages of companies do beyond the calls that are named. */
export const companyCalls = {
  rename: (organizeId: Id, name: string) =>
    memberCalls.post('organize/updateName', { organizeId, name }),
  move: (organizeId: Id, parentId: Id) =>
    memberCalls.post('organize/move', { organizeId, parentId }),
  removeMembers: (organizeMemberIds: string) =>
    memberCalls.post('organize/memberDelete', { organizeMemberIds }),
  setHead: (organizeId: Id, organizeMemberId: Id) =>
    memberCalls.post('organize/setManager', { organizeId, organizeMemberId }),
  setStoreHead: (organizeId: Id, organizeMemberId: Id) =>
    memberCalls.post('organize/setStoreManager', { organizeId, organizeMemberId }),
}

/** What an invitation leads to, and the answer to it. Whoever follows one may have to sign in first. */
export const invitationCalls = {
  company: (companyId: string) =>
    memberService.get<{ companyId: Id; companyName: string } | null>('applymember/company', {
      companyId,
    }),
  apply: (companyId: string, organizeId: string) =>
    memberService.post('applymember/apply', { companyId, organizeId }),
}

/** What the report service takes for a leader's decision. */
export const APPROVE = 1
export const REJECT = 2

/** The tasks of a store on a day that is over, pool by pool. */
export const finishedTasks = (asked: Record<string, string | undefined>) =>
  reportService.post<FinishedPool[] | null>('/storemanager/getstorefinishtask', asked)
export interface FinishedPool {
  taskPoolId: Id
  taskPoolName?: string
  completedTask?: Id
  totalTask?: Id
}
