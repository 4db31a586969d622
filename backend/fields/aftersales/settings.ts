/*
 * Registers the handlers for after-sales rules, customer-service staff, hotlines and the question
 * list. Cutoffs and exclusions come from afterSalesOf and are changed in place, so other holders
 * of the same objects see an edit. Hotlines and questions live in arrays that start from their
 * seeds whenever the function is called. Edits of a single cutoff, hotline or question look it up
 * first, and an unknown id is refused before anything changes.
 */
import { body, done, type Platform, refuse } from '../../platform'
import type { Member } from '../../records/accounts'
import { afterSalesOf } from '../../records/afterSales'
import { idsOf } from '../../records/cart'
import { makeChats, PLATFORM } from '../../records/chats'
import { excludedClasses } from '../../records/exclusions'
import { merchantOf } from '../../records/orders'

/**
 * paixu is text but is sorted as a number, so "10" comes after "9".
 */
interface Hotline {
  id: number
  paixu: string
  lxr: string
  lxdh: string
  starttime: string
  endtime: string
}
interface Question {
  id: number
  number: string
  question: string
  answer: string
  isUse: 0 | 1
}

/** The rules of after-sales, and how customers reach the service. */
export default function settings(platform: Platform) {
  const { shop } = platform
  const on = (path: string, answer: Parameters<Platform['on']>[1]) => platform.on(path, answer)

  const { cutoffs, excluded, problems } = afterSalesOf(platform)
  on('aftersaleCutoff/query', () => cutoffs)
  on('aftersaleCutoff/update', ({ data }) => {
    const row = cutoffs.find(({ dlid }) => dlid === Number(data.dlid)) ?? refuse('没有这个品类')
    row.jiangetianshu = Number(data.jiangetianshu)
    row.tijiaoshijian = String(data.tijiaoshijian).trim()
    return done('修改成功')
  })

  // What is never made up for twice: the buyers' refunds follow.
  on('afterSalesSettings/selectAfterSalesType', () =>
    problems.map(([ID, TEXT]) => ({ ID, TEXT, sfsb: excluded.types.has(ID) ? 101 : 100 })),
  )
  // The sent list replaces the old one as a whole, hence the clear: a type left out of lxIds is no
  // longer excluded. The Set stays the same object, which the query above reads.
  on('afterSalesSettings/afterSalesTypeSubmit', ({ data }) => {
    excluded.types.clear()
    for (const id of idsOf(data.lxIds)) excluded.types.add(id)
    return done('保存成功')
  })
  on('afterSalesSettings/selectNotAfterSalesSettingsDl', () =>
    excludedClasses(excluded.small, excluded.grades),
  )
  // One row per spec, not per goods: a name followed by 5 and 斤 reads "name 5斤". Exclusion works
  // on the spec's cphtid, so one size can be excluded while another is not.
  const goods = () =>
    shop.fresh.flatMap(({ name, specs }) =>
      specs.map(({ cphtid, smsl, smdw }) => ({ cphtid, cpName: `${name} ${smsl}${smdw}` })),
    )
  on('afterSalesSettings/selectAfterSalesSettingsCpJs', () => [
    { name: '全部商品', num: goods().length },
    { name: '不双补', num: excluded.goods.size },
  ])
  on('afterSalesSettings/selectNotAfterSalesSettingsCp', ({ data }) =>
    goods().filter(one => excluded.goods.has(one.cphtid) && one.cpName.includes(data.cpName ?? '')),
  )
  // A cpName of 1 stands for no name filter. The cut to 60 comes after both filters, so excluded
  // goods don't use up places.
  on('afterSalesSettings/selectAfterSalesSettingsCp', ({ data }) =>
    goods()
      .filter(({ cphtid }) => !excluded.goods.has(cphtid))
      .filter(({ cpName }) => Number(data.cpName) === 1 || cpName.includes(data.cpName))
      .slice(0, 60),
  )
  // Pairs each exclusion set with the ids meant for it, for adding and deleting alike. cpIds count
  // only when type is 2; otherwise just the small classes and grades are touched.
  const sets = (data: Record<string, unknown>) =>
    [
      [excluded.goods, Number(data.type) === 2 ? data.cpIds : ''],
      [excluded.small, data.xlIds],
      [excluded.grades, data.pjIds],
    ] as const
  on('afterSalesSettings/setUpCategoryAfterSalesSettings', ({ data }) => {
    for (const [set, ids] of sets(data)) for (const id of idsOf(ids)) set.add(id)
  })
  on('afterSalesSettings/deleteCategory', ({ data }) => {
    for (const [set, ids] of sets(data)) for (const id of idsOf(ids)) set.delete(id)
  })

  // Who answers customers, for a shop and for the platform.
  const chats = platform.keep(makeChats)
  // A falsy result of merchantOf falls back to merchant 2001.
  const ofShop = (member: Member, named: unknown) => merchantOf(shop, member, named) || 2001
  for (const [list, set, merchant] of [
    ['kefu/getkefu', 'kefu/addkefu', ofShop],
    ['platform/customerService/list', 'platform/customerService/setting', () => PLATFORM],
  ] as const) {
    // Agents are found by object identity, so agentsOf has to return the very objects in
    // platform.members. Type "30103" marks agents, "30104" the others, and "-1" asks for both.
    on(list, ({ data, member }) => {
      const agents = chats.agentsOf(merchant(member, data.gysId))
      return platform.members
        .filter(one => one.customerFlag === 101)
        .map(one => ({
          ryId: one.ccno,
          name: one.uname,
          avatarUrl: one.avatarUrl,
          type: agents.includes(one) ? '30103' : '30104',
        }))
        .filter(({ type }) => data.type === '-1' || type === data.type)
    })
    on(set, ({ data, member }) =>
      chats.setAgents(
        merchant(member, data.supplierId),
        String(data.ryIds).split(','),
        data.type === '30103',
      ),
    )
  }

  const hotlines: Hotline[] = [
    {
      id: 1,
      paixu: '1',
      lxr: '客服热线',
      lxdh: '0731-88880001',
      starttime: '08:00',
      endtime: '22:00',
    },
    {
      id: 2,
      paixu: '2',
      lxr: '售后热线',
      lxdh: '0731-88880002',
      starttime: '00:00',
      endtime: '23:59',
    },
  ]
  const read = (data: unknown) => body({ code: 100, msg: '', data })
  // Sorts a copy, since sort works in place and the insert below takes its new id from the last
  // element of hotlines.
  const inOrder = () => [...hotlines].sort((a, b) => Number(a.paixu) - Number(b.paixu))
  on('fuwudianhua/listdianhua', () => read(inOrder()))
  const lineOf = (id: unknown) =>
    hotlines.find(one => one.id === Number(id)) ?? refuse('没有这个电话')
  on('fuwudianhua/dianhuaxinxi', ({ data }) => read(lineOf(data.id)))
  // Translates the form's field names and leaves out the id, so an update keeps it. All five
  // fields are overwritten, even by undefined, so the form must send each of them.
  const written = (data: Record<string, string>) => ({
    paixu: data.paixu!,
    lxr: data.mingcheng!,
    lxdh: data.dianhua!,
    starttime: data.kaishishijian!,
    endtime: data.jieshushijian!,
  })
  on('fuwudianhua/insertdianhua', ({ data }) => {
    hotlines.push({ id: (hotlines.at(-1)?.id ?? 0) + 1, ...written(data) })
  })
  on('fuwudianhua/xiugaidianhua', ({ data }) => void Object.assign(lineOf(data.id), written(data)))
  // lineOf refuses an unknown id first; an indexOf of -1 would make splice remove the last
  // hotline.
  on('fuwudianhua/deldianhua', ({ data }) => {
    hotlines.splice(hotlines.indexOf(lineOf(data.id)), 1)
  })

  const phones = () => inOrder().map(({ lxr, lxdh }) => ({ name: lxr, tel: lxdh }))
  on('business/customer_service', phones)
  platform.on('web/myhome/customer_service', phones, { open: true })

  const questions: Question[] = [
    ...[
      ['几点前下单第二天送？', '每天 22:00 前下单，第二天上午送到。'],
      ['收到的菜不新鲜怎么办？', '当天在订单里申请售后，附上照片即可。'],
    ].map(([question, answer], place) => ({
      id: place + 1,
      number: String(place + 1),
      question: question!,
      answer: answer!,
      isUse: 1 as const,
    })),
  ]
  /** Those without a number come last. */
  const placeOf = ({ number }: Question) => Number(number || Number.POSITIVE_INFINITY)
  // Two questions without a number compare as Infinity - Infinity, which is NaN; sort treats that
  // as equal, so they keep the order in which they were added.
  on('QA/getQAList', () =>
    body({
      code: 200,
      msg: '',
      reslut: [...questions].sort((a, b) => placeOf(a) - placeOf(b)),
    }),
  )
  const question = (id: unknown) =>
    questions.find(one => one.id === Number(id)) ?? refuse('没有这条问答')
  // Picks the editable fields only, so an id or isUse in the request can't overwrite the stored
  // one.
  const text = ({ number, question, answer }: Question) => ({ number, question, answer })
  // With ids 1 and 2 the new one is 3, and an empty list starts at 1. New questions are in use
  // from the start.
  on('QA/addQA', ({ data }) => {
    const id = (questions.at(-1)?.id ?? 0) + 1
    questions.push({ id, ...text(data as Question), isUse: 1 })
  })
  on('QA/updateQA', ({ data }) => void Object.assign(question(data.id), text(data as Question)))
  on('QA/deleteQAById', ({ data }) => {
    questions.splice(questions.indexOf(question(data.id)), 1)
  })
  on('QA/setEnableDisable', ({ data }) => {
    question(data.id).isUse = Number(data.flag) === 1 ? 1 : 0
  })
}
