import { computed, reactive, watch } from 'vue'
import { type Amount, divide, minus, money, moneyText, round, sum, times } from '@/common/amount'
import { toast } from '@/common/feedback'
import { isSameFigure, mayReplace } from '@/common/mayReplace'
import { type Reply, reportCalls, storeCalls } from '@/common/requests'
import { dearerThan, farPrice } from '@/common/slips'
import { useDraft } from '@/components/forms/useDraft'
import { type Readable, readAgain } from '@/components/useLoad'
import { leaveOut, readByName } from './byName'

/** One spec of a supplier's goods with what it is paid, and what a competitor asks. */
export interface PriceLine {
  cphtid: number
  cpid: number
  mcid: number
  shid: number
  name: string
  mfname: string
  xlid?: number
  /** 1 on the shelf, 2 off it. */
  state: number
  /** For the whole spec; `jishu` base units make one. */
  jiesuanjia: Amount
  jishu: Amount
  /** A competitor's price of one base unit, its commission in percent, and what that leaves for the spec. */
  jdmaijia: Amount
  bili: Amount
  jdjiesuanjia: Amount
  jdghj?: Amount
  /** Subsidies and fees of one base unit; `byf` is for the whole spec. */
  shbutie?: Amount
  dianbutie?: Amount
  fwf?: Amount
  byf?: Amount
  mdj?: Amount
  ydyuanjia?: Amount
  ydvipPrice?: Amount
  iscz?: number | string
  isguoye?: number | string
  isbp?: number | string
  isShop?: number | string
  isCanguan?: number | string
  isJiaTing?: number | string
  gzdjiesuanjia?: Amount
  gzdghj?: Amount
  /** Its terms in the self-service stores; the first store speaks for all. */
  priceShopVoList?:
    | (Pick<PriceLine, 'shbutie' | 'dianbutie' | 'fwf' | 'byf' | 'mdj'> & {
        kucun: Amount
        n000069id: number | string
      })[]
    | null
  productTydPriceVo?: {
    fhyPriceMin?: Amount
    hyPriceMin?: Amount
    sjcount?: number
    xjcount?: number
  } | null
  /** Changes that wait for their day: 1 the settlement price, others the original price. */
  daiSxTiaojiaVoList?: { type: number; jsjs?: Amount; yuanjia?: Amount; riqi: string }[] | null
  /** The settlement price and the competitor's as they are stored. */
  saved?: Amount
  savedRival?: Amount
  /** The former when somebody began to type. */
  seen?: Amount
  /** The settlement price that was typed, for when there is no competitor's to follow. */
  typed?: Amount
}

/** What is missing is no 0. */
export const unitText = (price: Amount, { jishu }: Pick<PriceLine, 'jishu'>) =>
  moneyText(price && divide(price, jishu))
export const unitPrice = (line: PriceLine) => divide(line.jiesuanjia, line.jishu)

/** The last of several waiting changes of a kind counts. */
export function waiting({ daiSxTiaojiaVoList }: PriceLine) {
  const changes = daiSxTiaojiaVoList ?? []
  const settlement = changes.filter(({ type, jsjs }) => Number(type) === 1 && Number(jsjs)).at(-1)
  const original = changes
    .filter(({ type, yuanjia }) => Number(type) !== 1 && Number(yuanjia))
    .at(-1)
  return [
    settlement && `${settlement.riqi} 起结算价 ￥${money(settlement.jsjs)}`,
    original && `${original.riqi} 起原价 ￥${money(original.yuanjia)}`,
  ].filter(text => text !== undefined)
}

/** A competitor that doesn't sell the goods has the price 0. */
const isChanged = ({ jiesuanjia, saved, jdmaijia, savedRival }: PriceLine) =>
  money(jiesuanjia) !== money(saved) || Number(jdmaijia || 0) !== Number(savedRival || 0)

/** What a competitor would pay for the spec. */
const rivalPays = ({ jdmaijia, bili, jishu }: PriceLine) =>
  Number(jdmaijia) ? money(times(minus(jdmaijia, divide(times(jdmaijia, bili), 100)), jishu)) : ''

