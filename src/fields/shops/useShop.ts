import { computed, reactive } from 'vue'
import { discount, money } from '@/common/amount'
import { dial } from '@/common/dial'
import { ensureSignedIn } from '@/common/ensureSignedIn'
import { toast } from '@/common/feedback'
import { isOwnPlace } from '@/common/location'
import { memberService, storeService } from '@/common/requests'
import { getDistance } from '@/common/uitls'
import { useWhereabouts } from '@/common/whereabouts'
import { useAction } from '@/components/useAction'
import { useLoad } from '@/components/useLoad'
import { useOpenState } from '@/components/useOpenState'
import { useScreen } from '@/components/useScreen'

/** A picture or video by which a shop presents itself. */
interface ShopMediaEntry {
  type: number | string
  img: string
}

/** A shop as its front shows it. */
export interface ShopDetail {
  shjc?: string
  shName?: string
  b20211?: string
  b20021?: string
  /** A summary, and the introduction. */
  b105?: string | null
  b80049?: string
  shjj?: string
  /** The business licence. */
  b50054?: string
  b11025?: string
  telephone?: string
  n163list: { B113: string; c1: string | number; jhEndTime?: string }[]
  storeAddress?: { storeLatitude: string; storeLongitude: string }[]
  businessHours?: string
  latitude?: string | number
  longitude?: string | number
  favorites?: number | string
  zhekou?: string | number
  lists?: ShopMediaEntry[]
}

export interface ShopClass {
  text: string
  /** Empty for all classes. */
  value: string | number
  jhEndTime?: string
}

type Place = { latitude?: string | number; longitude?: string | number }

/** How far places are from the user, in kilometres; unknown without a position. */
export function useWays() {
  const { place, near } = useWhereabouts()
  near()
  // Whoever opens the app again may be elsewhere.
  useScreen().onAppShown(() => near(false))
  return ({ latitude, longitude }: Place) => {
    if (!isOwnPlace(place.value) || !latitude || !longitude) return undefined
    const [ownLongitude, ownLatitude] = place.value.split('|')
    return getDistance(latitude, longitude, ownLatitude!, ownLongitude!).distance
  }
}

/** A shop's record, how far it is and whether it is open now. */
export function useShop(shid: string) {
  const detail = useLoad(async () => {
    const { bean } = await storeService.post(`/web/dpweb?shid=${encodeURIComponent(shid)}`)
    return (bean ?? undefined) as ShopDetail | undefined
  }, undefined)

  const away = useWays()
  const toShop = () => away(detail.value ?? {})
  const nearest = (...ways: (number | undefined)[]) => {
    const known = ways.filter(way => way !== undefined)
    return known.length ? `${money(Math.min(...known), 1)}公里` : ''
  }
  /** Of the shop, or of the nearest of its stores. */
  const juli = computed(() => {
    const stores = detail.value?.storeAddress ?? []
    const toStores = stores.map(({ storeLatitude: latitude, storeLongitude: longitude }) =>
      away({ latitude, longitude }),
    )
    return nearest(toShop(), ...toStores)
  })

  const yyzt = useOpenState(() => String(detail.value?.businessHours ?? '').trim())

  const classes = computed((): ShopClass[] => [
    { text: '全部', value: '' },
    ...(detail.value?.n163list ?? []).map(({ B113, c1, jhEndTime }) => ({
      text: B113,
      value: c1,
      jhEndTime,
    })),
  ])

  const phone = computed(() => detail.value?.telephone || detail.value?.b11025)
  /** Whether it has a number is known once its record is here. */
  const call = (called: string) =>
    dial(phone.value, detail.known ? `${called}暂未绑定手机号` : '电话没有加载出来，请稍后再试')

  const isKept = (shop: typeof detail.value) => Number(shop?.favorites) === 1
  const isFavourite = computed(() => isKept(detail.value))
  const shoucang = useAction({
    // The call turns it round, whatever it is: another phone may have done so already.
    async question() {
      if (!ensureSignedIn()) return false
      const now = await detail.peek()
      if (!now || isKept(now) === isFavourite.value) return true
      toast(isFavourite.value ? '已取消' : '已收藏')
      detail.reload()
      return false
    },
    call: () => memberService.post('mine/favorites', { merchantId: shid, productId: '' }),
    message: false,
    done: () => toast(isFavourite.value ? '已取消' : '已收藏'),
    reread: detail.reload,
  })

  return reactive({
    detail,
    name: computed(() => detail.value?.shjc || detail.value?.shName || detail.value?.b20211 || ''),
    call,
    juli,
    /** What is ordered waits in the shop itself, whichever of its stores is nearer. */
    ownJuli: computed(() => nearest(toShop())),
    yyzt,
    zhekou: computed(() => discount(detail.value?.zhekou)),
    classes,
    isFavourite,
    shoucang,
  })
}
/** Companies offer jobs. */
export const whoIs = (tradeId?: string) => (tradeId === '17' ? '公司' : '商家')

export type ShopState = ReturnType<typeof useShop>
