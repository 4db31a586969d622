/*
 * Fetches the entries of one side and sorts them by their small type name into the parts of a
 * showcase, keeping the service's order.
 */
import { reportCalls } from '@/common/requests'

/** What the platform says to those who want to open a store or sell goods. */
export type Side = 'store' | 'product'
export const sides = {
  store: { bigType: '30338', path: '/offline/storeInvestment/show' },
  product: { bigType: '30339', path: '/offline/productInvestment/show' },
} as const

export interface ShowcaseEntry {
  n000116Id: number
  bigType?: string
  smallType?: string | number
  smallTypeName: string
  title: string
  description: string
}

/**
 * Compared exactly: a row named anything else, even with a stray space, lands in `words`.
 */
const TEXT = '文案说明'
const FILE = '视频'
const PHONE = '电话'

export interface Showcase {
  texts: ShowcaseEntry[]
  /** Of the store side. */
  words: ShowcaseEntry[]
  file?: ShowcaseEntry
  phone?: ShowcaseEntry
}

export async function readShowcase(side: Side): Promise<Showcase> {
  const { data } = await reportCalls.get<ShowcaseEntry[] | null>(sides[side].path)
  // A null answer gives two empty lists and neither file nor phone.
  const rows = data ?? []
  // Of two rows named 电话 only the first is kept.
  const named = (name: string) => rows.filter(({ smallTypeName }) => smallTypeName === name)
  return {
    texts: named(TEXT),
    words: rows.filter(({ smallTypeName }) => ![TEXT, FILE, PHONE].includes(smallTypeName)),
    file: named(FILE)[0],
    phone: named(PHONE)[0],
  }
}
