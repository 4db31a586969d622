import { confirm } from '@/common/feedback'
import { forWarning, patiently } from '@/common/patiently'
import { type CallSettings, inPassing } from '@/common/requests'
import { spaced } from '@/common/spaced'
import { session } from '@/state/session'
import { allBelow } from './companies'
import { memberCalls } from './memberCalls'

type Id = string | number

/** A business type with its roles below, or one of these. */
export interface RoleNode {
  id: Id
  name: string
  /** The same, told apart from others where no type stands above it. */
  shown: string
  /** The business type of a role; a type has none. */
  fujiId?: Id
  isRole: boolean
  children: RoleNode[]
}

interface BusinessType {
  id: Id
  name: string
  roleList?: { c1: Id; roleName: string; dictId: Id }[] | null
}
export async function rolesByType(settings?: CallSettings): Promise<RoleNode[]> {
  const { data } = await memberCalls.post<{ dictVoList?: BusinessType[] | null } | null>(
    'role/tree',
    undefined,
    settings,
  )
  return (data?.dictVoList ?? []).map(({ id, name, roleList }) => ({
    // Types and roles number on their own.
    id: `type-${id}`,
    name,
    shown: name,
    fujiId: id,
    isRole: false,
    children: (roleList ?? []).map(({ c1, roleName, dictId }) => ({
      id: c1,
      name: roleName,
      shown: roleName,
      fujiId: dictId,
      isRole: true,
      children: [],
    })),
  }))
}

export async function allRoles(): Promise<RoleNode[]> {
  const path = 'role/disablegrouping'
  const { data } = await memberCalls.post<{ roleId: Id; roleName: string }[] | null>(path)
  const told = await toldByType(data ?? [])
  return (data ?? []).map(({ roleId, roleName }, place) => ({
    id: roleId,
    name: roleName,
    shown: told[place]!.roleName,
    isRole: true,
    children: [],
  }))
}

/** As the lists name a role that leads to no business type; a group's may lack its number. */
export interface NamedRole {
  roleId?: Id
  roleName?: string
}
const isTwice = (names: readonly unknown[], name: unknown) =>
  names.indexOf(name) !== names.lastIndexOf(name)
/**
 * Several business types may have a role of one name: those are told apart by their type, also where only one of
 * them is listed.
 */
export function toldByTypes<Role extends NamedRole>(
  roles: readonly Role[],
  types: readonly RoleNode[],
): Role[] {
  const listed = roles.map(({ roleName }) => roleName)
  const known = types.flatMap(({ children }) => children.map(({ name }) => name))
  const typeOf = ({ roleId }: NamedRole) =>
    types.find(({ children }) => children.some(({ id }) => String(id) === String(roleId)))
  return roles.map(role => {
    const { roleId, roleName } = role
    if (!isTwice(listed, roleName) && !isTwice(known, roleName)) return role
    return {
      ...role,
      roleName: spaced(roleName, typeOf(role)?.name ?? (roleId && `编号 ${roleId}`)),
    }
  })
}
/** The same for a list that holds all that could be taken for one another: mostly nothing need be asked. */
export async function toldByType<Role extends NamedRole>(roles: readonly Role[]) {
  const names = roles.map(({ roleName }) => roleName)
  if (!names.some(name => isTwice(names, name))) return [...roles]
  return toldByTypes(roles, await patiently(() => rolesByType(inPassing)).catch(() => []))
}

async function rolesOf(path: string, asked: Record<string, unknown>) {
  interface Role extends NamedRole {
    status?: Id
    children?: Role[] | null
  }
  return allBelow((await memberCalls.post<Role[] | null>(path, asked)).data ?? [])
}
/** Which of these the user has: the rights that it loses are lost to them, too. */
async function ownRoleAmong(roles: readonly NamedRole[]) {
  const held = await rolesOf('member/role/list', { ccno: session.info.ccno })
  const isSame = (one: NamedRole, other: NamedRole) =>
    one.roleId && other.roleId
      ? String(one.roleId) === String(other.roleId)
      : one.roleName === other.roleName
  return held.find(one => Number(one.status) === 2 && roles.some(role => isSame(one, role)))
    ?.roleName
}
/** What a question adds where one of the user's own roles goes. */
export const ownRoleLoss = async (role: NamedRole) =>
  (await forWarning(() => ownRoleAmong([role]), `您自己是否也是“${role.roleName}”`))
    ? `您自己也是“${role.roleName}”，去掉的权限自己可能无法恢复。`
    : ''
/** The same where a permission group goes. */
export async function ownGroupLoss(groupId: Id) {
  const read = async () => ownRoleAmong(await rolesOf('group/qljs', { zid: groupId }))
  const own = await forWarning(read, '您自己的角色是否用这个权限组')
  return own ? `您自己的角色“${own}”用这个权限组，去掉的权限自己可能无法恢复。` : ''
}
/** Whoever takes all rights away may be taking their own: one question says both. */
export async function mayTakeRights(all: string | false, own: string | false) {
  const lost = [all, own].filter(Boolean).join('\n')
  return !lost || confirm(`${lost}\n是否继续？`)
}
