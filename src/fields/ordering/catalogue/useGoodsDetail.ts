import { computed, ref, watch } from 'vue'
import { patiently } from '@/common/patiently'
import { storeService } from '@/common/requests'
import { useLoad } from '@/components/useLoad'
import { bySize, type GoodsSpec, type Mode, operatorOf } from '../goods'
import { activityOf } from './activities'

export interface GoodsDetailRecord {
  img: string
  productMainPictures?: string[] | null
  /** Where the pictures of hotel rooms are. */
  n15078EntityList?: { b30107: string }[] | null
  productDescriptionPictures?: string[] | null
  goodsList: GoodsSpec[]
  productPropertyEntityList?: { name: string; value: string }[]
  /** 1 for a favourite. */
  favorites: number
  shid: number
  /** Of a job: where it is, and what it looks like there. */
  latitude?: number | string
  longitude?: number | string
  companyEnvironment?: string[] | null
  shPhone: string
}

/**
 * The spec that a page opens with: of those in a campaign or asked for, the last; else the first. `asked`: no
 * campaign takes the place of the one that is asked for, nor of one that is in a campaign itself.
 */
export function preselected(specs: GoodsSpec[], cphtid?: string, asked = false) {
  const isInCampaign = (spec: GoodsSpec) => Boolean(activityOf(spec))
  const isAsked = (spec: GoodsSpec) => String(spec.cphtid) === cphtid
  const keeps = asked || specs.some(spec => isAsked(spec) && isInCampaign(spec))
  return specs.reduce(
    (found, spec, place) => ((!keeps && isInCampaign(spec)) || isAsked(spec) ? place : found),
    0,
  )
}

/** One goods with its specs in order, and the one that is chosen. */
export function useGoodsDetail(
  { mcid, cphtid }: { mcid?: string; cphtid?: string },
  mode: () => Mode,
  ready: Promise<unknown>,
  { order = bySize, asked = false } = {},
) {
  const chosen = ref(0)
  const goods = useLoad(async () => {
    await ready
    if (!mcid) return undefined
    const { result } = await patiently(() =>
      storeService.form('web/item', { mcid, ...operatorOf(mode()) }, { unsaid: ['重复操作'] }),
    )
    const record = result as GoodsDetailRecord | null
    if (!record?.goodsList?.length) return undefined
    const goodsList = record.goodsList
      // Not every size has a picture of its own.
      .map(spec => ({ ...spec, img: spec.img || record.img }))
      .sort(order)
    return { ...record, goodsList }
  }, undefined)
  watch(mode, () => goods.reload())
  // Whoever has chosen a spec keeps it when the goods are read again, wherever it stands then: a sign-in, too,
  // empties the page first.
  let held: number | undefined
  watch(
    () => goods.value,
    (found, before) => {
      held = before?.goodsList[chosen.value]?.cphtid ?? held
      if (!found) return
      const place = found.goodsList.findIndex(spec => spec.cphtid === held)
      chosen.value = place < 0 ? preselected(found.goodsList, cphtid, asked) : place
    },
  )

  /** Without pictures of its own, a place shows the main one. */
  const picturesOf = (pictures?: string[] | null) =>
    pictures?.length ? pictures : [goods.value?.img ?? '']
  return {
    goods,
    chosen,
    spec: computed(() => goods.value?.goodsList[chosen.value]),
    gallery: computed(() => {
      const { productMainPictures, n15078EntityList } = goods.value ?? {}
      return picturesOf(
        productMainPictures?.length
          ? productMainPictures
          : n15078EntityList?.map(({ b30107 }) => b30107),
      )
    }),
    descriptions: computed(() => picturesOf(goods.value?.productDescriptionPictures)),
  }
}
