/*
 * Gives finance its work on merchants' plans: listing their lines, correcting amounts, paying, and
 * looking up settlements. All handlers work on the plans from plansOf, and the plan's state steers
 * them: waiting plans are reviewed or refused, reviewed ones are listed for payment, and paid ones
 * can no longer be corrected. Payment takes two calls, one that draws a number and one that pays
 * the chosen plans under it. The settlement figures come from settlementOf and costsOf rather than
 * being worked out here.
 */
import { body, type Call, needs, type Platform, refuse } from '../../platform'
import { idsOf } from '../../records/cart'
import { bigClasses, smallClasses } from '../../records/goods'
import { sumOf } from '../../records/merchantParcels'
import { merchantsOf } from '../../records/merchants'
import {
  costsOf,
  type Plan,
  planKinds,
  planStates,
  plansOf,
  settlementOf,
} from '../../records/plans'

/** What finance does with the merchants' plans: review, correct, pay, look them up. */
export default function payments(platform: Platform) {
  const plans = plansOf(platform)

  // Builds the handler for either list. State 1 asks for the plans still open, which means waiting
  // for services and reviewed for goods; any other state gives the paid ones. Each plan line
  // becomes its own row, carrying the plan's id for later corrections.
  const list =
    (services: boolean) =>
    ({ data }: Call) => {
      // Services are handed in here, and paid with the goods.
      const open: Plan['state'] = services ? 'waiting' : 'reviewed'
      // For goods, services || undefined passes undefined instead of false, so the list doesn't
      // ask for plans without services.
      return plans
        .between(data.riqi, data.riqi, { shid: data.shid, services: services || undefined })
        .filter(({ state }) => state === (Number(data.state) === 1 ? open : 'paid'))
        .flatMap(({ jhid, shid, lines }) =>
          lines.map(({ n15183id, name, num, price, money }) => ({
            shname: plans.nameOf(shid),
            shid,
            mcname: name,
            num,
            price,
            money,
            n15183id,
            n15182id: jhid,
          })),
        )
    }
  platform.on('finance/financeList', list(false))
  platform.on('finance/financeListfuwu', list(true))

  platform.on('finance/financeUpdateDetail', ({ data }) => {
    const plan = plans.find(data.n15182)
    if (plan.state === 'paid') refuse('已付款的计划不能修改')
    const line = plan.lines.find(({ n15183id }) => n15183id === Number(data.n15183))
    if (!line) return refuse('没有这个商品')
    // A missing field becomes NaN and is refused, but an empty string becomes 0 and passes. The
    // three values are stored as sent; money is not recalculated from num and price.
    const [num, price, money] = [data.num, data.price, data.money].map(Number)
    if ([num, price, money].some(Number.isNaN)) refuse('请输入正确的数字')
    Object.assign(line, { num, price, money })
    return null
  })

  // The number drawn here is what the client sends back as sqid when it pays through 996211.
  platform.on('other/990701', ({ data }) => {
    needs(data, 'leixing')
    return body({ code: 200, msg: '成功', sqid: plans.draw() })
  })
  platform.on('996211', ({ data }) => {
    needs(data, 'beizhu')
    const chosen = idsOf(data.jhids).map(plans.find)
    // The argument is evaluated first, so an empty choice is refused before pay is called. An
    // unknown id already stops at plans.find, before any plan is paid.
    plans.pay(Number(data.sqid), chosen.length ? chosen : refuse('请选择付款计划'))
    return null
  })

  const services = (data: Call['data']) => idsOf(data.n15182id).map(plans.find)
  platform.on('finance/financeDeletefuwu', ({ data }) => services(data).forEach(plans.remove))
  // Handing in makes a service plan reviewed, so it leaves the open services list, which shows
  // only waiting ones.
  platform.on('finance/fuwutijiao', ({ data }) => {
    for (const plan of services(data)) plan.state = 'reviewed'
  })

  const { merchants } = merchantsOf(platform)
  // A merchant that isn't found, or has no type, counts as type 2132 in the filter below.
  const typeOf = (shid: number) =>
    merchants.find(({ merchantId }) => merchantId === shid)?.detail.gyslxid ?? 2132
  // The position is the number the client sends: 1 waiting, 2 reviewed, 3 paid. The empty first
  // entry keeps 0 from matching a plan, and a missing state matches none either.
  const stateNames = ['', 'waiting', 'reviewed', 'paid']
  // The state is required; the other filters are skipped when empty. With sfjs 101 only kind 3
  // passes, with any other non-zero value everything except kind 3.
  platform.on('offline/getbalance', ({ data }) =>
    plans
      .between(data.sdate, data.edate, { shid: data.gysid })
      .filter(
        ({ shid, kind, state }) =>
          state === stateNames[Number(data.state)] &&
          (!data.jslx || kind === Number(data.jslx)) &&
          (!data.shlx || Number(typeOf(shid)) === Number(data.shlx)) &&
          // What is sold from stock is not settled plan by plan.
          (!data.sfjs || (kind === 3) === (Number(data.sfjs) === 101)),
      )
      .map(plan => {
        const { sold, deducted, deposit, fee, settled } = settlementOf(plan)
        return {
          jhid: plan.jhid,
          供应: plans.nameOf(plan.shid),
          状态: planStates[plan.state],
          日期: plan.day,
          销售额: sold,
          微信手续费: fee,
          扣款金额: deducted,
          履约保证金: deposit,
          应收金额: settled,
          提交时间: plan.submitted,
          结算类型: planKinds[plan.kind],
        }
      }),
  )

  platform.on('offline/getbalanceList', ({ data }) => {
    // The lines and the day are needed by name below, so they are put back together with the rest
    // for settlementOf.
    const { lines, day, ...plan } = plans.find(data.jhid)
    const { sold, deducted, deposit, fee, settled } = settlementOf({ ...plan, lines, day })
    return body({
      RET: 100,
      MSG: '成功',
      data1: [
        {
          销售额: sold,
          微信手续费: fee,
          履约保证金: deposit,
          扣款金额: deducted,
          应收金额: settled,
          补贴金额: plan.subsidy,
          日期: day,
        },
      ],
      data2: lines.map(line => ({
        产品名称: line.name,
        单位: line.unit,
        单价: line.price,
        实际采购量: line.num,
        采购总价: line.money,
        微信手续费: costsOf(line).fee,
        履约保证金: costsOf(line).deposit,
        beizhu: line.caseId ? '售后' : '',
        大类: bigClasses.find(({ id }) => id === line.bigClass)?.text,
        小类: smallClasses(line.bigClass).find(({ id }) => id === line.smallClass)?.text,
        客户编码: `KH${line.storeId}`,
        日期: day,
      })),
    })
  })

  platform.on('findbuhuokuan', ({ data }) => {
    // Pages count from 1: page 2 with size 10 starts at 10 and ends before 20. The slice comes
    // after the filter, so a page is counted in matching plans.
    const start = (Number(data.pageNum) - 1) * Number(data.pageSize)
    // State 1 takes every plan of kind 2 that is no longer waiting, refused and paid ones
    // included; any other value takes the waiting ones.
    return plans
      .between(data.sdate, data.edate)
      .filter(
        ({ kind, state }) => kind === 2 && (state !== 'waiting') === (Number(data.state) === 1),
      )
      .slice(start, start + Number(data.pageSize))
      .map(plan => {
        const { sold, deducted, deposit, fee, settled } = settlementOf(plan)
        return {
          jhid: plan.jhid,
          日期: plan.day,
          供应: plans.nameOf(plan.shid),
          商品金额: sold,
          履约保证金: deposit,
          应付金额: settled,
          微信手续费: fee,
          扣款金额: deducted,
          状态: planStates[plan.state],
        }
      })
  })
  platform.on('findbuhuokuanMingxi', ({ data }) =>
    plans.find(data.jhid).lines.map(({ name, price, num, money }) => ({
      产品名称: name,
      单价: price,
      数量: num,
      金额: sumOf([money], one => one),
    })),
  )
  // A plan is decided once, as only a waiting one gets through. The value 100 approves and
  // anything else refuses, and the remark is overwritten either way.
  platform.on('findbuhuokuanShenhe', ({ data }) => {
    const plan = plans.find(data.n15182)
    if (plan.state !== 'waiting') refuse('该计划已处理')
    plan.state = Number(data.n20002_90) === 100 ? 'reviewed' : 'refused'
    plan.remark = data.beizhu
    return null
  })
}
