/*
 * Keeps plans for goods coming into the provincial warehouse and for recalls to suppliers, and
 * answers both the warehouse's and the supplier's requests on them. One list holds both sorts,
 * told apart by kind. An incoming plan is created, adjusted line by line, and then submitted once;
 * that step adds the received goods to stock and closes its quantities and dates to changes.
 * Recall plans are checked against stock when made, but making one takes nothing out.
 */
import { shiftDays, today } from '@/common/period'
import { type Call, type Platform, paged, refuse } from '../../platform'
import { timeText } from '../../records/orders'
import { PROVINCIAL, type StockedGoods, stockOf, zones } from '../../records/stock'
import { supplierGoodsOf } from '../../records/supplierGoods'

/** 354 brings what was bought, 421 what other warehouses send; recall plans take goods back out. */
type Kind = 354 | 421 | 'recall'

/**
 * One product within a plan, found by its zid alone, which is unique across plans.
 */
interface PlanLine {
  zid: number
  /**
   * The warehouse's own stock entry, not a copy, so a change made through it reaches stock.
   */
  goods: StockedGoods
  /** In big units; smallest ones in recall plans. */
  planned: number
  /**
   * Starts equal to planned and is what gets booked into stock, in big units.
   */
  received: number
  place: string
  /**
   * Becomes the production date of the batch when the plan is stocked.
   */
  produced: string
  /** 100 once its labels are printed. */
  labelled: 100 | 101
}

interface Plan {
  planId: number
  kind: Kind
  shid: number
  planner: string
  /**
   * When the plan was made, as date and time text; the quantities are in the lines.
   */
  planned: string
  lines: PlanLine[]
  /** Empty until the goods are in stock. */
  stocked: string
  stockedBy: string
  notes: string
  /** Of a recall: when the supplier fetches the goods, and the store that gives them back. */
  fetched: string
  /**
   * Left undefined when the recall concerns no store.
   */
  storeId?: number
}

function makePlans(platform: Platform) {
  const stock = stockOf(platform)
  let lastPlan = 474_300
  let lastLine = 880_000
  const plans: Plan[] = []

  // Needs at least one product, since the plan's shid is read from the first. Fields in more are
  // spread last and so replace the defaults, the lines included if given.
  function add(kind: Kind, goods: [StockedGoods, number][], more: Partial<Plan> = {}) {
    const plan: Plan = {
      planId: ++lastPlan,
      kind,
      shid: goods[0]![0].shid,
      planner: platform.member('supplier').uname,
      planned: timeText(Date.now()),
      stocked: '',
      stockedBy: '',
      notes: '',
      fetched: '',
      lines: goods.map(([one, planned]) => ({
        zid: ++lastLine,
        goods: one,
        planned,
        received: planned,
        place: one.place,
        produced: shiftDays(today(), -3),
        labelled: 101,
      })),
      ...more,
    }
    // Newest first, which is the order the lists show.
    plans.unshift(plan)
    return plan
  }

  const held = stock.in(PROVINCIAL)
  const of = (shid: number) => held.filter(one => one.shid === shid)
  for (const [index, shid] of [2006, 2001, 2003, 2001, 2006, 2001].entries()) {
    // Each plan starts three goods further on than the one before: index 3 takes up to nine goods
    // of 2001 from position 9. Every slice must find at least one, or add fails.
    const goods = of(shid).slice(index * 3, index * 3 + [11, 5, 4, 9, 3, 17][index]!)
    // The dates run from five days ago at 07:10 for the first plan to today at 07:15 for the
    // sixth.
    const planned = `${shiftDays(today(), index - 5)} 07:${10 + index}:00`
    // The two oldest plans are already in stock, marked two hours after their planned time.
    const done = index < 2
    const { lines } = add(
      index % 3 === 2 ? 421 : 354,
      goods.map((one, place) => [one, 4 + (place % 5)]),
      {
        planned,
        ...(shid !== 2001 && { planner: '李经理' }),
        stocked: done ? planned.replace(' 07', ' 09') : '',
        stockedBy: done ? platform.member('warehouse').uname : '',
      },
    )
    // Some lines differ from plan: positions 2, 6, 10 arrive one short, and every third from 0 has
    // no place yet. Only the line is emptied, not the goods' own place.
    for (const [place, line] of lines.entries()) {
      if (place % 4 === 2) line.received--
      if (place % 3 === 0) line.place = ''
    }
  }
  for (const [index, storeId] of [undefined, 6001, 6001, 6002].entries())
    add(
      'recall',
      of(2001)
        .slice(index, index + 2)
        .map(one => [one, 5 + index]),
      {
        planned: `${shiftDays(today(), -index)} 10:05:00`,
        fetched: `${shiftDays(today(), 1 - index)} 08:30`,
        notes: '临期退回',
        storeId,
      },
    )
  return { plans, add }
}

