import { reactive, ref } from 'vue'
import type { Amount } from '@/common/amount'
import { flagOf } from '@/common/flags'
import { reportCalls, storeCalls } from '@/common/requests'
import { useDraft } from '@/components/forms/useDraft'
import { useAction } from '@/components/useAction'
import type { Id } from './goodsRecord'
import { BIG, priceProblem, SMALL, specTotal } from './specPrices'

/** The goods that gets another way to be sold. */
export interface SoldGoods {
  mcid: Id
  shid: Id
  name?: string
  ddw?: string
  xdw?: string
  /** What renovated stores pay, as it is stored. */
  gzdjiesuanjia?: Amount
}

interface Options {
  mcid: Id
  goods: () => SoldGoods | undefined
  /** Prices are typed for one unit, for the whole spec, or not at all. */
  pricing: 'unit' | 'whole' | 'none'
  /** Points, and the renovated stores with their replenishment. */
  full?: boolean
  /** Companies and households can be left out. */
  channels?: boolean
  /** How the service of this screen takes it. */
  asForm?: boolean
  /** The goods has a new spec. */
  changed(): unknown
  done(): unknown
}

const isAbove0 = (figure: Amount) => Number(figure) > 0

/** A further way to sell a goods, as it is typed and added. */
export function useNewSpec({
  mcid,
  goods,
  pricing,
  full,
  channels,
  asForm,
  changed,
  done,
}: Options) {
  const empty = () => ({
    mflx: pricing === 'unit' ? SMALL : BIG,
    num: '',
    danjia: '',
    yuanjia: '',
    yuzi: '',
    qiye: true,
    jiating: true,
    isdian: false,
    typeLxid: '' as Id,
    /** What was added while its replenishment was refused: another try goes on there. */
    added: '',
  })
  const entry = ref(empty())
  // Another screen takes a price for something else, or has no field for what was typed here.
  const kind = [pricing, full && 'full', channels && 'channels'].filter(Boolean)
  const draft = useDraft(`newSpec,${kind},${mcid}`, entry)

  function problem() {
    const { num, danjia, yuanjia, yuzi, isdian, typeLxid } = entry.value
    if (!isAbove0(num)) return '请输入正确数量'
    if (!Number.isInteger(Number(num))) return '数量必须是整数'
    if (pricing !== 'none' && !isAbove0(danjia)) return '请输入正确结算价'
    if (pricing === 'unit' && !isAbove0(yuanjia)) return '请输入正确原价'
    const loss = pricing === 'unit' && priceProblem(yuanjia, true, danjia)
    if (loss) return loss
    if (yuzi && !(Number(yuzi) >= 0)) return '请输入正确积分'
    if (yuzi && !(Number(yuzi) < Number(danjia))) return '积分必须小于结算价'
    if (!isdian) return
    if (!typeLxid) return '请选择补货类型'
    if (!isAbove0(goods()?.gzdjiesuanjia)) return '请输入改造店结算价并点击保存'
  }
  function body() {
    const { mflx, num, danjia, yuanjia, yuzi, qiye, jiating, isdian } = entry.value
    const { mcid, shid, ddw, xdw } = goods()!
    return {
      cpmcid: mcid,
      shid: String(shid),
      mflx,
      danwei: mflx === SMALL ? xdw : ddw,
      num: pricing === 'whole' ? Number(num) : num,
      price: { unit: specTotal(danjia, num), whole: Number(danjia), none: 0 }[pricing],
      ...(pricing === 'unit' && { yuanjia: specTotal(yuanjia, num) }),
      ...(full && { fishEgg: yuzi, addShop: flagOf(isdian) }),
      qiye: flagOf(qiye),
      jiating: flagOf(jiating),
    }
  }

  const addGuige = useAction({
    mask: '操作中',
    checks: [() => !goods() && '商品还没有加载，请稍后再试', problem],
    question() {
      const { added } = entry.value
      if (!added || added === JSON.stringify(body())) return ''
      const { num, danwei } = JSON.parse(added)
      return `“${num}${danwei ?? ''}”刚才已经新增，只是补货没有设好。要更正，请修改或删除那个卖法。仍要再新增一个吗？`
    },
    async call() {
      const sent = body()
      if (entry.value.added !== JSON.stringify(sent)) {
        await storeCalls.post('/business/addGoodsnew', sent, {
          send: asForm ? 'form' : 'json',
          once: `${goods()!.name ?? ''} ${sent.num}${sent.danwei ?? ''}`.trim(),
        })
        entry.value.added = JSON.stringify(sent)
      }
      const { isdian, typeLxid } = entry.value
      if (isdian)
        await reportCalls.form('/AddReplenishment', { n15146Id: goods()!.mcid, type: typeLxid })
    },
    reread: changed,
    message: '添加成功',
    draft,
    done() {
      entry.value = empty()
      done()
    },
  })
  return { entry, addGuige, look: reactive({ pricing, full, channels, goods, offer: draft.offer }) }
}
export type NewSpecLook = ReturnType<typeof useNewSpec>['look']
