import type { Amount } from '@/common/amount'
import { storeService } from '@/common/requests'

/** What a report on a goods needs to know of it. */
export interface ReportedGoods {
  name?: string
  img?: string
  shop?: string
  specs: ReportedSpec[]
  /** Whom to ask at the merchant's. */
  contact?: { lxr?: string; dh?: string }
}
interface ReportedSpec {
  cphtid: number
  mcid: number
  guige?: string
  /** What it costs here, and the lowest price of the goods. */
  ydj: Amount
  yxdj: Amount
}

/** The goods that a spec belongs to, with all its specs. */
export async function goodsOfSpec(mcid: string): Promise<ReportedGoods | undefined> {
  interface Found {
    data1?: { mcname?: string; img?: string }[] | null
    data2?: { shjc?: string }[] | null
    data3?:
      | {
          cphtid: number
          cpmcid: number
          guige?: string
          单规格价格: Amount
          最小Velmora金额: Amount
        }[]
      | null
  }
  const asked = { cphtid: '', mcid }
  const { data } = await storeService.post<Found | null>('n15783/997001', asked, { send: 'query' })
  const [goods] = data?.data1 ?? []
  return (
    (data && {
      name: goods?.mcname,
      img: goods?.img,
      shop: data.data2?.[0]?.shjc,
      specs: (data.data3 ?? []).map(({ cphtid, cpmcid, guige, ...prices }) => ({
        cphtid,
        mcid: cpmcid,
        guige,
        ydj: prices.单规格价格,
        yxdj: prices.最小Velmora金额,
      })),
    }) ??
    undefined
  )
}

/** A goods as another screen shows it, with its merchant's contact. */
export interface ShownGoods {
  shid: number | string
  cphtid: number
  mcid: number
  mcname?: string
  img?: string
  /** The lowest price of a unit, as usual and at first. */
  zxdj: Amount
  zxyjdj?: Amount
}
export async function goodsOfRecord(item: ShownGoods): Promise<ReportedGoods> {
  const { bean } = await storeService.post(`/web/dpweb?shid=${encodeURIComponent(item.shid)}`)
  const { cphtid, mcid, mcname: name, img, zxdj: ydj, zxyjdj: yxdj } = item
  return {
    name,
    img,
    specs: [{ cphtid, mcid, ydj, yxdj }],
    contact: { lxr: bean?.b30012 ?? '', dh: bean?.b11025 ?? '' },
  }
}
