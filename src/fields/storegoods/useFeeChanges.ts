import { computed, reactive, ref } from 'vue'
import { toast } from '@/common/feedback'
import { firstNames } from '@/common/firstNames'
import { agrees, replaceQuestion } from '@/common/mayReplace'
import { patiently } from '@/common/patiently'
import type { Period } from '@/common/period'
import { today } from '@/common/period'
import { namedLines, warnedQuestion } from '@/common/slips'
import type { FeeList } from './feeDrafts'
import { useKeptFigures } from './useKeptFigures'

/** A goods whose fee is changed, as both services take it. */
interface FeeChange {
  cphtid: string | number
  tydProductId: string | number
  shid: string | number
  feiyongJine: string
}
type Goods = Omit<FeeChange, 'feiyongJine'> & { name: string; guige: string }
type ClassId = string | number

/** A change as it is kept: with what stood there when somebody began to type. */
interface Draft extends FeeChange {
  name: string
  xlId: ClassId
  seen: number
}

/** Where the fees come from. */
interface Source<Row> {
  /** All goods of a class as they stand by now. */
  read(xlId: ClassId): Promise<Row[]>
  fee(row: Row): number
  /** What a typed fee can't be meant as. */
  slips(row: Row, typed: string): readonly string[]
  /** A locked fee can't be changed. */
  isLocked?(row: Row): boolean
  /** The class that is shown. */
  shown(): ClassId
}

/** Changes for a day begin to hold in its evening: until then customers pay the former fees. */
export const EVENING = '22:30'

/** When changes begin to hold. */
export function useEffect() {
  const later = ref(0)
  const day = ref<Period>()
  const date = computed(() => (later.value ? (day.value?.[0] ?? '') : ''))
  return reactive({
    later,
    day,
    problem: () =>
      later.value
        ? (!day.value && '请选择生效日期') || (day.value![0] < today() && '不能小于今天')
        : '',
    date,
    /** Until then the former fees stand there. */
    saved() {
      if (date.value) toast(`已保存，${date.value} ${EVENING} 起生效`, 3000)
      later.value = 0
      day.value = undefined
    },
  })
}
export type Effect = ReturnType<typeof useEffect>

/** Fees that are typed goods by goods, over all classes, and saved together for one store. */
export function useFeeChanges<Row extends Goods>(
  list: FeeList,
  store: () => string | number | undefined,
  effect: Effect,
  { read, fee, slips, isLocked = () => false, shown }: Source<Row>,
  before?: readonly FeeList[],
) {
  const drafts = useKeptFigures<Goods['tydProductId'], Draft>(list, () => store() ?? '', before)
  const changes = computed(() => [...drafts.values()])
  /** Locked or removed since they were typed: one of them would have all refused. */
  let left: Draft[] = []

  return reactive({
    rows: changes,
    /** Some may have been typed days ago, in another class. */
    names: computed(() =>
      firstNames(
        changes.value.map(({ name }) => name.trim()),
        8,
      ),
    ),
    typed: (row: Row) => drafts.get(row.tydProductId)?.feiyongJine ?? '',
    type(row: Row, feiyongJine: string) {
      const { cphtid, tydProductId, shid } = row
      const name = `${row.name ?? ''} ${row.guige ?? ''}`
      const { seen, xlId } = drafts.get(tydProductId) ?? { seen: fee(row), xlId: shown() }
      if (feiyongJine === '') drafts.delete(tydProductId)
      else drafts.set(tydProductId, { cphtid, tydProductId, shid, feiyongJine, name, xlId, seen })
    },
    problem() {
      if (!changes.value.length) return '请输入费用'
      const wrong = changes.value.find(({ feiyongJine }) => !(Number(feiyongJine) >= 0))
      // It may stand in another class.
      return wrong ? `${wrong.name.trim()}：费用请输入不小于0的数字` : effect.problem()
    },
    /** Days may have passed since: fees that others have changed are asked about. */
    mayReplace: () =>
      agrees(async () => {
        const classes = [...new Set(changes.value.map(({ xlId }) => xlId))]
        const lists = new Map(
          await Promise.all(
            classes.map(async xlId => [xlId, await patiently(() => read(xlId))] as const),
          ),
        )
        const rowOf = ({ xlId, tydProductId }: Draft) =>
          lists.get(xlId)!.find(row => row.tydProductId === tydProductId)
        const locked = changes.value.filter(draft => rowOf(draft) && isLocked(rowOf(draft)!))
        // An empty class may be an answer without its data.
        const gone = changes.value.filter(draft => lists.get(draft.xlId)!.length && !rowOf(draft))
        left = [...locked, ...gone]
        const namesOf = (some: Draft[], state: string) =>
          some.length ? [some.map(({ name }) => name.trim()).join('、') + state] : []
        const names = [...namesOf(locked, '已锁定'), ...namesOf(gone, '已不在店里')].join('，')
        const open = changes.value.filter(draft => !left.includes(draft))
        if (!open.length) {
          toast(locked.length ? `${names}，请先解锁` : names)
          for (const { tydProductId } of gone) drafts.delete(tydProductId)
          return false
        }
        const replaces = replaceQuestion(
          ...open.map(draft => {
            const now = rowOf(draft)
            return {
              name: draft.name,
              typed: { fee: draft.feiyongJine },
              now: now && { fee: fee(now) },
              known: [{ fee: draft.seen }],
            }
          }),
        )
        const lines = namedLines(
          open,
          ({ name }) => name.trim(),
          draft => {
            const now = rowOf(draft)
            return now ? slips(now, draft.feiyongJine) : []
          },
        )
        return warnedQuestion(
          lines,
          names ? `${names}，不会修改\n${replaces || `保存其他 ${open.length} 种吗？`}` : replaces,
        )
      }),
    /** Mode and date count for every row, whenever it was typed. */
    sent: () =>
      changes.value
        .filter(draft => !left.includes(draft))
        .map(({ name: _name, xlId: _class, seen: _seen, ...row }) => ({
          ...row,
          shengxiaoFangshi: effect.later,
          shengxiaoShijian: effect.date,
          shengxiaoState: effect.later ? 0 : 1,
          xiaoquId: store(),
        })),
    clear: () => drafts.clear(),
  })
}
