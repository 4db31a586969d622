/*
 * Holds the state of a screen that sums up one day's restocking, by goods or by store, for the
 * kind of summary it is given. Watchers on the filters restart the list that `shown` points at,
 * and the list out of view answers with nothing instead of calling the service. Typed quantities
 * are gathered until typing rests, then go through the row saves. A confirmation first waits for
 * those saves to settle, then hands the rows that the service returns to dispatch. As long as
 * dispatch still has something unsent, no further confirmation can start.
 */
import { computed, reactive, ref, watch } from 'vue'
import { confirm, toast } from '@/common/feedback'
import { daysBack, type Period } from '@/common/period'
import { CallError, type CallSettings, isExpired, isRefusal, reportCalls } from '@/common/requests'
import { useRowSaves } from '@/components/forms/useRowSaves'
import { useAction } from '@/components/useAction'
import { rowWork, useDay } from '@/components/useDay'
import { useLoad } from '@/components/useLoad'
import { session } from '@/state/session'
import { type Confirmation, useDispatch, useUnheard } from './dispatch'
import { dayNumber, dayText } from './restock'
import {
  type GoodsSummary,
  type Progress,
  type StoreSummary,
  type SummaryKind,
  summaryKinds,
} from './restockSummaries'
import { ALL, type CategoryRow, classesOf, type GoodsClass, useClasses } from './useClasses'

/** How long typing rests before it is asked whether the new quantity holds. */
const PAUSE = 1400

