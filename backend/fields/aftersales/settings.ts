import { body, type Platform, refuse } from '../../platform'
import { idsOf } from '../../records/cart'
import { bigClasses, smallClasses } from '../../records/goods'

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

  const cutoffs = bigClasses.map(({ id, text }, place) => ({
    ...{ dlid: id, dlmc: text, jiangetianshu: place % 3, tijiaoshijian: '18:00:00' },
  }))
  on('aftersaleCutoff/query', () => cutoffs)
  on('aftersaleCutoff/update', ({ data }) => {
    const row = cutoffs.find(({ dlid }) => dlid === Number(data.dlid)) ?? refuse('没有这个品类')
    row.jiangetianshu = Number(data.jiangetianshu)
    row.tijiaoshijian = String(data.tijiaoshijian).trim()
    return body({ code: 200, msg: '修改成功', data: null })
  })

  // What is never made up for twice.
  const types = ['质量问题', '缺货', '少货', '错货', '延误'].map((TEXT, place) => ({
    ...{ ID: 2189 + place, TEXT, sfsb: place > 2 ? 101 : 100 },
  }))
  const excluded = { classes: new Map<number, number[]>(), goods: new Set<number>() }
  const smallOf = (id: number) =>
    bigClasses
      .flatMap(big => smallClasses(big.id).map(small => ({ big, small })))
      .find(({ small }) => small.id === id)
  excluded.classes.set(bigClasses[0]!.id, [smallClasses(bigClasses[0]!.id)[0]!.id])
  on('afterSalesSettings/selectAfterSalesType', () => types)
  on('afterSalesSettings/afterSalesTypeSubmit', ({ data }) => {
    const ids = idsOf(data.lxIds)
    for (const type of types) type.sfsb = ids.includes(type.ID) ? 101 : 100
    return body({ code: 200, msg: '保存成功', data: null })
  })
  /** Grades are numbered below their big class. */
  const nameOf = (id: number) =>
    smallOf(id)?.small.text ?? ['一级', '二级', '三级'][(id % 100) - 1] ?? String(id)
  on('afterSalesSettings/selectNotAfterSalesSettingsDl', () =>
    [...excluded.classes]
      .filter(([, ids]) => ids.length)
      .map(([big_type_id, ids]) => ({
        ...{ big_type_id, big_type_name: bigClasses.find(({ id }) => id === big_type_id)?.text },
        children: ids.map(id => ({ small_type_id: id, small_type_name: nameOf(id) })),
      })),
  )
  const goods = shop.fresh.flatMap(({ name, specs: [spec] }) =>
    spec ? [{ cphtid: spec.cphtid, cpName: name }] : [],
  )
  on('afterSalesSettings/selectNotAfterSalesSettingsCp', ({ data }) =>
    goods.filter(one => excluded.goods.has(one.cphtid) && one.cpName.includes(data.cpName ?? '')),
  )
  on('afterSalesSettings/selectAfterSalesSettingsCp', ({ data }) =>
    goods
      .filter(({ cphtid }) => !excluded.goods.has(cphtid))
      .filter(({ cpName }) => Number(data.cpName) === 1 || cpName.includes(data.cpName))
      .slice(0, 60),
  )
  on('afterSalesSettings/setUpCategoryAfterSalesSettings', ({ data }) => {
    for (const id of idsOf(data.cpIds)) excluded.goods.add(id)
    for (const id of [...idsOf(data.xlIds), ...idsOf(data.pjIds)]) {
      const big = smallOf(id)?.big.id ?? Math.floor(id / 100)
      const known = excluded.classes.get(big) ?? []
      if (!known.includes(id)) excluded.classes.set(big, [...known, id])
    }
  })
  on('afterSalesSettings/deleteCategory', ({ data }) => {
    const ids = [...idsOf(data.xlIds), ...idsOf(data.pjIds)]
    if (Number(data.type) === 2) for (const id of idsOf(data.cpIds)) excluded.goods.delete(id)
    else
      for (const big of idsOf(data.cpIds))
        excluded.classes.set(
          big,
          (excluded.classes.get(big) ?? []).filter(id => !ids.includes(id)),
        )
  })

  // Who answers customers, for a shop and for the platform.
  for (const [list, set] of [
    ['kefu/getkefu', 'kefu/addkefu'],
    ['platform/customerService/list', 'platform/customerService/setting'],
  ] as const) {
    const agents = new Set(['VM100003'])
    const staff = platform.members.filter(({ customerFlag }) => customerFlag === 101)
    on(list, ({ data }) =>
      staff
        .map(({ ccno, uname, avatarUrl }) => ({
          ...{ ryId: ccno, name: uname, avatarUrl, type: agents.has(ccno) ? '30103' : '30104' },
        }))
        .filter(({ type }) => data.type === '-1' || type === data.type),
    )
    on(set, ({ data }) => {
      for (const id of String(data.ryIds).split(','))
        data.type === '30103' ? agents.add(id) : agents.delete(id)
    })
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
  on('fuwudianhua/listdianhua', () => read(hotlines))
  const lineOf = (id: unknown) =>
    hotlines.find(one => one.id === Number(id)) ?? refuse('没有这个电话')
  on('fuwudianhua/dianhuaxinxi', ({ data }) => read(lineOf(data.id)))
  const written = (data: Record<string, string>) => ({
    ...{ paixu: data.paixu!, lxr: data.mingcheng!, lxdh: data.dianhua! },
    ...{ starttime: data.kaishishijian!, endtime: data.jieshushijian! },
  })
  on('fuwudianhua/insertdianhua', ({ data }) => {
    hotlines.push({ id: (hotlines.at(-1)?.id ?? 0) + 1, ...written(data) })
  })
  on('fuwudianhua/xiugaidianhua', ({ data }) => void Object.assign(lineOf(data.id), written(data)))
  on('fuwudianhua/deldianhua', ({ data }) => {
    hotlines.splice(hotlines.indexOf(lineOf(data.id)), 1)
  })

  on('business/customer_service', () => hotlines.map(({ lxdh }) => ({ tel: lxdh })))

  const questions: Question[] = [
    ...[
      ['几点前下单第二天送？', '每天 22:00 前下单，第二天上午送到。'],
      ['收到的菜不新鲜怎么办？', '当天在订单里申请售后，附上照片即可。'],
    ].map(([question, answer], place) => ({
      ...{ id: place + 1, number: String(place + 1), question: question!, answer: answer! },
      isUse: 1 as const,
    })),
  ]
  on('QA/getQAList', () => body({ code: 200, msg: '', reslut: questions }))
  const question = (id: unknown) =>
    questions.find(one => one.id === Number(id)) ?? refuse('没有这条问答')
  const text = ({ number, question, answer }: Question) => ({ number, question, answer })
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
