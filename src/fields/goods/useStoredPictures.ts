import { reactive, watch } from 'vue'
import { ownEntries } from '@/common/ownChanges'
import { refusal, storeCalls, tell } from '@/common/requests'
import { useLoad } from '@/components/useLoad'
import { session } from '@/state/session'
import { brandsOf, specsOf, storedGoods } from './calls'
import { type Id, storedFields } from './goodsRecord'

/** The picture of lists, banners, descriptions. */
export const LIST = 0
export const BANNERS = 2
export const DESCRIPTIONS = 3
export type PictureKind = typeof LIST | typeof BANNERS | typeof DESCRIPTIONS

interface Picture {
  img: string
  /** Only pictures of a goods with a spec are known by number. */
  imgId?: Id
}
/** What the user adds and removes after they were `seen`, on top of a colleague's as they are `now`. */
export function ownPictures(seen: Names) {
  const own = {
    [LIST]: ownEntries(seen[LIST]),
    [BANNERS]: ownEntries(seen[BANNERS]),
    [DESCRIPTIONS]: ownEntries(seen[DESCRIPTIONS]),
  }
  return (chosen: Names, now: Names): Names => {
    const joined = (kind: PictureKind) => own[kind].taken(chosen[kind], now[kind])
    return {
      // There is only one, and the user's own comes last; some older goods have more.
      [LIST]: joined(LIST).slice(-Math.max(1, now[LIST].length)),
      [BANNERS]: joined(BANNERS),
      [DESCRIPTIONS]: joined(DESCRIPTIONS),
    }
  }
}
type Names = Pictures<string>
type Pictures<Value> = Record<PictureKind, Value[]>
const none = () => ({ [LIST]: [], [BANNERS]: [], [DESCRIPTIONS]: [] })
const named = (img: string) => ({ img })

async function read(cpid: Id): Promise<Pictures<Picture>> {
  const [cphtId] = await specsOf(cpid)
  if (!cphtId) {
    const goods = await storedGoods(cpid)
    return {
      [LIST]: goods?.img ? [named(goods.img)] : [],
      [BANNERS]: (goods?.xqImgList ?? []).map(named),
      [DESCRIPTIONS]: (goods?.xqsmImgList ?? []).map(named),
    }
  }
  const { data: detail } = await storeCalls.get<{
    img?: string
    detailImgs?: Picture[] | null
    detailExplainImgs?: Picture[] | null
  } | null>('eating/productDetail', { cphtId })
  return {
    [LIST]: detail?.img ? [named(detail.img)] : [],
    [BANNERS]: detail?.detailImgs ?? [],
    [DESCRIPTIONS]: detail?.detailExplainImgs ?? [],
  }
}

/** Pictures that belong to the master data, which travels whole. */
async function saveWithGoods(cpid: Id, pictures: object) {
  const [goods, brands] = await Promise.all([storedGoods(cpid), brandsOf()])
  if (!goods) throw refusal('没有得到完整的结果，图片没有保存')
  const brand = brands.find(({ ID }) => String(ID) === String(goods.ppid))
  await storeCalls.form('/goods/updatecp', {
    cpid,
    shid: session.shid,
    ...pictures,
    ...storedFields(goods, brand),
  })
}

/** The pictures of a goods that exists: each change goes to the service at once, one after the other. */
export function useStoredPictures(cpid: Id) {
  const stored = useLoad(() => read(cpid), undefined as Pictures<Picture> | undefined)
  const shown = reactive<Pictures<string>>(none())
  let underWay = 0
  /** What didn't get through must not go on standing there as if it were stored. */
  let isUnsure = false
  /** What the service held when it was last shown, and all that has stood here since. */
  const start: Names = none()
  const seen: Names = none()
  const show = () => {
    isUnsure = false
    for (const kind of [LIST, BANNERS, DESCRIPTIONS] as const) {
      shown[kind] = (stored.value?.[kind] ?? []).map(({ img }) => img)
      start[kind] = [...shown[kind]]
      seen[kind] = [...shown[kind]]
    }
  }
  watch(
    () => stored.value,
    () => underWay || show(),
  )

  /** New ones first: nothing is lost if the rest fails. */
  async function store(kind: PictureKind, chosen: string[]) {
    if (kind === LIST) return saveWithGoods(cpid, { img: chosen[0] ?? '' })
    const before = (await stored.peek())?.[kind] ?? []
    const now = before.map(({ img }) => img)
    // A colleague's stay: what has never stood here was not removed here.
    const names = [
      ...now.filter(img => chosen.includes(img) || !seen[kind].includes(img)),
      ...chosen.filter(img => !now.includes(img) && !start[kind].includes(img)),
    ]
    // Without its number a picture can't be deleted.
    if (before.some(({ img, imgId }) => !imgId && !names.includes(img)))
      return saveWithGoods(cpid, { [kind === BANNERS ? 'xqImgList' : 'xqsmImgList']: names })
    for (const tupianname of names)
      if (!before.some(({ img }) => img === tupianname))
        await storeCalls.post('goods/tupianbaocun', { id: cpid, leixing: kind, tupianname })
    for (const { img, imgId } of before)
      if (!names.includes(img))
        await storeCalls.post('goods/tupianshanchu', { id: imgId, leixing: kind })
  }

  let last: Promise<unknown> = Promise.resolve()
  function change(kind: PictureKind, names: string[]) {
    shown[kind] = names
    seen[kind].push(...names)
    underWay++
    last = last.then(async () => {
      try {
        await store(kind, names)
      } catch (reason) {
        isUnsure = true
        tell(reason)
      }
      await stored.reload()
      underWay--
      if (!underWay && (isUnsure || stored.state === 'here')) show()
    })
  }
  return reactive({ stored, shown, change })
}
