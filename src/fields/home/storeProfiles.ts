import type { Community } from '@/common/communityNear'
import type { Region } from '@/common/regions'
import { storeService } from '@/common/requests'
import { keptNumber } from '@/common/telephone'
import type { BoundStore } from './boundStores'

/** A place that goods are delivered to, as the forms hold it. */
export interface StoreProfile {
  dzLx: BoundStore['dzLx']
  /** Without these two the place is new. */
  htid?: string | number
  dprid?: string | number
  dpmc: string
  lxr: string
  lxdh: string
  /** 707 or 708; empty when nobody said. */
  gender: string
  shdz: string
  jd: string | number
  wd: string | number
  /** Province, city and county, of which a record may lack some, or the county alone. */
  regions: Region[]
  /** Where the goods are put down, and when. */
  cfwz: string
  pssj: string
  /** How to find the shop. */
  zdmj: string
  /** The stored name of the door's photo, if there is one. */
  mtz: string[]
  /** It was sent as a new place, perhaps without an answer. */
  sent?: boolean
}

/** A residential community near a position. */
export const isCompany = ({ dzLx }: Pick<StoreProfile, 'dzLx'>) => dzLx === '企业地址'

export const newProfile = (): StoreProfile => ({
  dpmc: '',
  lxr: '',
  lxdh: '',
  gender: '',
  shdz: '',
  jd: '',
  wd: '',
  regions: [],
  cfwz: '',
  pssj: '',
  zdmj: '',
  mtz: [],
  dzLx: '企业地址',
})

/** Stands for the photo of a place that has none. */
const NO_PHOTO = '1681461058901.png'

type Answer = Partial<Record<string, string | number | null>>

export async function loadProfile({
  htid,
  dzLx,
}: Pick<BoundStore, 'htid' | 'dzLx'>): Promise<StoreProfile> {
  const { data } = await storeService.post<Answer>(
    '/web/myhome/profile/get',
    { htid: htid ?? '' },
    { needsData: true },
  )
  const text = (name: string) => String(data[name] ?? '')
  const regions = [
    ['shenid', 'shenmc'],
    ['shiid', 'shimc'],
    ['xid', 'xmc'],
  ].map(([id, name]) => ({ regionId: data[id!] ?? '', regionName: text(name!) }))
  return {
    dzLx,
    htid: data.htid ?? htid ?? '',
    dprid: data.dprid!,
    dpmc: text('dpmc'),
    lxr: text('lxr'),
    lxdh: text('lxdh'),
    gender: text('gender'),
    shdz: text('shdz'),
    jd: data.jd ?? '',
    wd: data.wd ?? '',
    regions: regions.some(isKnown) ? regions : [],
    cfwz: text('cfwz'),
    pssj: text('pssj'),
    zdmj: text('zdmj'),
    mtz: [text('mtz')].filter(name => name && name !== NO_PHOTO),
  }
}

/** Whether the service's list has this new place already. */
export const isSame = (
  { a3, a5, a6 }: BoundStore,
  { dpmc, lxr, lxdh, shdz, ...kind }: StoreProfile,
) => a6 === (isCompany(kind) ? dpmc : lxr) && String(a5) === lxdh && a3 === shdz

/** The services know every place as a shop of this type. */
const fixed = { dplx: 1823, qdr: 1000 }
const isKnown = ({ regionId }: Region) => Number(regionId) > 0
export const isComplete = (regions: Region[]) => regions.length === 3 && regions.every(isKnown)

function shopOf({ regions, mtz, dzLx: _, gender: __, sent: ___, ...shop }: StoreProfile) {
  // A county that came alone goes back alone.
  const [xid = '', shiid = '', shenid = ''] = regions.map(({ regionId }) => regionId).reverse()
  return { ...shop, shenid, shiid, xid, mtz: mtz[0] ?? '', ...fixed }
}

/** Registers a new place, or saves one that the service has. */
export function saveProfile(profile: StoreProfile, community?: Community) {
  const { gender, regions } = profile
  const shop = shopOf(profile)
  if (profile.htid !== undefined)
    return storeService.post('/web/myhome/profile/info/update', {
      ...shop,
      gender,
      mtz: shop.mtz || NO_PHOTO,
      // The form of a private address asks for none of these.
      ...(!isCompany(profile) && {
        cfwz: shop.cfwz || '后门',
        pssj: shop.pssj || '1',
        zdmj: shop.zdmj || '找店秘籍',
      }),
    })
  if (isCompany(profile)) return storeService.post('/web/myhome/register', shop)
  const [province, city, quid] = isComplete(regions)
    ? regions.map(({ regionId }) => Number(regionId))
    : [0, 0, 0]
  return storeService.post('/web/myhome/register/registerNearbyCommunity', {
    shr: profile.lxr,
    lxdh: profile.lxdh,
    gender,
    xxdz: profile.shdz,
    jd: profile.jd,
    wd: profile.wd,
    province,
    city,
    quid,
    xqid: community?.id ?? -1,
    lx: 3,
  })
}

/**
 * Staff keep the data of any shop in their city, where the district is enough. What is missing stays
 * so, and the service has the say.
 */
export function saveAsStaff(profile: StoreProfile) {
  const { shenid: _, shiid: __, ...shop } = shopOf(profile)
  return storeService.post(
    profile.htid === undefined ? '/web/myhome/register' : '/web/myhome/profile/info/update1',
    shop,
  )
}

const MOBILE = /^((\+|00)86)?1\d{10}$/

export const profileChecks = [
  ({ lxdh }: StoreProfile) => lxdh.length < 11 && '请输入11位手机号',
  // It may have been stored with blanks.
  ({ lxdh }: StoreProfile) => !MOBILE.test(keptNumber(lxdh)) && '请输入正确的手机号码格式',
  (profile: StoreProfile) => !isCompany(profile) && !profile.gender && '请先选择性别',
]
