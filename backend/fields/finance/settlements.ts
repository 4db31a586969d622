/*
 * Shows merchants how their plans were settled, by month, by plan, by line and by payment. Nearly
 * every figure starts in settlementOf, which works on one plan; amounts adds those results up, so
 * month, plan and payment totals rest on the same rules. Payments aren't stored as objects here:
 * they are put together by grouping plans that carry the same payment number. The handlers only
 * read.
 */
import { type Platform, refuse } from '../../platform'
import { smallClasses } from '../../records/goods'
import { sumOf } from '../../records/merchantParcels'
import {
  costsOf,
  type Plan,
  planKinds,
  planStates,
  plansOf,
  settlementOf,
} from '../../records/plans'

/** How a merchant's plans were settled: by month, plan by plan, line by line, and payment by payment. */
export default function settlements(platform: Platform) {
  const plans = plansOf(platform)

  // Works for a single plan as well as for many, which is why the detail views pass a list of one.
  // Its keys are spread straight into the answers, so renaming one changes what the client
  // receives.
  const amounts = (some: Plan[]) => {
    const figures = some.map(settlementOf)
    return {
      sale_amount: sumOf(figures, ({ sold }) => sold),
      bzj: sumOf(figures, ({ deposit }) => deposit),
      sxf: sumOf(figures, ({ fee }) => fee),
      kkJe: sumOf(figures, ({ deducted }) => deducted),
      settled_amount: sumOf(figures, ({ settled }) => settled),
    }
  }
  // The total covers every plan passed in, the settled part only the paid ones: with 500 in all
  // and 320 paid, 180 stays unsettled. A refused plan counts as unsettled too.
  const head = (shid: unknown, some: Plan[]) => {
    const settled = amounts(some.filter(({ state }) => state === 'paid')).settled_amount
    const total = amounts(some).settled_amount
    return {
      shName: plans.nameOf(shid),
      total_amount: total,
      settled_amount: settled,
      unsettled_amount: sumOf([total, -settled], one => one),
    }
  }
  // An empty, zero or non-numeric id is refused, so these calls never run across all merchants.
  const merchant = (shid: unknown) => Number(shid) || refuse('请先选择商户')

  platform.on('business/SelectOrderSummary', ({ data }) => {
    const shid = merchant(data.shId)
    const found = plans.between(`${data.year}-01-01`, `${data.year}-12-31`, { shid })
    // The first seven characters of a day are its year and month, such as '2030-05'. Only months
    // with plans appear, in the order in which the plans are found.
    const months = [...new Set(found.map(({ day }) => day.slice(0, 7)))]
    return {
      data1: head(shid, found),
      data2: months.map(month => ({
        riQi: `${month}-01 00:00:00`,
        ...amounts(found.filter(({ day }) => day.startsWith(month))),
      })),
    }
  })

  platform.on('business/SelectOrderDetailed', ({ data }) => {
    const shid = merchant(data.shId)
    const found = plans.between(data.stime, data.etime, { shid })
    return {
      data1: head(shid, found),
      data2: found.map(plan => ({
        planId: plan.jhid,
        riQi: plan.day,
        jsname: planKinds[plan.kind],
        jsType: plan.state === 'paid' ? '已结算' : '未结算',
        ...amounts([plan]),
      })),
    }
  })

  platform.on('business/SelectPlanDetailedVo', ({ data }) => {
    const plan = plans.find(data.planId)
    return {
      data1: { riQi: plan.day, ...amounts([plan]), btJe: plan.subsidy },
      data2: plan.lines.map(({ name, unit, num, weight, price, money, caseId }) => {
        // A line with negative money is an after-sales deduction: the product column gets a fixed
        // label and the line's own name moves to the note.
        const isDeduction = money < 0
        // Fees are taken from this line's money alone, and what is left after both is the line's
        // settled amount.
        const { deposit, fee } = costsOf({ money })
        return {
          cpName: isDeduction ? '售后问题' : name,
          dw: unit,
          xd: num,
          sz: weight,
          dj: price,
          bzj: deposit,
          sxf: fee,
          settled_amount: money - deposit - fee,
          bz: isDeduction ? name : '',
          kkId: caseId ?? null,
        }
      }),
    }
  })

  platform.on('business/SelectSettlementSummary', ({ data }) => {
    const plan = plans.find(data.jhId)
    const { sold, deducted, deposit, fee, settled } = settlementOf(plan)
    // Deductions appear only in the plan's total shJe, as data2 keeps just the lines with positive
    // money. The deposit is 1% and the fee 0.6% of a line: 200 gives 2 and 1.2.
    return {
      data1: { riQi: plan.day, shJe: deducted, xxJe: sold, bzj: deposit, sxf: fee, jsJe: settled },
      data2: plan.lines
        .filter(({ money }) => money > 0)
        .map(({ name, unit, num, weight, price, money }) => ({
          cpName: name,
          dw: unit,
          xd: num,
          sz: weight,
          dj: price,
          bzj: sumOf([money * 0.01], one => one),
          sxf: sumOf([money * 0.006], one => one),
        })),
    }
  })

  platform.on('business/paymoneyhuizong', ({ data }) => {
    const shid = merchant(data.shid)
    // The bounds '' and '9' enclose every date whose year starts with a lower digit, so the
    // merchant's plans are searched whatever their day. The period applies to the day of payment
    // instead; an unpaid plan gets '' there, which sorts before any start date and falls out.
    const paid = plans
      .between('', '9', { shid })
      .filter(({ paidOn = '' }) => paidOn >= data.startTime && paidOn <= data.endTime)
    return [...new Set(paid.map(({ payment }) => payment))]
      .map(payment => {
        // The plans of one payment are taken to share its date, so the first one's paidOn stands
        // for all. Swapping the operands in the sort puts the newest payment first.
        const own = paid.filter(plan => plan.payment === payment)
        return {
          fukid: payment,
          riqishow: own[0]!.paidOn!,
          jihuashu: own.length,
          zongjine: amounts(own).settled_amount,
        }
      })
      .sort((one, other) => other.riqishow.localeCompare(one.riqishow))
  })
  // Here fukid is a payment number, and the id in each row is that of a plan. An unknown payment
  // is refused instead of giving an empty list.
  platform.on('business/paymoneymingxi', ({ data }) => {
    const payment = Number(data.fukid)
    const paid = plans
      .between('', '9', { shid: data.shid })
      .filter(plan => plan.payment === payment)
    return paid.length
      ? paid.map(plan => {
          const { sold, deducted, deposit, fee, settled } = settlementOf(plan)
          return {
            id: plan.jhid,
            riqishow: plan.day,
            state: planStates[plan.state],
            typename: planKinds[plan.kind],
            shouxufei: fee,
            yongjin: deposit,
            koukuan: deducted,
            jine: sold,
            zongjine: settled,
          }
        })
      : refuse('没有这笔付款')
  })
  // A plan that belongs to another merchant gets the same refusal as a payment that isn't there.
  const paidTo = (shid: unknown, id: unknown) => {
    const plan = plans.find(id)
    return plan.shid === Number(shid) ? plan : refuse('没有这笔付款')
  }
  // In this call fukid is looked up as a plan's id, the one that paymoneymingxi returns as id, not
  // as a payment number.
  platform.on('business/paymoneymingxijiesuanmx', ({ data }) =>
    paidTo(data.shid, data.fukid).lines.map(line => ({
      客户编码: `KH${line.storeId}`,
      产品名称: line.name,
      小类: smallClasses(line.bigClass).find(({ id }) => id === line.smallClass)?.text ?? '',
      单位: line.unit,
      规格: line.spec,
      售卖规格: line.spec,
      生产日期: plans.find(data.fukid).day,
      单价: line.price,
      待采购数: line.num,
      履约保证金: costsOf(line).deposit,
      微信手续费: costsOf(line).fee,
      已录采购总价: line.money,
      实际采购量: line.num,
      beizhu: '',
    })),
  )
}