/** A spec as it was read, with its terms in the stores. */
export function priceLine(line: PriceLine): PriceLine {
  const store = line.priceShopVoList?.[0]
  const { byf, fwf, shbutie, dianbutie, mdj } = { ...line, shbutie: 0, ...store }
  const terms = { byf, fwf, shbutie, dianbutie, mdj }
  return { ...line, ...terms, saved: line.jiesuanjia, savedRival: line.jdmaijia }
}

/**
 * Prices that were typed. They outlast every reload of the list, under another filter too, and with the name
 * of a `draft` the app.
 */
export function usePriceEdits(draft?: string) {
  const changed = reactive(new Map<number, PriceLine>())
  let shown: () => readonly PriceLine[] = () => []

  function note(line: PriceLine) {
    if (isChanged(line)) changed.set(line.cphtid, line)
    else changed.delete(line.cphtid)
  }

  /** The price in the self-service stores follows the settlement price. */
  function apply(line: PriceLine, price: Amount) {
    line.jiesuanjia = price
    const { shbutie, fwf, dianbutie } = line
    line.mdj = minus(sum([unitPrice(line), fwf, divide(line.byf, line.jishu)]), shbutie, dianbutie)
    note(line)
  }

  /** An emptied field brings back the stored price. */
  function settle(line: PriceLine, price: Amount) {
    line.typed = price === '' ? undefined : price
    apply(line, line.typed ?? line.saved)
  }

  /** Another ratio has changed a price that follows a competitor's. */
  let isOther = false
  /** A line that is read again takes over what was typed. */
  function takeOver(line: PriceLine) {
    const edited = changed.get(line.cphtid)
    if (!edited || edited === line) return
    const { jdmaijia, jdjiesuanjia, savedRival, jiesuanjia, mdj, typed } = edited
    const { saved, seen = saved } = edited
    line.seen = seen
    // What nobody has typed is what a colleague may have set since.
    const isRivalTyped = !isSameFigure(jdmaijia, savedRival)
    if (isRivalTyped) Object.assign(line, { jdmaijia, jdjiesuanjia })
    if (money(jiesuanjia) !== money(saved)) Object.assign(line, { jiesuanjia, mdj, typed })
    if (isRivalTyped && Number(jdmaijia) && !isSameFigure(line.bili, edited.bili)) {
      line.jdjiesuanjia = rivalPays(line)
      if (jiesuanjia === jdjiesuanjia) {
        apply(line, line.jdjiesuanjia)
        isOther = true
      }
    }
    // It may have been stored without an answer.
    note(line)
  }

  const lines = computed({
    get: () => Object.fromEntries(changed),
    set(kept: Record<string, PriceLine>) {
      for (const line of Object.values(kept)) changed.set(line.cphtid, line)
      shown().forEach(takeOver)
    },
  })
  if (draft) useDraft(draft, reactive({ lines })).offer()

  return reactive({
    changed,

    /** What was typed goes on in the lines of a list, up to the moment in which they are shown. */
    keepIn(lines: () => readonly PriceLine[]) {
      shown = lines
      watch(lines, fresh => fresh.forEach(takeOver), { flush: 'sync' })
    },

    /**
     * What a competitor would pay is what the supplier gets; without one, or typed back, what stood before. An emptied
     * field, or "2..5", brings back the stored price: it would go out as 0 along with a new settlement price.
     */
    follow(line: PriceLine, typed: string) {
      const price = isPrice(typed) ? typed : line.savedRival
      if (isSameFigure(price, line.jdmaijia)) return
      line.jdmaijia = price
      line.jdjiesuanjia = rivalPays(line)
      const isBack = isSameFigure(price, line.savedRival)
      apply(line, (!isBack && line.jdjiesuanjia) || (line.typed ?? line.saved))
    },
    settleUnit: (line: PriceLine, price: string) => settle(line, price && times(price, line.jishu)),
    settle,

    /** Whether typed prices may replace those that a colleague has set since. */
    async mayStand(list: Readable, read: (name: string) => Promise<PriceLine[]>) {
      isOther = false
      if (!(await readAgain(list))) return false
      const listed = new Set(shown().map(({ cphtid }) => cphtid))
      const missing = [...changed.values()].filter(({ cphtid }) => !listed.has(cphtid))
      const found = await readByName(missing, read)
      found.forEach(takeOver)
      const gone = missing.filter(({ cphtid }) => !found.some(line => line.cphtid === cphtid))
      if (!(await leaveOut(gone, ({ cphtid }) => changed.delete(cphtid)))) return false
      if (isOther) {
        toast('竞对的比例有变动，请核对价格后再保存')
        return false
      }
      if (!changed.size) {
        if (!gone.length) toast('这些价格已经保存')
        return false
      }
      const priced = (price?: Amount) => ({ price: money(price) })
      const compared = [...changed.values()].map(
        ({ name, mfname, jiesuanjia, saved, seen = saved }) => ({
          name: `${name} ${mfname ?? ''}`,
          typed: priced(jiesuanjia),
          now: priced(saved),
          known: [priced(seen)],
        }),
      )
      if (!(await mayReplace(...compared))) return false
      // Another look, after a further question, doesn't ask the same again.
      for (const line of changed.values()) line.seen = line.saved
      return true
    },

    /** The lines are stored as they stand, though they may not be read again; what is typed for others stays. */
    stored(lines: readonly PriceLine[]) {
      for (const line of lines) {
        const { cphtid, jiesuanjia: saved, jdmaijia: savedRival } = line
        Object.assign(line, { saved, savedRival, seen: undefined, typed: undefined })
        changed.delete(cphtid)
      }
    },
  })
}
export type PriceEdits = ReturnType<typeof usePriceEdits>