export default function plans(platform: Platform) {
  const stock = stockOf(platform)
  const records = platform.later(makePlans)

  const find = (id: unknown) =>
    records.plans.find(({ planId }) => planId === Number(id)) ?? refuse('没有这个计划')
  // Gives the plan along with the line, so callers can check whether it is still open.
  function findLine(id: unknown) {
    for (const plan of records.plans)
      for (const line of plan.lines) if (line.zid === Number(id)) return { plan, line }
    return refuse('计划里没有这个商品')
  }
  // Called for its refusal, not its value; it has to come before any change to the plan.
  const waiting = (plan: Plan) => plan.stocked && refuse('计划已入库，不能再修改')
  // Compares the day part as text, both ends included. The defaults sort before and after any
  // ordinary date, so an undefined bound leaves that side open.
  const within = (plan: Plan, from = '', to = '9999') =>
    plan.planned.slice(0, 10) >= from && plan.planned.slice(0, 10) <= to

  // Here kind is the number of products in the plan, not its Kind; that is sent separately as
  // rkType.
  const row = (plan: Plan) => ({
    planId: plan.planId,
    planTime: plan.planned,
    city: '长沙市',
    shName: platform.shop.shops.find(({ shid }) => shid === plan.shid)?.name,
    planner: plan.planner,
    kind: plan.lines.length,
    rkname: plan.stockedBy,
    rktime: plan.stocked,
  })
  // Plans exist for the provincial warehouse only, so another ckId gets an empty list.
  const stockIns = ({ data }: Call) =>
    (Number(data.ckId ?? PROVINCIAL) === PROVINCIAL ? records.plans : [])
      .filter(({ kind }) => kind !== 'recall' && (!data.type || kind === Number(data.type)))
      .filter(({ shid }) => !data.shId || shid === Number(data.shId))
      .filter(plan => within(plan, data.stime, data.etime))
      .map(row)

  platform.on('IncreaseInventory/Warehousing/findPlan', stockIns)
  platform.on('IncreaseInventory/StandardLabelSummery', stockIns)
  platform.on('IncreaseInventory/Warehousing/FindPlanSummary', ({ data }) => {
    const plan = find(data.n15182C1)
    return { ...row(plan), rkType: plan.kind }
  })
  platform.on('IncreaseInventory/Warehousing/FindPlanDetailed', ({ data }) =>
    find(data.n15182C1).lines.map(({ zid, goods, planned, received, place, labelled }) => ({
      zid,
      cpName: goods.name,
      dcgS: planned,
      ddw: goods.bigUnit,
      sjCgl: received,
      wzh: place,
      dyzT: labelled,
    })),
  )
  platform.on('IncreaseInventory/Warehousing/updateReceiptQuantity', ({ data }) => {
    const { plan, line } = findLine(data.n15183C1)
    waiting(plan)
    line.received = Number(data.nums)
  })
  platform.on('IncreaseInventory/Warehousing/UpdateWzh', ({ data }) => {
    const { line } = findLine(data.n15183C1)
    line.place = String(data.n15731C1)
    // Kept on the goods too, so plans made later start with this place; lines already in other
    // plans keep theirs.
    line.goods.place = line.place
  })
  platform.on('IncreaseInventory/Warehousing/SubmitForStorage', ({ data, member }) => {
    const plan = find(data.n15182C1)
    // Stops a second submission from adding the same goods to stock again.
    waiting(plan)
    plan.stocked = timeText(Date.now())
    plan.stockedBy = member.uname
    // Lines count big units while stock counts small ones: 4 received at 12 per big unit adds 48.
    for (const { goods, received, produced } of plan.lines)
      stock.stockIn(goods, received * goods.perBig, produced, member.uname)
  })
  platform.on('IncreaseInventory/Warehousing/LabelPrinting', ({ data, member }) => {
    const { plan, line } = findLine(data.n15183C1)
    line.labelled = 100
    const { name, spec, smallUnit, bigUnit } = line.goods
    return {
      cpName: name,
      gys: row(plan).shName,
      gg: spec,
      dw: smallUnit,
      ddw: bigUnit,
      riQi: today(),
      rkr: member.uname,
      wz: line.place,
      rkNums: line.received,
    }
  })

  platform.on('IncreaseInventory/FindQuYu', () => zones.map(({ qid, qu }) => ({ qid, qu })))
  platform.on('IncreaseInventory/FindWzHao', ({ data }) =>
    zones
      .find(({ qid }) => qid === Number(data.n15730C1))
      ?.places.map(place => ({ wzhId: place, wzh: String(place) })),
  )

  platform.on('plan/selectPlanByGysId', stockIns)
  platform.on('plan/deletePlan', ({ data }) => {
    const plan = find(data.planId)
    // Once stocked, the goods are in the warehouse and the plan is their record.
    if (plan.stocked) refuse('计划已入库，不能删除')
    records.plans.splice(records.plans.indexOf(plan), 1)
  })
  platform.on('plan/selectPlanDetailed', ({ data }) =>
    find(data.planId).lines.map(({ zid, goods, planned, produced }) => ({
      planDetailedId: zid,
      cpName: goods.name,
      specifications: goods.spec,
      unit: goods.bigUnit,
      bhQuantity: planned,
      manufacture_data: produced,
    })),
  )
  platform.on('plan/updateScRq', ({ data }) => {
    const { plan, line } = findLine(data.planMxId)
    waiting(plan)
    line.produced = data.scRq
  })
  platform.on('plan/updatePlan', ({ data }) => {
    waiting(find(data.planId))
    const quantities = String(data.nums).split(',')
    // Ids and quantities are parallel comma lists, matched by position.
    for (const [place, id] of String(data.planMxIds).split(',').entries()) {
      const { line } = findLine(id)
      const planned = Number(quantities[place])
      // An untouched received follows the new plan, while a counted one stays. With 5 planned,
      // changing to 8 turns received 5 into 8 but leaves 4 alone. The comparison must run before
      // planned is overwritten.
      if (line.received === line.planned) line.received = planned
      line.planned = planned
    }
  })

  // What a supplier sells can be brought, in big units.
  const supplied = supplierGoodsOf(platform)
  platform.on('plan/findPlanCp', ({ data }) =>
    supplied
      .own(data.shId)
      .filter(({ name, specs }) => specs.length && name.includes(data.keys ?? ''))
      .map(goods => {
        // Stock is offered in whole big units, rounded down: 25 small units at 10 each show as 2.
        const held = stock.entry(PROVINCIAL, goods)
        return {
          mcid: goods.mcid,
          cpName: goods.name,
          specifications: held.spec,
          unit: held.bigUnit,
          kcsl: Math.floor(stock.total(held) / held.perBig),
        }
      }),
  )
  platform.on('plan/insertPlan', ({ data, member }) => {
    const quantities = String(data.nums).split(',')
    // All ids are resolved before the plan is added, so an unknown one leaves no partial plan.
    const goods = String(data.cpIds)
      .split(',')
      .map((id, place): [StockedGoods, number] => {
        const one =
          platform.shop.goods.find(({ mcid }) => mcid === Number(id)) ?? refuse('没有这个商品')
        return [stock.entry(PROVINCIAL, one), Number(quantities[place])]
      })
    records.add(354, goods, { planner: member.uname, notes: data.notes, fetched: data.qhTime })
  })

  platform.on('plan/findRecallCp', ({ data }) =>
    stock
      .in(PROVINCIAL)
      .filter(({ shid }) => shid === Number(data.shId))
      .filter(({ name }) => name.includes(data.keys ?? ''))
      .map(one => ({
        mcid: one.mcid,
        cpName: one.name,
        specifications: one.spec,
        unit: one.smallUnit,
        kcsl: stock.total(one),
      })),
  )
  platform.on('plan/insertRecallPlan', ({ data, member }) => {
    const quantities = String(data.nums).split(',')
    const goods = String(data.cpIds)
      .split(',')
      .map((id, place): [StockedGoods, number] => {
        const one =
          stock.in(PROVINCIAL).find(({ mcid }) => mcid === Number(id)) ?? refuse('没有这个商品')
        const wanted = Number(quantities[place])
        // Recall quantities are in small units, the same as the stock total, so no conversion is
        // needed.
        if (wanted > stock.total(one)) refuse(`${one.name}库存不足`)
        return [one, wanted]
      })
    records.add('recall', goods, {
      planner: member.uname,
      notes: data.notes,
      fetched: data.qhTime,
    })
  })
  platform.on('plan/findRecallPlan', ({ data }) =>
    records.plans
      .filter(({ kind, shid }) => kind === 'recall' && shid === Number(data.shId))
      .filter(plan => within(plan, data.stime, data.etime))
      .map(row),
  )
  platform.on('plan/findRecallPlanDetailed', ({ data }) =>
    find(data.recallPlanId).lines.map(({ goods, planned }) => ({
      cpName: goods.name,
      specifications: goods.spec,
      unit: goods.smallUnit,
      thuo: planned,
    })),
  )
  // The status asking for confirmed recalls. Plans store no such state; even planIds answer to it
  // and odd ones to any other status. Of store 6001's two initial recalls, 474308 is confirmed and
  // 474309 is not.
  const CONFIRMED = 30136
  platform.on('plan/findStoreRecallPlan', ({ data }) =>
    paged(
      records.plans
        .filter(({ storeId }) => storeId === Number(data.offlineStoreId))
        .filter(({ planId }) => planId % 2 === (Number(data.status) === CONFIRMED ? 0 : 1)),
      data,
    ).map(row),
  )
}
