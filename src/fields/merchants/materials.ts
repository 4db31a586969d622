import { baseImgUrl } from '@/common/config'
import { REPEATED, storeCalls } from '@/common/requests'

/** What recruiters hand to merchants: documents, posters and videos. */
export const DOCUMENTS = 39514
export const POSTERS = 39515

interface MaterialType {
  typeId: number
  typeName: string
  num: number
}
export interface Material {
  id?: number
  name: string
  path: string
}

export const startTypes: MaterialType[] = [
  { typeId: DOCUMENTS, typeName: '文档', num: 0 },
  { typeId: POSTERS, typeName: '海报', num: 0 },
  { typeId: 39516, typeName: '视频', num: 0 },
]

const quiet = { unsaid: REPEATED }
export async function materialTypes(keyword = '') {
  const { data } = await storeCalls.get<MaterialType[] | null>(
    '/merchant/promotionInformationType',
    { keyword },
    quiet,
  )
  return data?.length ? data : startTypes
}
export async function materials(typeId: number, keyword = '') {
  const { data } = await storeCalls.get<Material[] | null>(
    '/merchant/promotionInformationList',
    { typeId, keyword },
    quiet,
  )
  return data ?? []
}

export const addressOf = ({ path }: Material) => baseImgUrl + String(path ?? '').replace(/^\//, '')
/** Behind the last point. */
const extensionOf = ({ path }: Material) => String(path ?? '').replace(/.*\./, '')
export const fileName = (material: Material) => `${material.name}.${extensionOf(material)}`