/** More than 3 % away from the stored price. */
export const isFar = ({ jiesuanjia, saved }: PriceLine) =>
  Number(jiesuanjia) > times(saved, 1.03) || Number(jiesuanjia) < times(saved, 0.97)
/** More than 3 % of the new price away from the stored one. */
export const isFarFromNew = ({ jiesuanjia, saved }: PriceLine) =>
  Number(jiesuanjia)
    ? Math.abs(divide(minus(jiesuanjia, saved), jiesuanjia)) > 0.03
    : Number(saved) > 0

const dearOf = (line: PriceLine) => dearForPlatform(line.jiesuanjia, line.ydyuanjia)
/** The platform would pay more than the spec is sold for. */
export const isDear = (line: PriceLine) => dearOf(line).length > 0
function priceText(line: PriceLine) {
  const name = `${line.name ?? ''} ${line.mfname ?? ''}`
  const [far] = farPrice(`${name} 结算价`, line.saved, line.jiesuanjia)
  const change = far ?? `${name}:${money(line.saved)} → ${money(line.jiesuanjia)}`
  return [change, ...dearOf(line)].join('\n')
}
/** Of many changes those to be noticed stand first. */
export const noticesFirst = (texts: readonly string[]) =>
  [...texts].sort((one, next) => Number(next.includes('注意：')) - Number(one.includes('注意：')))
export const priceTexts = (lines: readonly PriceLine[]) => noticesFirst(lines.map(priceText))

/** An emptied price is none: 0 has to be typed. */
export const isPrice = (price: Amount) => String(price ?? '').trim() !== '' && Number(price) >= 0
/** The goods may be out of sight. */
export const wrongPrice = (edits: PriceEdits, isRight: (price: Amount) => boolean) => {
  const line = [...edits.changed.values()].find(({ jiesuanjia }) => !isRight(jiesuanjia))
  return line && `${line.name ?? ''} ${line.mfname ?? ''}：请输入正确结算价`
}

const joined = (lines: readonly PriceLine[], value: (line: PriceLine) => unknown) =>
  lines.map(value).join(',')

/** Stores typed settlement prices with what the competitor asks. */
export const savePrices = (lines: readonly PriceLine[], shid: string) =>
  storeCalls.post('/business/productpricedonewshop240203', {
    cphtids: joined(lines, line => line.cphtid),
    jdghjs: joined(lines, () => 0),
    jdjsjs: joined(lines, line => money(line.jdjiesuanjia)),
    jdmjs: joined(lines, line => money(times(line.jdmaijia, line.jishu))),
    jsjs: joined(lines, line => money(line.jiesuanjia)),
    shbuties: joined(lines, line => money(line.shbutie)),
    shid,
    type: '',
  })