/** What all stores want on one day, by goods and by store. */
export function useRestockSummary(kind: SummaryKind) {
  const paths = summaryKinds[kind]
  const work = rowWork()
  const period = useDay(() => daysBack(0), work.busy)
  const date = computed(() => dayNumber(period.value[0]))
  /** 0 everything, 100 what was ordered, 101 what was not. */
  const sfybh = ref(kind === 'older' ? 0 : 100)
  const chosenSupplier = ref<string | number>('')
  const view = ref(0)
  const word = ref('')
  const sort = ref('')

  // The 'older' kind names no supplier, a supplier is held to the id of the session, and the
  // remaining kinds follow the choice on screen.
  const supplierId = () =>
    kind === 'older' ? undefined : kind === 'supplier' ? session.shid : chosenSupplier.value
  // `more` is spread last, so a caller can override the day and the supplier: `leftOf` asks about
  // another day, and `ofAll` blanks the supplier with undefined.
  const ask = async <T>(path: string, more = {}, settings?: CallSettings) => {
    const asked = { date: date.value, supplierId: supplierId(), ...more }
    return (await reportCalls.get<T>(path, asked, settings)).data
  }
  // Everything (0) goes out as an empty text, while 100 and 101 go out as they are.
  const flag = () => sfybh.value || ''

  const classes = useClasses(
    async () => (await ask<GoodsClass[] | null>(paths.big, { sfybh: flag() })) ?? [],
    async categoryId =>
      classesOf(await ask<CategoryRow[] | null>(paths.small, { categoryId, status: flag() })),
  )
  const chosen = (id: string | number) => (id === ALL ? '' : id)

  /** The service gets each of them, chosen or not. */
  const plain = {
    bigCategoryId: '',
    keyWord: '',
    smallCategoryId: '',
    ...(kind === 'platform' && { purchasingSort: 0, salesSort: 0, inventorySort: 0 }),
  }
  // `plain` comes first, so that what is chosen overrides its defaults. For 'platform', `sort`
  // holds the name of a field: 'salesSort' sends `salesSort: 1` and leaves the other two at 0.
  const goods = useLoad(
    async keyWord =>
      view.value
        ? []
        : ask<GoodsSummary[]>(paths.goods, {
            ...plain,
            sfybh: flag(),
            bigCategoryId: chosen(classes.big),
            keyWord,
            smallCategoryId: chosen(classes.small),
            ...(kind === 'platform' && sort.value && { [sort.value]: 1 }),
          }),
    [],
    () => word.value.trim(),
  )
  /** Stores count all that they order, whoever brings it. */
  const ofAll = kind === 'supplier' ? { supplierId: undefined } : {}
  const stores = useLoad(
    async () => (view.value ? ask<StoreSummary[]>(paths.stores, { sfybh: flag(), ...ofAll }) : []),
    [],
  )
  const progress = useLoad<Progress | undefined>(
    () => (view.value ? ask(paths.storesProgress, ofAll) : ask(paths.goodsProgress)),
    undefined,
  )
  const shown = computed(() => (view.value ? stores : goods))

  // The classes are asked for by day and supplier, so an open class may not exist after either has
  // changed.
  watch([period, chosenSupplier], () => {
    classes.reset()
    progress.restart()
  })
  watch(view, () => progress.restart())
  watch(sfybh, () => classes.reset())
  // `shown.value` is looked up when the watcher runs, so a change of view restarts the list that
  // has just come into view. The search word is missing here because the goods list takes it
  // through its own third argument.
  watch([period, chosenSupplier, view, sfybh, sort, () => classes.big, () => classes.small], () =>
    shown.value.restart(),
  )

  const saves = useRowSaves({
    list: goods,
    // The day is part of the key, so a quantity typed for one day can't land on the same product
    // of another. `typeQuantity` builds its keys in the same way.
    keyOf: ({ riqi, productId }) => `${riqi} ${productId}`,
    nameOf: ({ productName }) => productName,
    fields: ['caigousl'],
    // Gives false for a number and the message for anything else: '2.5' passes, while '', '.5' and
    // '1e3' don't.
    check: ({ caigousl }) => !/^-?\d+(\.\d+)?$/.test(String(caigousl).trim()) && '请输入正确的数量',
    async save({ caigousl }, { productId, productName, riqi }) {
      // Who backs out gets the old quantity back.
      if (!(await confirm(`是否确定修改\n${productName ?? ''}：${caigousl}`)))
        throw new CallError('refused', '')
      return reportCalls.post(
        'experienceshopreplenishmentv4/updateCgslBuhuo',
        { num: caigousl, productId, riqi },
        { mask: '加载中', offline: '修改失败,请稍后再试' },
      )
    },
    restores: true,
    done() {
      work.goesOn()
      toast('修改成功')
      return goods.reload()
    },
  })
  // Rows whose typing hasn't been sent yet. Keyed by row, so several keystrokes in one row lead to
  // a single question.
  const resting = new Map<string, GoodsSummary>()
  let rest: ReturnType<typeof setTimeout> | undefined
  /**
   * Typing into the next row takes nothing back, nor does leaving the screen, as nobody could be asked the next day.
   * But it is asked only once all typing rests: a question would swallow the figures of whoever is in the next row.
   */
  function typeQuantity(row: GoodsSummary, typed: string) {
    saves.of(row).caigousl = typed
    resting.set(`${row.riqi} ${row.productId}`, row)
    // All rows share one timer. Typing in one row at 0 ms and in another at 1000 ms sends both at
    // 2400 ms.
    clearTimeout(rest)
    rest = setTimeout(() => {
      // Copied and cleared before the first send, so whatever is typed later starts a batch of its
      // own.
      const rows = [...resting.values()]
      resting.clear()
      for (const one of rows) saves.send(one)
    }, PAUSE)
  }

  const dispatch = useDispatch()
  const unheard = useUnheard([session.info.ccno, kind, kind === 'supplier' && session.shid])
  /** Nothing of what is shown waits to be confirmed. */
  const allConfirmed = computed(
    () =>
      kind === 'platform' &&
      !unheard.own.value.some(({ query }) => query.date === date.value) &&
      goods.state === 'here' &&
      !goods.value.some(({ confirm }) => Number(confirm) === 101),
  )
  /** What stores have asked for late in the evening doesn't come until somebody confirms it. */
  async function leftOf([day]: Period) {
    // The empty supplier and the fixed 100 leave the filters on screen out of it, so the number
    // covers the whole day. It counts rows, not quantities, and a null answer gives 0.
    const asked = { ...plain, date: dayNumber(day), supplierId: '', sfybh: 100 }
    const quiet = { refused: false, offline: false } as const
    const rows = await ask<GoodsSummary[] | null>(paths.goods, asked, quiet)
    return (rows ?? []).filter(({ confirm }) => Number(confirm) === 101).length
  }
  function showLeft(before: Period) {
    // Sets the same filters that `leftOf` asked with, so that the list holds the rows it counted.
    view.value = 0
    sfybh.value = 100
    chosenSupplier.value = ''
    word.value = ''
    period.value = before
  }
  /** What dispatch has already may be refused for ever: whoever knows that it has ends the trying. */
  async function hasArrived(problem: unknown, refused: string) {
    // Only a real refusal may be settled by asking. An expired session or a broken connection says
    // nothing about what dispatch has, so it is thrown on. Returning normally means that the user
    // has vouched for the arrival.
    if (!isRefusal(problem) || isExpired(problem.reply!)) throw problem
    const question = `${refused}：${problem.message}\n请先和调度核对，这些补货调度已经有了吗？`
    if (!(await confirm(question, { confirm: '已经有了', cancel: '还没有' }))) throw problem
  }
  const isFree = () => dispatch.unsent.value && '请先把上次确认的补货发送给调度'
  async function send(one: Confirmation) {
    const path = 'experienceshopreplenishmentv4/confirmbysmallcategoryId'
    // Read before the call goes out. A confirmation refused at its first attempt fails as usual;
    // only one that had already gone unheard may turn out to have arrived.
    const isRepeated = unheard.has(one)
    const call = () => reportCalls.get<unknown[] | null>(path, one.query)
    const reply = await unheard.send(one, call).catch(async problem => {
      if (!isRepeated) throw problem
      await hasArrived(problem, '没有重新确认')
      unheard.forget(one)
    })
    // There is no reply when the user has said that the goods arrived, so nothing is left for
    // dispatch.
    if (!reply) return { msg: '' }
    return reply.data?.length ? dispatch.send(reply.data) : { msg: '没有可确认的补货' }
  }
  const confirmSmall = useAction({
    checks: [() => classes.small === ALL && '请先选择小类', isFree],
    // Typed quantities must be saved first, as the service confirms the figures that it holds. If
    // they don't settle, the question isn't asked.
    async question() {
      if (!(await saves.settled())) return false
      // Without a search word this is an empty text and adds nothing to the question.
      const isWider = word.value.trim() && '\n整个小类都会确认，不只是搜索到的商品。'
      return confirm(`确认“${classes.smallName}”的补货并安排配送？${isWider}`)
    },
    call: () =>
      send({
        sender: unheard.sender,
        name: classes.smallName,
        query: {
          date: date.value,
          smallCategoryId: classes.small,
          supplierId: kind === 'supplier' ? undefined : supplierId(),
        },
      }),
    done: work.goesOn,
    reread: goods.reload,
  })
  const confirmAgain = useAction({
    checks: [isFree],
    // Name and date come from the kept confirmation, not from the filters, which may have moved to
    // another day since.
    question: async ({ name, query }: Confirmation) =>
      (await saves.settled()) &&
      confirm(`重新确认${dayText(query.date)}“${name}”的补货并安排配送？`),
    call: send,
    reread: goods.reload,
  })
  const sendAgain = useAction({
    // Needs an unsent list to be there. When the last answer never came, the text warns that
    // sending again may double the goods.
    question: () =>
      dispatch.unsent.value!.unclear
        ? '上次发送没有收到答复，调度可能已经收到。要再发送一次吗？'
        : '把已确认的补货重新发送给调度？',
    call: () =>
      dispatch.send(dispatch.unsent.value!.list).catch(async problem => {
        // Otherwise nothing more could be confirmed.
        await hasArrived(problem, '调度没有接收')
        dispatch.forget()
        return { msg: '' }
      }),
    reread: goods.reload,
  })

  return reactive({
    paths,
    period,
    date,
    sfybh,
    chosenSupplier,
    view,
    word,
    sort,
    classes,
    goods,
    stores,
    progress,
    shown,
    saves,
    typeQuantity,
    unsent: dispatch.unsent,
    unheard: computed(() => unheard.own.value[0]),
    allConfirmed,
    leftOf,
    showLeft,
    confirmSmall,
    confirmAgain,
    sendAgain,
    showAll() {
      // With both filters already empty no watcher would run, so the classes are reset here.
      // Otherwise the watchers do it.
      if (!sfybh.value && !chosenSupplier.value) return classes.reset()
      sfybh.value = 0
      chosenSupplier.value = ''
    },
    // Reads again without touching the filters; of the two lists only the visible one is asked.
    refresh() {
      classes.bigs.reload()
      progress.reload()
      shown.value.reload()
    },
  })
}
