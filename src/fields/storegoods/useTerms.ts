import { type Amount, money, moneyText } from '@/common/amount'
import { confirm, toast } from '@/common/feedback'
import { flagOf } from '@/common/flags'
import { agrees, isSameFigure, replaceQuestion } from '@/common/mayReplace'
import { patiently } from '@/common/patiently'
import { inWords, mayBeDone, reportCalls, storeCalls, tell, tellBelow } from '@/common/requests'
import { farPrice, warnedQuestion } from '@/common/slips'
import { answered, useLoad } from '@/components/useLoad'
import { dearForMembers } from '@/fields/prices'
import { termsAreClosed } from './assumedCalls'
import {
  dearTerm,
  type Family,
  type Figure,
  families,
  figures,
  fullName,
  type Lock,
  locks,
  problemOf,
  type Terms,
} from './terms'

interface Settings {
  family: Family
  /** Asks until when the store pays a subsidy `about` a goods; nothing when the user backs out. */
  endDate: (about: string) => Promise<string | undefined>
  /** The goods, where the rows are named by their stores. */
  goodsName?: () => string | undefined
  /** Reads one row again, and gives what holds now; nothing where it isn't found. */
  reread: (terms: Terms) => Promise<Terms | undefined>
  /** Reads all rows again. */
  rereadAll: () => unknown
}

type Typed = Figure | 'member' | 'regular' | 'regularFee' | 'regularSubsidy'

/** One setting of several goods. */
export const sendSetting = (
  { atStore }: Family,
  type: number,
  list: object[],
  tydid?: string | number,
) =>
  atStore.includes(type)
    ? storeCalls.post('/offline/ProductBatchSetting', { list, type, tydid })
    : reportCalls.post('/experienceshopset/ProductBatchSetting', { list, type, tydid })

export const setEndDate = (date: string, ids: readonly (string | number)[]) =>
  reportCalls.post(
    '/experienceshopset/setButieEndTime',
    { date, tydcpid: ids.join(',') },
    { send: 'query' },
  )

/** What a subsidy is worked out from travels with it. */
export const subsidyEntry = (terms: Terms, fwf: string | number) => ({
  tydProductId: terms.id,
  fwf,
  byf: terms.baseDelivery,
  ddj: terms.member,
  jsj: terms.settlement,
})

/** What a new figure takes the place of: a subsidy that waits for finance gives way to another request. */
function replacedBy(name: Typed, terms: Terms) {
  const { waiting } = terms
  if (!waiting || waiting.refused || (name !== 'subsidy' && name !== 'regularSubsidy'))
    return terms[name]
  return String(waiting[name] ?? '') ? waiting[name] : terms[name]
}

