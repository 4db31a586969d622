import { computed, ref, watch } from 'vue'
import { type Amount, minus, money } from '@/common/amount'
import { xitong } from '@/common/config'
import { ensureSignedIn } from '@/common/ensureSignedIn'
import { confirm, masked, toast } from '@/common/feedback'
import { findMember } from '@/common/member'
import { openPage } from '@/common/navigation'
import { dateText } from '@/common/period'
import { isRefusal, REPEATED, reportCalls, storeCalls } from '@/common/requests'
import { useAction } from '@/components/useAction'
import { useLoad } from '@/components/useLoad'
import { type PayType, payBill, payTypes, useUnclearPayments } from '@/fields/ordering'
import { runtime } from '@/platform/runtime'
import type { UserMembership } from './useMembership'

interface MembershipCard {
  cardId: number
  cardName: string
  price: Amount
  duration: string
  remark: string
}
interface Bill {
  orderNo: string
  orderMoney: string
}

const LOOKS = 11

/** Whether the service knows of the payment: a refusal means "not yet", and without an answer it is undefined. */
const isPaid = ({ orderNo }: Bill, timeout?: number) =>
  storeCalls
    .post('/wecharpay/showorderpay', { orderno: orderNo, type: 2 }, { send: 'query', timeout })
    .then(
      () => true,
      problem => (isRefusal(problem) ? false : undefined),
    )
/** Nobody waits behind the mask for longer than `until`, however dead the network is. */
const isConfirmed = (bill: Bill, until: number, looks = LOOKS) =>
  masked('正在确认付款结果...', async () => {
    let isHere: boolean | undefined
    for (let look = 0; look < looks && !isHere && Date.now() < until; look++) {
      if (look) await new Promise(resolve => setTimeout(resolve, 1000))
      isHere = (await isPaid(bill, until - Date.now())) ?? isHere
    }
    return isHere
  })

/** Buying a membership card: what is on offer, the payment, and whether it has arrived. */
export function usePurchase({ profile, community }: UserMembership) {
  const cards = useLoad(async () => {
    const path = '/experienceshovip/membershipcard'
    return (await reportCalls.post<MembershipCard[] | null>(path, {}, { unsaid: REPEATED })).data
  }, [])
  // Another referrer or membership may change what it costs.
  watch(
    () => profile.value,
    (_, before) => before && cards.reload(),
  )
  const chosen = ref<number>()
  const card = computed(() => {
    const list: MembershipCard[] = cards.value ?? []
    // One that is no longer on offer gives way to none: another one costs something else.
    return chosen.value === undefined ? list[0] : list.find(({ cardId }) => cardId === chosen.value)
  })
  const agreed = ref(false)
  const offering = ref(false)
  /** What a member knew on opening the offers. */
  let lastedUntil: string | undefined
  watch(offering, () => {
    lastedUntil = profile.value?.expirationTime
  })
  const choosingWay = ref(false)
  watch(card, held => {
    if (!held) choosingWay.value = false
  })

  const unclear = useUnclearPayments({
    isPaid: async (bill: Bill) => Boolean(await isPaid(bill)),
    arrived: opened,
  })
  function opened() {
    offering.value = false
    toast('开通成功')
    profile.reload()
  }

  function whyNoCard() {
    if (cards.value?.length) return '请重新选择会员卡'
    return cards.state === 'here' ? '没有可以购买的会员卡' : '会员卡没有加载出来，请稍后再试'
  }
  /** Answers whether the user can go on; leads them to what is missing. */
  function isReady() {
    if (!ensureSignedIn()) return
    if (!community.value.communityId) {
      toast('请选择小区')
      return void openPage('/pages/ditutiyandian/xiaoqutiyandian')
    }
    if (!card.value) return void toast(whyNoCard())
    if (!agreed.value) return void toast('请阅读并勾选Velmora会员服务协议')
    return true
  }
  function start() {
    if (!isReady()) return
    chosen.value = card.value!.cardId
    // Apple's phones have no choice of payment apps here.
    if (xitong === 'IOS') return pay('WX_APP')
    choosingWay.value = true
  }

  /** What somebody has just bought on another phone must not be paid for twice. */
  async function mayBuy() {
    const now = await findMember({ unsaid: REPEATED, mask: '加载中' }).catch(problem => {
      // Only a refusal ("repeated") says that nobody can tell.
      if (!isRefusal(problem)) throw problem
    })
    if (!now?.memberId) return true
    if (profile.value!.memberId) {
      const end = now.expirationTime
      const isRenewed = end && lastedUntil && end !== lastedUntil
      return !isRenewed || confirm(`会员有效期刚变为 ${dateText(end)}，仍续费吗？`)
    }
    toast('您已在别的手机上开通会员')
    profile.reload()
    return false
  }

  const pay = useAction({
    mask: '',
    message: false,
    async call(type: PayType) {
      choosingWay.value = false
      if (!isReady()) return
      if (!(await unclear.mayPay('card')) || !(await mayBuy())) return
      const { cardId, price } = card.value!
      const { dpId, telePhone, fjname, fjvipCode } = profile.value!
      const { data: bill } = await reportCalls.post<Bill>(
        'experienceshovip/memberships1',
        {
          dpId,
          // Who stands there as the referrer: half of the two is none.
          reference: (fjname && fjvipCode) || '',
          cardId,
          money: price,
          payType: payTypes[type],
          telePhone,
          tydId: community.value.storeId ?? '',
          communityId: community.value.communityId,
        },
        { mask: '加载中' },
      )
      const isDearer = minus(money(bill.orderMoney), money(price)) > 0
      if (isDearer && !(await confirm(`会员卡现在是 ${money(bill.orderMoney)} 元，是否继续支付？`)))
        return
      const asked = unclear.begin('card')
      asked.keep(bill)
      let until: number | undefined
      let isHere: boolean | undefined
      const hasCome = async (looks?: number) => {
        until ??= Date.now() + 15_000
        isHere ||= await isConfirmed(bill, until, looks)
        return isHere
      }
      // WeChat's browser says of payments that have arrived, too, that they were cancelled.
      const hasArrived = async () => runtime() === 'wechat' && hasCome(3)
      const { outcome, text } = await payBill(bill, type, hasArrived)
      // Every attempt is agreed to anew.
      agreed.value = false
      const isOver = outcome === 'failed'
      const isCounted = !isOver && (await hasCome())
      // What a provider has taken, but the service doesn't count yet, stays unclear.
      asked.ended(isCounted ? 'paid' : isOver ? outcome : 'unknown')
      if (isCounted) return opened()
      if (isOver) return toast(text)
      await confirm('还没有确认到账，请不要重复付款，稍后再来查看会员状态。', {
        title: '付款确认中',
        confirm: '知道了',
        cancel: '',
      })
    },
  })

  // Whoever comes back learns how the last payment has ended.
  watch(
    () => profile.value,
    () => !pay.running && unclear.hasCome('card'),
    { once: true },
  )
  return { cards, chosen, card, agreed, offering, choosingWay, start, pay }
}
export type Purchase = ReturnType<typeof usePurchase>
