import { shiftDays, today } from '@/common/period'
import type { Platform } from '../platform'
import { timeText } from './orders'
import { type StoreGoods, storeGoodsOf } from './storeGoods'

type Flag = 100 | 101

/** What a store's staff has settled on one goods beside its prices, which stand in `StoreGoods`. */
export interface GoodsTerms {
  /** 100 may stay in the store overnight, and whether that can be changed there. */
  isgy: Flag
  iskxg: Flag
  isJiesuan: Flag
  regularFee: number
  regularSubsidy: number
  barcode: string
  /** 100 while customers can put it into their cart. */
  addCart: Flag
  /** Until when the store pays its subsidy. */
  subsidyEnds?: string
  /** A subsidy that finance has still to look at; 102 when it was refused. */
  waiting?: { subsidy: number; regular?: number; state: 101 | 102; by: string; time: string }
}

interface StorePriceRecord {
  n000069: number
  time: string
  member: boolean
  before: number
  after: number
  by: string
}

function makeGoodsTerms(platform: Platform) {
  const terms = new Map<number, GoodsTerms>()
  const records: StorePriceRecord[] = []

  /** Some goods are to get more from their store, member or not. */
  const asked = (): GoodsTerms['waiting'] => ({
    subsidy: 0.3,
    regular: 0.4,
    state: 101,
    by: '运营经理 何岚',
    time: timeText(Date.now()),
  })
  const demo = ({ n000069, weighed }: StoreGoods): GoodsTerms => ({
    isgy: n000069 % 3 ? 100 : 101,
    iskxg: n000069 % 4 ? 100 : 101,
    isJiesuan: n000069 % 5 ? 101 : 100,
    regularFee: 0.1,
    regularSubsidy: 0,
    barcode: weighed ? '' : `69${String(n000069).padStart(11, '0')}`,
    addCart: 100,
    waiting: n000069 % 50 === 5 ? asked() : undefined,
  })
  const of = (one: StoreGoods) => {
    if (!terms.has(one.n000069)) terms.set(one.n000069, demo(one))
    const held = terms.get(one.n000069)!
    if (held.subsidyEnds && held.subsidyEnds < today()) one.dianButie = 0
    return held
  }

  for (const [place, one] of storeGoodsOf(platform).all.slice(0, 30).entries())
    records.push({
      n000069: one.n000069,
      time: `${shiftDays(today(), -(place % 6) - 1)} 08:${10 + place}:00`,
      member: place % 2 === 0,
      before: Math.round((place % 2 ? one.original : one.member) * 96) / 100,
      after: place % 2 ? one.original : one.member,
      by: '运营经理 何岚',
    })

  return {
    of,
    records,
    /** The goods' own: it holds in every store. */
    setOvernight(mcid: unknown, isgy: unknown) {
      for (const one of storeGoodsOf(platform).all.filter(goods => goods.mcid === Number(mcid)))
        of(one).isgy = Number(isgy) === 100 ? 100 : 101
    },
    /** Which goods of a store a scanned text means: its number, or the bar code of its package. */
    numberOf(code: unknown, storeId: number) {
      const [text = ''] = String(code).split(',')
      if (text.length !== 13) return Number(text)
      const named = storeGoodsOf(platform).at(storeId)
      return named.find(one => of(one).barcode === text)?.n000069 ?? Number(text)
    },
    /** Changes a price in the store and keeps what it was. */
    price(one: StoreGoods, kind: 'member' | 'original', price: number, by: string) {
      records.unshift({
        n000069: one.n000069,
        time: timeText(Date.now()),
        member: kind === 'member',
        before: kind === 'member' ? one.usual : one.original,
        after: price,
        by,
      })
      one[kind] = price
    },
  }
}

export const goodsTermsOf = (platform: Platform) => platform.later(makeGoodsTerms)
