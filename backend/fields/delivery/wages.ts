/*
 * Answers three groups of calls about delivery costs: wage records handed in for review, daily
 * driver wages not yet handed in, and the delivery fees of small orders. The IncreaseInventory
 * calls and the first other/ calls read the same records array, so a record withdrawn by one side
 * disappears for the other. The daily wages and the fees are created when wages runs and live in
 * its closure, where the update and delete handlers change them in place.
 */
import { minus, money, sum } from '@/common/amount'
import { shiftDays, today } from '@/common/period'
import { body, type Platform, refuse } from '../../platform'
import { paid, type WageRecord, wagesOf } from '../../records/wages'

/**
 * The keys are the states as the records store them; the payers' numbers have to be translated
 * into these before comparing.
 */
const results: Record<number, string> = { 1622: '待处理', 1623: '通过', 1624: '驳回' }
/** The same states under the numbers of those who pay. */
const payerStates: Record<number, number> = { 1470: 1622, 1471: 1623, 1472: 1624 }
const kinds: Record<number, string> = { 1628: '分拣工资', 1629: '配送工资' }

/** What staff hand in to be paid, and what becomes of it. */
export default function wages(platform: Platform) {
  const { records } = wagesOf(platform)
  const recordOf = (id: unknown) =>
    records.find(record => record.id === Number(id)) ?? refuse('没有这条记录')
  // The review has a single step, so the list has one entry. Its time stays empty while the record
  // is pending, since record.time is also shown as the time of submission.
  const steps = ({ state, time }: WageRecord) => [
    { xm: platform.member('manager').uname, zt: results[state], sj: state === 1622 ? '' : time },
  ]

  // The type and both states are compared strictly, so they must arrive as numbers. The date works
  // as a prefix: '2030-05' takes the whole month, and leaving it out takes every record.
  platform.on('IncreaseInventory/RecordSummary', ({ data }) =>
    records
      .filter(
        ({ type, state }) => type === data.type && [data.shType1, data.shType2].includes(state),
      )
      .filter(({ time }) => time.startsWith(data.rq ?? ''))
      .map(record => ({
        id: record.id,
        sqr: record.person,
        sqtime: record.time,
        totalPrice: money(paid(record)),
      })),
  )
  platform.on('IncreaseInventory/RecordDetailed', ({ data }) => {
    const record = recordOf(data.gzId)
    return {
      recordDetailedTopVo: { tjr: record.person, tjSj: record.time },
      recordDetailedHzVo: record.days.map(({ day, count }) => ({
        rq: day,
        sl: count,
        yf: money(paid(record)),
      })),
      recordDetailedListVos: record.people.map(one => ({
        gzr: one.name,
        shouji: one.phone,
        sf: one.wage,
        yf: minus(one.wage, one.deducted),
      })),
    }
  })
  platform.on('IncreaseInventory/ToExamine', ({ data }) => ({
    toExamineRyVo: steps(recordOf(data.gzId)),
  }))
  // Only a pending record can be withdrawn. The splice changes the shared array itself, which the
  // other handlers read through the same reference; a filtered copy would leave them with the old
  // list.
  platform.on('IncreaseInventory/cancelSubmission', ({ data }) => {
    const record = recordOf(data.gzId)
    if (record.state !== 1622) refuse('已经审核，不能取消')
    records.splice(records.indexOf(record), 1)
  })

  // Those who pay see the same records.
  platform.on('other/08sn05', ({ data }) => {
    const passed = records.filter(({ state, time }) => state === 1623 && time.startsWith(data.yue))
    // Once any record has passed in the month, all four types get a row, with a zero sum where
    // nothing was paid. Without one the list is empty rather than four zeros.
    const list = [1628, 1629, 1630, 1647].map(fytypeid => ({
      fytypeid,
      money: money(sum(passed.filter(({ type }) => type === fytypeid).map(paid))),
    }))
    return body({ code: 200, msg: '', list: passed.length ? list : [] })
  })
  platform.on('other/08sn08_08sn07', ({ data }) => {
    // A state outside payerStates translates to undefined, which equals no record's state, so the
    // list comes back empty.
    const found = records.filter(({ state }) => state === payerStates[Number(data.state)])
    const list = found.map(record => ({
      sqtime: record.time,
      list: [
        {
          fytype: kinds[record.type],
          tjdate: record.days[0]!.day,
          仓库名称: '省仓',
          totalPrice: money(paid(record)),
          sqr: record.person,
          c46184: record.id,
        },
      ],
    }))
    return body({ code: 200, msg: '', list })
  })
  platform.on('other/990601', ({ data }) => {
    const record = recordOf(data.rid)
    const head = {
      tjr: record.person,
      人数: record.people.length,
      包裹数: record.days[0]!.count,
      总金额: money(paid(record)),
    }
    return body({ code: 200, msg: '', list: [head] })
  })
  platform.on('other/990602', ({ data }) => {
    const record = recordOf(data.rid)
    // The key is searched in name and phone joined together, so part of either one finds the
    // person.
    const list1 = record.people
      .filter(({ name, phone }) => `${name}${phone}`.includes(data.key))
      .map(one => ({
        gzr: one.name,
        shouji: one.phone,
        应发工资: one.wage,
        扣款金额: one.deducted,
        时长: one.hours,
        统计日期: record.days[0]!.day,
        备注: '',
      }))
    return body({ code: 200, msg: '', list1 })
  })
  platform.on('other/990608', ({ data }) => {
    const list = steps(recordOf(data.rid)).map(({ xm, zt, sj }) => ({
      审核人: xm,
      状态: zt,
      审核时间: sj,
    }))
    return body({ code: 200, msg: '', list })
  })

  // Deliveries by day, before they are handed in.
  const days = [0, 1, 2].map(place => ({
    rq: shiftDays(today(), -place),
    list: ['周海', '邓强', '谢军'].slice(place).map((ryName, line) => ({
      gzId: 7101 + place * 10 + line,
      ryName,
      sjHm: `1370000102${line}`,
      sc: 11 + line,
      sfGz: 240 - 15 * line,
      kk: 10 * line,
    })),
  }))
  // The bounds compare as text: '' sorts before every date and '9' after any year starting with a
  // lower digit, so a missing bound leaves that side open. Net wages are worked out on each call
  // and follow later updates: 225 less 10 gives 215. A day whose entries were all deleted is left
  // out.
  platform.on('other/deliveryRegistration/list', ({ data }) =>
    days
      .filter(({ rq, list }) => list.length && rq >= (data.kssj || '') && rq <= (data.jssj || '9'))
      .map(({ rq, list }) => ({
        rq,
        list: list.map(one => ({ ...one, yfGz: minus(one.sfGz, one.kk) })),
        zsc: sum(list.map(({ sc }) => sc)),
        je: money(sum(list.map(({ sfGz, kk }) => minus(sfGz, kk)))),
      })),
  )
  // Ids are unique across days because each day back adds 10: the second person of yesterday's
  // list gets 7101 + 10 + 1 = 7112.
  const dayOf = (id: unknown) =>
    days.find(({ list }) => list.some(({ gzId }) => gzId === Number(id))) ?? refuse('没有这条记录')
  platform.on('other/deliveryRegistration/update', ({ data }) => {
    // The assertion holds because dayOf has just found a day whose list contains this id, or
    // refused.
    const person = dayOf(data.gzId).list.find(({ gzId }) => gzId === Number(data.gzId))!
    Object.assign(person, { sfGz: Number(data.sfGz), kk: Number(data.kk) })
  })
  platform.on('other/deliveryRegistration/delete', ({ data }) => {
    const day = dayOf(data.gzId)
    // The list is replaced on the day object, which stays in days even when its list becomes
    // empty.
    day.list = day.list.filter(({ gzId }) => gzId !== Number(data.gzId))
  })

  // What small orders pay for their delivery.
  const fees = [
    { id: 1, name: '企业包邮费', value: '6.60' },
    { id: 2, name: '家庭包邮费', value: '5.20' },
  ]
  platform.on('driver/shezhibfylist', () => fees)
  platform.on('driver/shezhibfyupdate', ({ data }) => {
    const fee = fees.find(({ id }) => id === Number(data.id)) ?? refuse('没有这项设置')
    // Takes whole amounts or one to two decimals: '12' and '6.6' pass, while '6.605', '.5' and
    // '-1' are refused before the fee is touched.
    if (!/^\d+(\.\d{1,2})?$/.test(data.money)) refuse('金额不正确')
    fee.value = money(data.money)
  })
}
