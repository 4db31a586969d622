/*
 * Answers for promoters' income, their bank cards, and the fees on single orders. Income is read
 * from the buyer's movements after promotion and recruiting have settled. Cards live in one list
 * in memory for all members, and each call reaches them through the member's own part of it. Fees
 * are looked up, issued, withdrawn or given another referrer by the promotion records, to which
 * these handlers hand the order they have found.
 */
import { type Platform, paged, refuse } from '../../platform'
import { buyerOf } from '../../records/buyers'
import { promotionOf } from '../../records/promotion'
import { recruitingOf } from '../../records/recruiting'

interface Card {
  accountId: number
  memberId: number
  bankAccount: string
  bankName: string
  peopleName: string
  /**
   * 100 marks the card in use and 101 the others.
   */
  isxz: 100 | 101
}

/** What promoters have earned and been paid, on which cards, and the fees of single orders. */
export default function bill(platform: Platform) {
  const { shop } = platform
  const promotion = promotionOf(platform)

  // The text is looked at before the sign, so a withdrawal stays 102 although money leaves the
  // account. Other negative amounts are 100, and zero counts as 101.
  const kindOf = ({ text, amount }: { text: string; amount: number }) =>
    text.startsWith('提现') ? 102 : amount < 0 ? 100 : 101
  const recruiting = recruitingOf(platform)
  platform.on('promotion/GetIncomeReflectBill', ({ data, member }) => {
    // Both settle before the movements are read, so whatever they book already shows in this
    // answer.
    promotion.settle()
    recruiting.settle()
    // Only the month counts: 2024-03-15 is cut to 2024-03 and matches every movement of March.
    const rows = buyerOf(shop, member.memberId)
      .movements.filter(({ time }) => time.startsWith(data.times.slice(0, 7)))
      .filter(movement => !data.typeId || kindOf(movement) === Number(data.typeId))
    return paged(rows, data).map(({ text, amount, time, balance }) => ({
      type: text,
      money: amount,
      times: time,
      balance,
    }))
  })

  // Three members get two cards each, numbered 601 to 606: the second card of the third member is
  // 601 + 3 + 2. The first card of each is the one in use.
  let cards: Card[] = ['6222021901234567890', '6217001234567893321'].flatMap((bankAccount, place) =>
    [1002, 1007, 1008].map((memberId, owner) => ({
      accountId: 601 + place * 3 + owner,
      memberId,
      bankAccount,
      bankName: ['工商银行', '建设银行'][place]!,
      peopleName: platform.members
        .find(one => one.memberId === memberId)!
        .uname.split(' ')
        .at(-1)!,
      isxz: place ? 101 : 100,
    })),
  )
  const ownCards = (memberId: number) => cards.filter(card => card.memberId === memberId)
  // Searches the member's own cards, so the id of someone else's card is refused like an unknown
  // one.
  const cardOf = (memberId: number, id: unknown) =>
    ownCards(memberId).find(({ accountId }) => accountId === Number(id)) ?? refuse('没有这张银行卡')
  const numberOf = (text: unknown) =>
    /^\d{12,19}$/.test(String(text)) ? String(text) : refuse('银行卡号有误')

  platform.on('NewAllOrder/GetBankCard', ({ member }) => ownCards(member.memberId))
  platform.on('NewAllOrder/ChackeBankCard', ({ data, member }) => {
    // Found before the loop, so an unknown id leaves the present choice as it was.
    const chosen = cardOf(member.memberId, data.id)
    for (const card of ownCards(member.memberId)) card.isxz = card === chosen ? 100 : 101
  })
  platform.on('NewAllOrder/DeleteBankCard', ({ data, member }) => {
    const gone = cardOf(member.memberId, data.id)
    cards = cards.filter(card => card !== gone)
  })
  platform.on('NewAllOrder/SavaBankCard', ({ data, member: { memberId } }) => {
    // The 600 makes the first number 601 even when no card is left. A member's first card is put
    // in use at once, later ones are not. A bad card number is refused while the card is still
    // being built, so nothing is added.
    cards.push({
      accountId: Math.max(600, ...cards.map(({ accountId }) => accountId)) + 1,
      memberId,
      bankAccount: numberOf(data.bankAccount),
      bankName: data.bankName,
      peopleName: data.peopleName,
      isxz: ownCards(memberId).length ? 101 : 100,
    })
  })
  platform.on('NewAllOrder/UpdateBankCard', ({ data, member }) => {
    cardOf(member.memberId, data.id).bankAccount = numberOf(data.bankAccount)
  })

  const states = { waiting: '未发放', issued: '已发放', withdrawn: '已撤回' }
  const orderOf = (id: unknown) =>
    promotion.orders().find(({ ddid }) => ddid === Number(id)) ?? refuse('没有这个订单')
  // An order without a known referrer gives an empty code, which the change of referrer below
  // compares with too.
  const referrerOf = (order: Parameters<typeof promotion.feeOf>[0]) =>
    promotion.find(promotion.feeOf(order).referrer)?.code ?? ''
  platform.on('order/tuiguangfeijilu', ({ data }) => {
    promotion.settle()
    // Times are compared and sorted as text, which works because year, month and day are padded
    // and stand in that order. Filtering makes new arrays, so the sort does not reorder the
    // promotion's own list.
    return promotion
      .orders()
      .filter(({ placed }) => !data.sdate || placed >= dayText(data.sdate))
      .filter(({ placed }) => !data.edate || placed <= dayText(data.edate))
      .filter(({ ddid }) => String(ddid).includes(data.keys))
      .sort((a, b) => b.placed.localeCompare(a.placed))
      .map(order => {
        const { state } = promotion.feeOf(order)
        return {
          ddid: order.ddid,
          orderNo: String(order.ddid),
          发放: states[state],
          推荐号: referrerOf(order),
          shname: shop.shops.find(({ shid }) => shid === order.shid)?.name ?? '',
          status: state === 'issued' ? 1 : 0,
        }
      })
  })
  platform.on('order/fanyongQuxiao_fanyongmingxi', ({ data }) => {
    const order = orderOf(data.orderid)
    // Shares are listed just while the fee is issued; a waiting or withdrawn one gives an empty
    // list.
    if (promotion.feeOf(order).state !== 'issued') return []
    return promotion.feeShares(order).map(({ promoter, money }) => ({
      vipcode: promoter.code,
      vipname: promoter.name,
      dqyue: buyerOf(shop, promoter.id)?.balance ?? 0,
      jine: money,
    }))
  })
  platform.on('order/fanyong', ({ data }) => promotion.issue(orderOf(data.orderid)))
  platform.on('order/fanyongQuxiao_tixian', ({ data }) => promotion.withdraw(orderOf(data.orderid)))
  platform.on('order/fanyongQuxiao_tixian_updatecode', ({ data }) => {
    const order = orderOf(data.orderid)
    // The caller sends the referrer code it last saw. If that has changed in the meantime, the
    // call is refused rather than overwriting the newer one.
    if (data.gqcode !== referrerOf(order)) refuse('推荐人已被同事修改，请刷新')
    promotion.refer(order, String(data.ghcode))
  })
}

/** "2024-3-01 00:00:00" as the records write it. */
const dayText = (moment: string) => {
  // A date without a time ends in a space and so sorts before every time on that day.
  const [day = '', time = ''] = moment.split(' ')
  return `${day
    .split('-')
    .map(part => part.padStart(2, '0'))
    .join('-')} ${time}`
}
