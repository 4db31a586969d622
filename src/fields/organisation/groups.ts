import { toast } from '@/common/feedback'
import { CallError } from '@/common/requests'
import { toldApart } from '@/common/toldApart'
import { memberCalls } from './memberCalls'

type Id = string | number

/** A named bundle of functions. */
export interface PermissionGroup {
  id: Id
  name: string
  children?: PermissionGroup[] | null
}
export const groupTree = async () =>
  (await memberCalls.post<PermissionGroup[] | null>('group/tree')).data ?? []

/** A function with its tick in a group. */
export interface GroupFunction {
  id: Id
  name: string
  status?: Id
  children?: GroupFunction[] | null
}
interface SentFunction extends Partial<Omit<GroupFunction, 'children'>> {
  functionId?: Id
  functionName?: string
  component?: string | null
  code?: string | null
  children?: SentFunction[] | null
}
/**
 * Groups that have functions already name their fields in another way. Functions of one name beside each other get
 * what they open, so that the right one is ticked.
 */
function named(functions: readonly SentFunction[]): GroupFunction[] {
  const rows = functions.map(({ functionId, functionName, children, ...rest }) => ({
    ...rest,
    id: functionId ?? rest.id!,
    name: functionName ?? rest.name ?? '',
    children: named(children ?? []),
  }))
  return toldApart(rows, 'name', ({ code, component }) => code || component)
}
/** Without an answer nothing is held: saved like that, the group would lose all. */
export async function groupFunctions(groupId: Id) {
  const { data } = await memberCalls.post<[unknown, SentFunction[] | null]>(
    'group/list',
    { groupId },
    { needsData: true },
  )
  if (data[1]?.length) return named(data[1])
  throw new CallError('offline', 'group/list: the reply has no functions', undefined, () =>
    toast('服务没有给出结果，请稍后再试'),
  )
}

/** Names as the service accepts them. */
export const groupNameProblem = (name: string) =>
  (name.length < 2 || name.length > 16) && '名称应为2到16个字'
