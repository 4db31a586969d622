import { patiently } from '@/common/patiently'
import { isSelf, session } from '@/state/session'
import { memberCalls } from './memberCalls'

type Id = string | number

/** A business type with its roles below, or one of these. */
export interface RoleNode {
  id: Id
  name: string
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
export async function rolesByType(): Promise<RoleNode[]> {
  const { data } = await memberCalls.post<{ dictVoList?: BusinessType[] | null } | null>(
    'role/tree',
  )
  return (data?.dictVoList ?? []).map(({ id, name, roleList }) => ({
    // Types and roles number on their own.
    id: `type-${id}`,
    name,
    fujiId: id,
    isRole: false,
    children: (roleList ?? []).map(({ c1, roleName, dictId }) => ({
      id: c1,
      name: roleName,
      fujiId: dictId,
      isRole: true,
      children: [],
    })),
  }))
}

export async function allRoles(): Promise<RoleNode[]> {
  const path = 'role/disablegrouping'
  const { data } = await memberCalls.post<{ roleId: Id; roleName: string }[] | null>(path)
  return (data ?? []).map(({ roleId, roleName }) => ({
    id: roleId,
    name: roleName,
    isRole: true,
    children: [],
  }))
}

/**
 * Whether the user has it: the rights that it loses are lost to them, too. Whoever may not see its members still
 * gives it rights.
 */
export async function isOwnRole(roleId: Id) {
  const asked = { roleId, keyword: session.info.phone ?? '' }
  const ask = () =>
    memberCalls.post<{ ccno?: string }[] | null>('role/member/list', asked, {
      refused: false,
      offline: false,
    })
  const { data } = await patiently(ask).catch(() => ({ data: null }))
  return (data ?? []).some(({ ccno }) => isSelf(ccno))
}
