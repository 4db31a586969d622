import { computed, ref } from 'vue'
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

/** The tab that shows a type stays with it: its place may change when the types are read again. */
export function useTypeTab(types: { value: readonly MaterialType[] }) {
  const typeId = ref(DOCUMENTS)
  const tab = computed({
    get: () =>
      Math.max(
        0,
        types.value.findIndex(one => Number(one.typeId) === typeId.value),
      ),
    set(place) {
      typeId.value = Number(types.value[place]?.typeId ?? DOCUMENTS)
    },
  })
  return { typeId, tab }
}

const quiet = { unsaid: REPEATED }
export async function materialTypes(keyword = '') {
  const { data } = await storeCalls.get<MaterialType[] | null>(
    '/merchant/promotionInformationType',
    { keyword },
    quiet,
  )
  const found = data ?? []
  // A type without files has its tab, too: the first one is added there.
  const known = startTypes.map(
    start => found.find(({ typeId }) => Number(typeId) === start.typeId) ?? start,
  )
  return [...known, ...found.filter(one => !known.includes(one))]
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
