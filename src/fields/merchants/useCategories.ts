import { ref } from 'vue'
import { masked } from '@/common/feedback'
import { patiently } from '@/common/patiently'
import { storeCalls } from '@/common/requests'
import { useLoad } from '@/components/useLoad'
import type { MerchantDetail, MerchantForm, Named } from './record'

/** Entries of one name stand for all of their ids. */
function named<Row>(rows: Row[], name: (row: Row) => string, id: (row: Row) => unknown): Named[] {
  const byName = new Map<string, unknown[]>()
  for (const row of rows) byName.set(name(row), [...(byName.get(name(row)) ?? []), id(row)])
  return [...byName].map(([text, ids]) => ({ name: text, ids: ids.join() }))
}

type Offered = (industryId: string | number) => boolean

/** Each is listed to choose from, and read again for a record, or another choice, that comes a moment later. */
async function industries(offered: Offered = () => true) {
  type Industry = { city_id: string | number; city_name: string }
  const { data } = await patiently(() =>
    storeCalls.post<Industry[] | null>('/merchant/base/industrylist'),
  )
  return named(
    (data ?? []).filter(({ city_id }) => offered(city_id)),
    row => row.city_name,
    row => row.city_id,
  )
}

async function bigTypes(hyid: string) {
  type BigType = { big_type_id: string | number; big_type_name: string }
  const { data } = await patiently(() =>
    storeCalls.post<BigType[] | null>('/merchant/base/big_type/list', { city_id: '', hyid }),
  )
  return named(
    data ?? [],
    row => row.big_type_name,
    row => row.big_type_id,
  )
}

async function smallTypes(big_type_id: string) {
  type SmallType = { small_type_id: string | number }
  const { data } = await patiently(() =>
    storeCalls.post<SmallType[] | null>('/merchant/base/small_type/list', { big_type_id }),
  )
  return (data ?? []).map(row => row.small_type_id).join()
}

/** A record may hold all ids of a name, or one of them. */
const holds = (id: unknown) => (entry: Named) =>
  entry.ids === String(id) || entry.ids.split(',').includes(String(id))

/** Industry, category and its small types: each choice empties at once what lies below it. */
export function useCategories(form: MerchantForm, offered?: Offered) {
  const industryList = useLoad(() => industries(offered), [])
  const categories = ref<Named[]>([])
  let asked = 0

  /** Whose categories are listed: what was typed before may have brought another industry back. */
  let listed = ''
  /** Lists what the chosen industry has to choose from. */
  async function listCategories() {
    const { ids = '' } = form.industry ?? {}
    if (categories.value.length && ids === listed) return
    const question = ++asked
    categories.value = []
    const found = ids ? await bigTypes(ids) : []
    if (question !== asked) return
    categories.value = found
    listed = ids
  }

  function chooseIndustry(industry: Named) {
    if (industry.ids === form.industry?.ids) return
    form.industry = industry
    form.category = undefined
    form.smallTypes = ''
    return listCategories()
  }

  /** A category counts once its small types are here: a record without them sells nothing. */
  async function chooseCategory(category: Named) {
    const question = ++asked
    form.category = undefined
    form.smallTypes = ''
    const found = await smallTypes(category.ids)
    if (question === asked) Object.assign(form, { category, smallTypes: found })
  }

  /** What a record holds stays as it is, also where the lists no longer name it. */
  async function chosenIn({ tradeId, bigCategoryId }: MerchantDetail) {
    if (!tradeId) return {}
    const known = (list: Named[], id: string | number): Named => ({
      name: list.find(holds(id))?.name ?? '已选择',
      ids: String(id),
    })
    const industry = known(await industries(), tradeId)
    const found = await bigTypes(industry.ids)
    if (!listed) {
      categories.value = found
      listed = industry.ids
    }
    const category = bigCategoryId ? known(found, bigCategoryId) : undefined
    return { industry, category, smallTypes: category ? await smallTypes(category.ids) : '' }
  }

  return {
    industries: industryList,
    categories,
    listCategories,
    chooseIndustry,
    chooseCategory: (category: Named) => masked('加载中', () => chooseCategory(category)),
    chosenIn,
  }
}
