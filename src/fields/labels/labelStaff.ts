import { patiently } from '@/common/patiently'
import { server, storeCalls } from '@/common/requests'

/** Sub-classes of one small class. */
export interface SubClassGroup {
  xl: string
  zlList: SubClass[] | null
}
export interface SubClass {
  zlId: number
  zlName?: string
}

/** Somebody who prints labels, and for which goods. */
export interface LabelAssigneeEntry {
  ryId: number
  ryName?: string
  xlList: SubClassGroup[] | null
}

export type Kind = 'supplier' | 'staff'

const NEW = '新增品类'

/** Each once, in their order, as numbers: not all calls write them so. */
export const idsIn = (groups: readonly SubClassGroup[] | null | undefined) => [
  ...new Set(
    (groups ?? []).flatMap(({ zlList }) => (zlList ?? []).map(({ zlId }) => Number(zlId))),
  ),
]

/** What is ticked gathers in a group of its own, at the head. */
export function ticked(groups: readonly SubClassGroup[], one: SubClass): SubClassGroup[] {
  const [first, ...others] = groups
  if (first?.xl !== NEW) return [{ xl: NEW, zlList: [one] }, ...groups]
  return [{ xl: NEW, zlList: [...(first.zlList ?? []), one] }, ...others]
}

export const unticked = (groups: readonly SubClassGroup[], id: number): SubClassGroup[] =>
  groups
    .map(({ xl, zlList }) => ({
      xl,
      zlList: (zlList ?? []).filter(({ zlId }) => Number(zlId) !== Number(id)),
    }))
    .filter(({ zlList }) => zlList.length)

/**
 * What somebody prints labels for by now. Without it nothing can be saved: all of it is replaced. Whoever had
 * some has not lost them because an answer is empty (`rows`); only who had none may get an answer without data.
 */
export async function subClassesOf(ryId: number, needsData: boolean | 'rows' = true) {
  const path = '/directPrintingMerchants/selectZlByRy'
  const ask = () => storeCalls.post<SubClassGroup[] | null>(path, { ryId }, { needsData })
  return (await patiently(ask)).data ?? []
}
export const hasSome = ({ xlList }: Pick<LabelAssigneeEntry, 'xlList'>) => idsIn(xlList).length > 0

/** Replaces all that somebody prints labels for. Only one of the two ids names them. */
export const savePermissions = (kind: Kind, id: number, zl: readonly number[] | string) =>
  server({
    url: 'directPrintingMerchants/savePersonnelPermissions',
    data: {
      shId: kind === 'supplier' ? id : -1,
      ryid: kind === 'staff' ? id : -1,
      zl: String(zl),
    },
  })
