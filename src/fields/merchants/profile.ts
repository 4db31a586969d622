/*
 * Reads a merchant's own profile and writes it back. Loading normalises the bank account number;
 * saving picks the fields the service takes, renames some and resolves the address of the point
 * first. Opening hours travel as one text, which a pair of helpers splits and joins.
 */
import { accountNumber } from '@/common/accountField'
import { addressOfPoint } from '@/common/mapService'
import { storeCalls } from '@/common/requests'
import { picturesOfKind } from './record'

/** What a merchant keeps about itself; several values go back under other names. */
export interface MerchantProfile {
  gysid: string | number
  gysmc: string
  shjc: string
  mcjc: string
  kljc: string
  chsjc: string
  shjj: string
  gyslx: string
  dl: string
  lxr: string
  lxdh: string
  zdms: string
  sheng: string
  shi: string
  xian: string
  shengid: string | number
  shiid: string | number
  xianid: string | number
  longitude: string | number
  latitude: string | number
  locationAddress: string
  businessHours: string
  yhzh: string
  yhmc: string
  jszq: string
  /** 100 yes, 101 no. */
  sfxs: string | number
  tx: string
  /**
   * Kind 1 goes back as yyzz and kind 3 as qt when the profile is saved.
   */
  qualification?: { type: number | string; img: string }[] | null
  workingEnvironmentImages?: string[] | null
}

/** "08:00-12:00 | 14:00-20:00" as its two ranges; either may be empty. */
export function readHours(text: string | null | undefined): [string, string] {
  // Missing text gives two empty ranges, and anything after a second bar is dropped.
  const [first = '', second = ''] = (text ?? '').split('|').map(range => range.trim())
  return [first, second]
}
/**
 * An empty first range keeps the bar, so " | 14:00-20:00" is read back as the second range; an
 * empty second one leaves no bar.
 */
export const writeHours = ([first, second]: [string, string]) =>
  first + (second ? ` | ${second}` : '')

export async function loadProfile(gysid: string | number) {
  const { data } = await storeCalls.post<MerchantProfile | null>('/merchant/summary/info/query', {
    gysid,
  })
  // Gives undefined when the service has no profile, so callers must check before using it.
  return data ? { ...data, yhzh: accountNumber(data.yhzh) } : undefined
}

const licences = ({ qualification }: MerchantProfile, kind: number) =>
  picturesOfKind(qualification, kind).join()

/**
 * Without `withPictures` the key for the workplace images is left out altogether; with it, missing
 * images go out as an empty list. The county id is cut to its first six characters, and a missing
 * one becomes an empty string.
 */
export async function saveProfile(profile: MerchantProfile, withPictures: boolean) {
  const { gysid, gysmc, lxr, yhzh, yhmc, jszq, shjc, mcjc, kljc, chsjc, shjj, sfxs, tx } = profile
  const { longitude, latitude, businessHours } = profile
  // Awaited before the call, so if the lookup rejects, nothing is saved.
  const locationAddress = await addressOfPoint(profile.locationAddress, longitude, latitude)
  return storeCalls.post('/merchant/summary/info/modify', {
    gysid,
    gysmc,
    lxr,
    yhzh,
    yhmc,
    jszq,
    shjc,
    mcjc,
    kljc,
    chsjc,
    shjj,
    sfxs,
    tx,
    longitude,
    latitude,
    locationAddress,
    businessHours,
    province_id: profile.shengid,
    city_id: profile.shiid,
    county_id: String(profile.xianid ?? '').slice(0, 6),
    lxrdh: profile.lxdh,
    address: profile.zdms,
    // The licences can't be changed here: they go back as they came.
    yyzz: licences(profile, 1),
    qt: licences(profile, 3),
    ...(withPictures && { workingEnvironmentImages: profile.workingEnvironmentImages ?? [] }),
  })
}