/** A change that waits for the next day travels as type 2. */
const typeOf = (later: boolean) => (later ? 2 : '')
/** Sets what the platform pays for one spec. */
export function savePrice(
  line: Pick<PriceLine, 'cphtid' | 'jdmaijia' | 'jishu' | 'jdghj' | 'shbutie'> & {
    /** Points that come with the spec. */
    fishEgg?: Amount
  },
  price: Amount,
  later: boolean,
  shid: string,
) {
  return storeCalls.post('/business/productpricedonewshop240203', {
    cphtids: line.cphtid,
    jdghjs: line.jdghj ?? 0,
    jdjsjs: money(price),
    jsjs: money(price),
    jdmjs: times(line.jdmaijia, line.jishu),
    shbuties: line.shbutie || 0,
    shid,
    type: typeOf(later),
    fishEgg: 'fishEgg' in line ? line.fishEgg || 0 : undefined,
  })
}
/** Nobody should pay more for being a member: whoever is about to set such prices reads it. */
export const dearForMembers = (member: Amount, original: Amount) =>
  dearerThan('会员价', member, '原价', original)
/** Nor does a supplier get more than the spec is sold for: 93.4 was meant to be 9.34. */
export const dearForPlatform = (settlement: Amount, original: Amount) =>
  dearerThan('结算价', settlement, '原价', original)
/** Sets what buyers without a membership pay for one spec. */
export const saveOriginal = (
  cphtid: number | string,
  price: Amount,
  later: boolean,
  shid: string,
) =>
  storeCalls.post('/business/shopFhyPriceUpdateByN15069', {
    cphtid,
    nonMemberPrices: price,
    shid,
    type: typeOf(later),
  })

/** Puts a spec on the shelf or takes it off. */
export const shelve = (
  { cphtid, state }: { cphtid: number; state: number },
  shid: string | number,
) => storeCalls.form('/business/dostate', { cphtid, shid, state: Number(state) === 1 ? 2 : 1 })

interface ShelfCounts {
  on: number
  off: number
}
/** How many specs are on the shelf and off it; only those that exist are sent. */
export async function shelfCounts(shid: string): Promise<ShelfCounts> {
  const { data } = await reportCalls.post<{ name: string; count: Amount }[] | null>(
    `/business/productpricecount?shid=${shid}`,
  )
  const count = (name: string) => round((data ?? []).find(one => one.name === name)?.count)
  return { on: count('上架'), off: count('下架') }
}
export const shelfTabs = (counts?: ShelfCounts) => [
  { text: '全部', count: counts && counts.on + counts.off },
  { text: '上架', count: counts?.on },
  { text: '下架', count: counts?.off },
]

export interface SmallClass {
  xlid: number | string
  name: string
  sl?: number | string
}
export const everyClass = [{ text: '全部小类', value: '' as string | number }]
/** The small classes in sight, for a filter; those that earn otherwise say so. */
export function classOptions({ data, data2, data3 }: Reply<SmallClass[] | null>) {
  const named = (classes: SmallClass[] | null | undefined, mark = '') =>
    (classes ?? []).map(({ xlid, name, sl }) => ({
      text: `${mark}${name ?? ''} ${sl ?? ''}`.trim(),
      value: xlid,
    }))
  return [...everyClass, ...named(data), ...named(data2, '加价·'), ...named(data3, '其他·')]
}

/** How a goods earns against the competitor that it follows. */
export const COMMISSION = 20_039
export const MARK_UP = 20_040
export const NEITHER = 20_041
export const kinds: Record<number, string> = {
  [COMMISSION]: '抽佣',
  [MARK_UP]: '加价',
  [NEITHER]: '无',
}

export interface Rival {
  id: number | string
  name: string
}
/** Whom a price can follow. */
export async function rivals() {
  const { data } = await storeCalls.post<Rival[] | null>('/business/productsetjingduifs')
  return data ?? []
}
