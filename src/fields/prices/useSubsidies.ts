import { reactive, ref } from 'vue'
import { type Amount, divide, money, round, times } from '@/common/amount'
import { confirm } from '@/common/feedback'
import { isSameFigure, replaceQuestion } from '@/common/mayReplace'
import { refusal, storeCalls } from '@/common/requests'
import { dearerThan, namedLines, warnedQuestion } from '@/common/slips'
import { useAction } from '@/components/useAction'
import { isPrice } from './pricing'
import type { StoreRow, StoreTicks } from './storesOfSpec'

interface Spec {
  cphtid: number
  shid: string
  /** Units in the spec: subsidies are typed for one of them. */
  jishu: number
  /** The lowest original price of all stores. */
  lowest(): Amount
  /** Every store that has the spec, as it is stored now. */
  stores(): Promise<StoreRow[]>
  /** One that was new has the spec now. */
  added(row: StoreRow): void
  reread(): unknown
}

/** What a merchant adds to the price of a spec: in one store, in each of the ticked ones, or the same in all of them. */
export function useSubsidies(
  { cphtid, shid, jishu, lowest, stores, added, reread }: Spec,
  { ticks, noneTicked, asksElsewhere }: StoreTicks,
) {
  const perUnitText = (amount: Amount) => String(round(divide(amount, jishu), 4))
  /**
   * Those of one unit as they are typed, by store, and what stood there before: the list may be read again
   * meanwhile.
   */
  const typed = ref<Record<StoreRow['n000069id'], { subsidy: string; before: string }>>({})
  const typedOf = ({ n000069id }: StoreRow) => typed.value[n000069id]
  function type(row: StoreRow, subsidy: string) {
    const { before = perUnitText(row.shbutie) } = typedOf(row) ?? {}
    typed.value[row.n000069id] = { subsidy, before }
  }
  const forget = ({ n000069id }: StoreRow) => delete typed.value[n000069id]

  const unitSubsidy = (row: StoreRow) => typedOf(row)?.subsidy ?? perUnitText(row.shbutie)
  const isTyped = (row: StoreRow) =>
    row.isdelete || Number(unitSubsidy(row)) !== Number(perUnitText(row.shbutie))
  /** What nobody has touched goes back as it is `now`. */
  const subsidy = (row: StoreRow, now = row) =>
    isTyped(row) ? times(unitSubsidy(row), jishu) : Number(now.shbutie ?? 0)
  function saved(rows: readonly StoreRow[]) {
    for (const row of rows) {
      row.shbutie = subsidy(row)
      forget(row)
    }
  }
  /** Each store keeps its own price; only a new one takes the lowest. */
  const originalOf = (row: StoreRow) => Number(row.nonMemberPrices) || Number(lowest()) || 0
  const unpriced = (rows: StoreRow[]) => rows.some(row => !originalOf(row)) && '请先修改价格'

  /** A store whose first answer was lost may be among the others by now, and is changed there. */
  async function currentOf(rows: readonly StoreRow[]) {
    const stored = await stores()
    const isSame = (row: StoreRow) => (other: StoreRow) =>
      row.isdelete ? other.dpcode === row.dpcode : other.n000069id === row.n000069id
    return rows.map(row => stored.find(isSame(row)) ?? (row.isdelete ? row : undefined))
  }
  /** The subsidies of which the question has told: whatever else stands there by now is not replaced. */
  const told = new Map<StoreRow['n000069id'], Amount>()
  /**
   * What to ask before subsidies replace those that a colleague has set since, and what to read above it where they
   * exceed the price.
   */
  async function replaced(rows: readonly StoreRow[], of = unitSubsidy) {
    told.clear()
    if (!rows.length) return { warnings: [], question: '' }
    const current = await currentOf(rows)
    for (const [place, { n000069id }] of rows.entries())
      if (current[place]) told.set(n000069id, current[place].shbutie)
    const warnings = namedLines(
      rows.map((row, place) => ({ row, price: divide((current[place] ?? row).jsj, jishu) })),
      ({ row }) => row.dpname ?? '',
      ({ row, price }) => dearerThan('补贴', of(row), '结算单价', price),
    )
    const question = replaceQuestion(
      ...rows.map((row, place) => ({
        name: `${row.dpname ?? ''}的补贴`,
        typed: { subsidy: of(row) },
        now: current[place] && { subsidy: perUnitText(current[place].shbutie) },
        known: [{ subsidy: typedOf(row)?.before ?? perUnitText(row.shbutie) }],
      })),
    )
    return { warnings, question }
  }
  /** The original prices travel along: those that hold now, whatever this phone has read before. */
  async function send(rows: StoreRow[], of: (row: StoreRow, now: StoreRow) => number) {
    const current = (await currentOf(rows)).map((now, place) => now ?? rows[place]!)
    const changed = rows.find(
      ({ n000069id }, place) =>
        told.has(n000069id) && !isSameFigure(told.get(n000069id), current[place]!.shbutie),
    )
    if (changed) throw refusal(`${changed.dpname ?? ''}的补贴刚被改动，请核对后再保存`)
    return storeCalls.post('/business/shopButieUpdate', {
      cphtid,
      n000069ids: current.map(({ n000069id }) => n000069id).join(','),
      newButies: rows.map((row, place) => of(row, current[place]!)).join(','),
      nonMemberPrices: current.map(row => money(originalOf(row))).join(','),
      shid,
    })
  }

  const saveOne = useAction({
    checks: [row => !isPrice(unitSubsidy(row)) && '请输入正确的补贴', row => unpriced([row])],
    async question(row: StoreRow) {
      const left = unitSubsidy(row)
      const { warnings, question } = await replaced([row])
      // The tap that has left the field may have saved it with the ticked ones.
      if ((saveTicked.running && ticks.has(row)) || !isTyped(row)) return false
      // What is typed anew by now has a question of its own, once its field is left.
      if (unitSubsidy(row) !== left) return false
      const change = `${(row.dpname ?? '').replace(/店$/, '')}店补贴发生变化是否确定保存`
      return confirm(warnedQuestion(warnings, question || change))
    },
    // A mask would catch the tap that leaves the field.
    mask: false,
    // Meanwhile the next figure may be typed, which waits for its own question.
    async call(row: StoreRow) {
      const sent = unitSubsidy(row)
      await send([row], () => times(sent, jishu))
      return sent
    },
    done(sent, row) {
      row.shbutie = times(sent, jishu)
      if (unitSubsidy(row) === sent) forget(row)
      else typedOf(row)!.before = sent
      added(row)
    },
    reread,
  })
  async function asks(elsewhere: string, found: Awaited<ReturnType<typeof replaced>>) {
    const questions = [elsewhere, found.question].filter(Boolean).join('\n')
    const question = warnedQuestion(found.warnings, questions)
    return !question || confirm(question)
  }
  const saveTicked = useAction({
    checks: [
      noneTicked,
      () => ticks.chosen.some(row => !isPrice(unitSubsidy(row))) && '请输入正确的补贴',
      () => ticks.chosen.some(row => !Number(row.nonMemberPrices)) && '请先修改价格',
    ],
    question: async () =>
      asks(asksElsewhere('保存补贴'), await replaced(ticks.chosen.filter(isTyped))),
    call: () => send(ticks.chosen, subsidy),
    done() {
      saved(ticks.chosen)
      ticks.clear()
    },
    reread,
  })
  const batch = reactive({ show: false, price: '' })
  const saveBatch = useAction({
    checks: [
      noneTicked,
      () => !(Number(batch.price) > 0) && '补贴必须大于0',
      () => unpriced(ticks.chosen),
    ],
    question: async () =>
      asks(asksElsewhere('统一补贴'), await replaced(ticks.chosen, () => batch.price)),
    call: () => send(ticks.chosen, () => times(batch.price, jishu)),
    done() {
      for (const row of ticks.chosen) {
        row.shbutie = times(batch.price, jishu)
        forget(row)
      }
      ticks.clear()
      Object.assign(batch, { show: false, price: '' })
    },
    reread,
  })
  return { type, unitSubsidy, isTyped, saveOne, saveTicked, batch, saveBatch }
}
