import { money } from '@/common/amount'
import { confirm, toast } from '@/common/feedback'
import { CallError, reportCalls, storeCalls } from '@/common/requests'
import { type Family, type Figure, figures, type Lock, locks, problemOf, type Terms } from './terms'

interface Settings {
  family: Family
  /** The store of the rows, where they don't name one each. */
  store: () => string | number | undefined
  /** Asks until when the store pays a subsidy; nothing when the user backs out. */
  endDate: () => Promise<string | undefined>
  /** The goods, where the rows are named by their stores. */
  goodsName?: () => string | undefined
  /** Reads one row again. */
  reread: (terms: Terms) => unknown
}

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

/** Changes single terms. Whatever is refused leaves the stored figure in place. */
export function useTerms({ family, store, endDate, goodsName, reread }: Settings) {
  const amount = (value: string) => (family.texts ? money(value) : value)
  const figure = (value: string | number | null | undefined) =>
    family.texts ? money(value) : Number(value ?? 0)
  const storeOf = (terms: Terms) => terms.storeId ?? store()

  async function told(terms: Terms, saving: Promise<{ msg: string }>) {
    try {
      toast((await saving).msg)
    } finally {
      // Without an answer it may have been saved all the same.
      await reread(terms)
    }
  }

  async function save(terms: Terms, name: Figure, typed: string) {
    const problem = problemOf(terms, name, typed, family)
    if (problem) return toast(problem)
    const { type } = figures[name]
    const value = typed || '0'
    if (type >= 4 && Number(value) === Number(terms[name])) return
    if (type < 4)
      return told(
        terms,
        sendSetting(family, type, [{ shuzhi: value, tydProductId: terms.id }], storeOf(terms)),
      )
    if (name !== 'subsidy')
      return told(
        terms,
        sendSetting(family, type, [{ fwf: amount(value), tydProductId: terms.id }], storeOf(terms)),
      )
    const date = await endDate()
    if (!date) return
    await setEndDate(date, [terms.id])
    return told(
      terms,
      sendSetting(family, type, [subsidyEntry(terms, amount(value))], storeOf(terms)),
    )
  }

  /** A new member price brings its service fee along, which is saved next. */
  async function saveMember(terms: Terms, typed: string) {
    if (!(Number(typed) > 0)) return toast('请输入正确的会员价')
    if (Number(typed) === Number(terms.member)) return
    const { data, msg } = await storeCalls.post<{ list?: object[]; type: number } | null>(
      '/offline/product/vipPriceModify',
      { tydProductId: terms.id, vipPrice: typed },
    )
    const [fee] = data?.list ?? []
    const atStore = { ...family, atStore: [data?.type ?? 4] }
    try {
      if (fee) await sendSetting(atStore, data!.type, [fee], storeOf(terms))
      toast(msg)
    } catch (problem) {
      if (!(problem instanceof CallError)) throw problem
      toast(`会员价已保存，${family.fee}没有保存`, 3000)
    }
    await reread(terms)
  }

  function saveRegular(terms: Terms, typed: string) {
    if (!(Number(typed) > 0)) return toast('请输入正确的原价')
    if (Number(typed) === Number(terms.regular)) return
    return told(
      terms,
      storeCalls.post('/offline/product/noVipPriceModify', {
        noVipPrice: typed,
        tydProductId: terms.id,
      }),
    )
  }

  /** Beside the one that is changed, the stored terms go along. */
  const regularTerms = (terms: Terms) => ({
    deliveryPrice: figure(terms.delivery),
    noVipServiceFee: figure(terms.regularFee),
    noVipStoreSubsidy: figure(terms.regularSubsidy),
    settlePrice: figure(terms.settledNow),
    tydProductId: terms.id,
  })
  function saveRegularTerm(terms: Terms, name: 'regularFee' | 'regularSubsidy', typed: string) {
    if (!(Number(typed) >= 0)) return toast('请输入不小于0的数字')
    if (Number(typed) === Number(terms[name])) return
    const held = regularTerms(terms)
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
    await reportCalls.post('/experienceshopset/suocaozo_type', {
      state: terms.locks[lock] ? 101 : 100,
      cphtid,
      tydcpId: terms.id,
      type: locks[lock],
    })
    terms.locks[lock] = !terms.locks[lock]
  }

  const flags = { settles: 8, weighed: 9 } as const
  const setFlag = (terms: Terms, name: keyof typeof flags, on: boolean) =>
    told(
      terms,
      sendSetting(
        family,
        flags[name],
        [{ shuzhi: on ? 100 : 101, tydProductId: terms.id }],
        storeOf(terms),
      ),
    )

  async function setOvernight(terms: Terms, on: boolean) {
    const { title, overnight } = terms
    if (terms.overnightFixed) {
      const notice = overnightNotice({ title: goodsName?.() || title, overnight })
      return confirm(notice, { confirm: '我已知晓', cancel: '' })
    }
    const question = `${on ? '可过夜' : '不可过夜'}对所有自助店生效，确定修改吗？`
    if (!(await confirm(question))) return
    const data = { guoyeState: on ? 100 : 101, cpid: terms.cpid }
    await told(terms, reportCalls.post('/experienceshopset/updateGuoye', data, { send: 'query' }))
  }

  return {
    save,
    saveMember,
    saveRegular,
    saveRegularTerm,
    toggleLock,
    setFlag,
    setOvernight,
    /** Finance passes a subsidy that waits for it, or refuses it. */
    async review(terms: Terms, verdict: 100 | 102) {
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
    reviewRegular: (terms: Terms, verdict: 100 | 102) =>
      told(
        terms,
        reportCalls.post('/offline/product/checkNoVipSubsidy', {
          butie: terms.waiting!.regularSubsidy,
          tydcpId: terms.id,
          type: verdict,
        }),
      ),
  }
}
export type TermsKeeper = ReturnType<typeof useTerms>

/** In front of the name the service may put the goods' number. */
export const overnightNotice = ({ title, overnight }: Pick<Terms, 'title' | 'overnight'>) =>
  `${title.replace(/^\(\d+\)/, '')} 现在${overnight ? '可过夜' : '不可过夜'}，不能在这里修改`
