import { memberCalls } from './memberCalls'

type Id = string | number

/** A named bundle of functions. */
interface PermissionGroup {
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
  children?: SentFunction[] | null
}
/** Groups that have functions already name their fields in another way. */
const named = ({ functionId, functionName, children, ...rest }: SentFunction): GroupFunction => ({
  ...rest,
  id: functionId ?? rest.id!,
  name: functionName ?? rest.name ?? '',
  children: (children ?? []).map(named),
})
/** Without an answer nothing is held: saved like that, the group would lose all. */
export async function groupFunctions(groupId: Id) {
  const { data } = await memberCalls.post<[unknown, SentFunction[] | null]>(
    'group/list',
    { groupId },
    { needsData: true },
  )
  return (data[1] ?? []).map(named)
}

/** Names as the service accepts them. */
export const groupNameProblem = (name: string) =>
  (name.length < 2 || name.length > 16) && '名称应为2到16个字'