/** Changes single terms. Whatever is refused leaves the stored figure in place. */
export function useTerms({ family, endDate, goodsName, reread: read, rereadAll }: Settings) {
  // Before a figure is saved and again right after it.
  const found = (terms: Terms) => patiently(() => read(terms))
  const reread = async (terms: Terms) => (await found(terms)) ?? terms
  /** The user may not change what goods cost and how many are kept. Without an answer everything is allowed. */
  const closed = useLoad(termsAreClosed, false)
  /** Says so, and answers whether it did. */
  async function refuses() {
    await answered(closed)
    if (closed.value) await confirm('暂无修改权限请联系相关人员', { cancel: '' })
    return closed.value
  }
  const amount = (value: string) => (family.texts ? money(value) : value)
  const figure = (value: string | number | null | undefined) =>
    family.texts ? money(value) : Number(value ?? 0)

  const turns = new Map<Terms['id'], Promise<unknown>>()
  /** Figures of one goods travel together, and a new price brings a fee: each save begins with what the last one left. */
  const inTurn =
    <Given extends unknown[]>(change: (terms: Terms, ...given: Given) => Promise<unknown>) =>
    (terms: Terms, ...given: Given) => {
      const done = (turns.get(terms.id) ?? Promise.resolve()).then(() => change(terms, ...given))
      turns.set(
        terms.id,
        done.catch(() => {}),
      )
      return done
    }

  async function told(terms: Terms, saving: Promise<{ msg: string }>) {
    try {
      toast((await saving).msg)
    } catch (problem) {
      // At once: reading them again may take long.
      tell(problem)
      throw problem
    } finally {
      // Without an answer it may have been saved all the same.
      await reread(terms).catch(tellBelow)
    }
  }

  /** A figure that stands there needs no save; where the answer to another one was lost, only the service knows. */
  async function stands(terms: Terms, name: Typed, typed: string) {
    const isSame = (one: Terms) => Number(typed) === Number(one[name])
    return isSame(terms) && isSame(await reread(terms))
  }

  /**
   * The terms by now; nothing if a typed figure may not replace the one that stands there, or a colleague has locked
   * it meanwhile. It holds at once: 93.4 was meant to be 9.34, which `slips` tell.
   */
  async function termsToChange(
    terms: Terms,
    name: Typed,
    typed: string,
    slips: (now: Terms) => readonly string[],
    problem: (now: Terms) => string | false = () => false,
  ) {
    const known = [terms[name], replacedBy(name, terms)].map(seen => ({ [name]: seen }))
    let now = terms
    const mayStand = await agrees(async () => {
      const held = await found(terms)
      now = held ?? terms
      const wrong = problem(now)
      if (wrong) {
        toast(wrong)
        return false
      }
      const change = {
        name: fullName(terms),
        typed: { [name]: typed },
        now: held && { [name]: replacedBy(name, held) },
        known,
      }
      const replaces = replaceQuestion(change)
      const lines = slips(now)
      // What a colleague has changed is asked about by name.
      const named = replaces || !lines.length ? lines : [fullName(terms), ...lines]
      return warnedQuestion(named, replaces)
    })
    return mayStand ? now : undefined
  }

  async function save(terms: Terms, name: Figure, typed: string) {
    if (await refuses()) return
    const problemNow = (now: Terms) => problemOf(now, name, typed, family)
    const problem = problemNow(terms)
    if (problem) return toast(problem)
    const { type } = figures[name]
    if (type >= 4 && (await stands(terms, name, typed))) return
    const ends = name === 'most' && !Number(typed) && !isSameFigure(typed, terms.most)
    if (ends && !(await mayEndRestocking(fullName(terms)))) return
    const slips = (now: Terms) =>
      name in terms.locks ? dearTerm(now, name as Lock, typed, family.fee) : []
    if (!(await termsToChange(terms, name, typed, slips, problemNow))) return
    if (type < 4)
      return told(
        terms,
        sendSetting(family, type, [{ shuzhi: typed, tydProductId: terms.id }], terms.storeId),
      )
    if (name !== 'subsidy')
      return told(
        terms,
        sendSetting(family, type, [{ fwf: amount(typed), tydProductId: terms.id }], terms.storeId),
      )
    const date = await endDate(fullName(terms))
    // The user has closed the calendar, or left the page before it came.
    if (!date) return toast(`${fullName(terms)}的店补贴没有保存`)
    await setEndDate(date, [terms.id])
    const entry = subsidyEntry(await reread(terms), amount(typed))
    return told(terms, sendSetting(family, type, [entry], terms.storeId))
  }

  /** Goods with a new member price whose service fee may not be saved. */
  const feeless = new Set<Terms['id']>()
  /** The answer to a new member price names the service fee that comes along, which is saved next. */
  async function saveMember(terms: Terms, typed: string) {
    if (!(Number(typed) > 0)) return toast('请输入正确的会员价')
    if (Number(typed) === Number(terms.member) && !feeless.has(terms.id)) return
    const slips = (now: Terms) => [
      ...farPrice('会员价', now.member, typed),
      ...dearForMembers(typed, now.regular),
    ]
    if (!(await termsToChange(terms, 'member', typed, slips))) return
    const send = () =>
      storeCalls.post<{ list?: { fwf?: Amount }[]; type: number } | null>(
        '/offline/product/vipPriceModify',
        {
          tydProductId: terms.id,
          vipPrice: typed,
        },
      )
    feeless.add(terms.id)
    try {
      const { data, msg } = await send().catch(async problem => {
        if (!mayBeDone(problem)) throw problem
        // The same price once more brings the answer that was lost.
        await reread(terms)
        return patiently(send)
      })
      const [fee] = data?.list ?? []
      const atStore = { ...family, atStore: [data?.type ?? 4] }
      if (fee)
        await sendSetting(atStore, data!.type, [fee], terms.storeId).catch(problem => {
          throw inWords(problem, `会员价已保存，${family.fee}没有保存`, 3000)
        })
      // It may have been set by hand, and doesn't come back with the old price.
      const isNewFee = fee && Number(fee.fwf) !== Number(terms.fee)
      toast(isNewFee ? `${msg}，${family.fee}随之改为 ${moneyText(fee.fwf)}` : msg, 3000)
      feeless.delete(terms.id)
    } catch (problem) {
      tell(problem)
      if (!mayBeDone(problem)) feeless.delete(terms.id)
      throw problem
    } finally {
      await reread(terms).catch(tellBelow)
    }
  }

  async function saveRegular(terms: Terms, typed: string) {
    if (!(Number(typed) > 0)) return toast('请输入正确的原价')
    if (await stands(terms, 'regular', typed)) return
    const slips = (now: Terms) => [
      ...farPrice('原价', now.regular, typed),
      ...dearForMembers(now.member, typed),
    ]
    if (!(await termsToChange(terms, 'regular', typed, slips))) return
    return told(
      terms,
      storeCalls.post('/offline/product/noVipPriceModify', {
        noVipPrice: typed,
        tydProductId: terms.id,
      }),
    )
  }

  /** Beside the one that is changed, the stored terms go along. */
  const heldTerms = (terms: Terms) => ({
    deliveryPrice: figure(terms.delivery),
    noVipServiceFee: figure(terms.regularFee),
    noVipStoreSubsidy: figure(terms.regularSubsidy),
    settlePrice: figure(terms.settledNow),
    tydProductId: terms.id,
  })
  async function saveRegularTerm(
    terms: Terms,
    name: 'regularFee' | 'regularSubsidy',
    typed: string,
  ) {
    // The older panel minds the right for a subsidy, too.
    if (family === families.older && name === 'regularSubsidy' && (await refuses())) return
    const lockedNow = ({ locks: held }: Terms) =>
      held[name] && `请先解锁原价${name === 'regularFee' ? family.fee : '补贴'}后修改`
    const locked = lockedNow(terms)
    if (locked) return toast(locked)
    if (!(Number(typed) >= 0)) return toast('请输入不小于0的数字')
    if (await stands(terms, name, typed)) return
    const slips = (before: Terms) => dearTerm(before, name, typed, family.fee)
    const now = await termsToChange(terms, name, typed, slips, lockedNow)
    if (!now) return
    const held = heldTerms(now)
    // Beside a new fee a subsidy that waits for finance goes on waiting; a refused one is not asked for again.
    const waiting = now.waiting?.refused ? '' : String(now.waiting?.regularSubsidy ?? '')
    if (family === families.current && name === 'regularFee' && waiting)
      held.noVipStoreSubsidy = figure(waiting)
    return told(
      terms,
      name === 'regularFee'
        ? storeCalls.post('/offline/product/setSingleNoVipServiceFee', {
            ...held,
            noVipServiceFee: figure(typed),
          })
        : reportCalls.post('/offline/product/setSingleNoVipStoreSubsidy', [
            { ...held, noVipStoreSubsidy: figure(typed) },
          ]),
    )
  }

  async function toggleLock(terms: Terms, lock: Lock, cphtid = terms.cphtid) {
    if (await refuses()) return
    const on = !terms.locks[lock]
    await reportCalls.post('/experienceshopset/suocaozo_type', {
      state: flagOf(on),
      cphtid,
      tydcpId: terms.id,
      type: locks[lock],
    })
    // A save of the goods may have read it again meanwhile.
    terms.locks[lock] = on
  }

  const flags = { settles: 8, weighed: 9 } as const
  const setFlag = (terms: Terms, name: keyof typeof flags, on: boolean) =>
    told(
      terms,
      sendSetting(
        family,
        flags[name],
        [{ shuzhi: flagOf(on), tydProductId: terms.id }],
        terms.storeId,
      ),
    )

  async function setOvernight(terms: Terms, on: boolean) {
    if (await refuses()) return
    const { title, overnight } = terms
    if (terms.overnightFixed) {
      const notice = overnightNotice({ title: goodsName?.() || title, overnight })
      return confirm(notice, { confirm: '我已知晓', cancel: '' })
    }
    const question = `${on ? '可过夜' : '不可过夜'}对所有自助店生效，确定修改吗？`
    if (!(await confirm(question))) return
    const data = { guoyeState: flagOf(on), cpid: terms.cpid }
    try {
      await told(terms, reportCalls.post('/experienceshopset/updateGuoye', data, { send: 'query' }))
    } finally {
      rereadAll()
    }
  }

  /** Finance decides on what it has seen: a colleague may have decided it, or asked for another subsidy since. */
  async function stillWaits(terms: Terms, name: 'subsidy' | 'regularSubsidy') {
    const seen = terms.waiting?.[name]
    const { waiting, regularSubsidy } = await reread(terms)
    // The verdict on the members' subsidy leaves the other one open, which holds once it has passed.
    const isDecided =
      name === 'subsidy' ? waiting?.refused : isSameFigure(waiting?.regularSubsidy, regularSubsidy)
    const waits = waiting && !isDecided && isSameFigure(waiting[name], seen)
    if (!waits) toast('这个补贴已经审核过或改过了，请核对')
    return waits
  }

  return {
    refuses,
    /** What is printed right after a figure was typed has to say the new one. */
    async settled() {
      await Promise.all(turns.values())
      return true
    },
    save: inTurn(save),
    saveMember: inTurn(saveMember),
    saveRegular: inTurn(saveRegular),
    saveRegularTerm: inTurn(saveRegularTerm),
    toggleLock,
    setFlag,
    setOvernight,
    /** Finance passes a subsidy that waits for it, or refuses it. */
    async review(terms: Terms, verdict: 100 | 102) {
      if (!(await stillWaits(terms, 'subsidy'))) return
      const sent = {
        butie: terms.waiting!.subsidy,
        cphtid: terms.cphtid,
        tydcpId: terms.id,
        type: verdict,
      }
      await told(
        terms,
        family.texts
          ? reportCalls.post('/experienceshopset/butieShenhe', sent)
          : storeCalls.post('/offline/butieShenhe', sent),
      )
    },
    async reviewRegular(terms: Terms, verdict: 100 | 102) {
      if (!(await stillWaits(terms, 'regularSubsidy'))) return
      await told(
        terms,
        reportCalls.post('/offline/product/checkNoVipSubsidy', {
          butie: terms.waiting!.regularSubsidy,
          tydcpId: terms.id,
          type: verdict,
        }),
      )
    },
  }
}
export type TermsKeeper = ReturnType<typeof useTerms>

/** Customers have no limit at 0; stores order nothing more, which whoever empties the field may not mean. */
export const mayEndRestocking = (about: string) =>
  confirm(`${about}\n备货上限为 0 就不能再补货，不限制请填一个大的数。确定改为 0 吗？`)

/** In front of the name the service may put the goods' number. */
export const overnightNotice = ({ title, overnight }: Pick<Terms, 'title' | 'overnight'>) =>
  `${title.replace(/^\(\d+\)/, '')} 现在${overnight ? '可过夜' : '不可过夜'}，不能在这里修改`
