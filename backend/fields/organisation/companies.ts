/*
 * Answers requests about companies, their tree of departments, the people in it, applications to
 * join, and the stores and merchants bound to a company. The handlers share one set of records and
 * either change its entries in place or replace its lists. Directly below a company, a department
 * has the parentId -1 but a membership the unitId 0, and the code converts between the two.
 * Departments are taken down from the bottom up, and a company can go only when none are left.
 */
import type { Call } from '../../calls'
import { needs, type Platform, paged, refuse } from '../../platform'
import { isGuest } from '../../records/accounts'
import { idsOf } from '../../records/cart'
import { type Company, companiesOf, type Membership, type Unit } from '../../records/companies'
import { merchantsOf } from '../../records/merchants'
import { offlineStores } from '../../records/stores'

/** Companies, their departments and members, and what is bound to them. */
export default function companies(platform: Platform) {
  const records = companiesOf(platform)
  const { company, unit, person } = records
  // An id that no industry has gives an empty text, not an error.
  const tradeName = (id: number) =>
    merchantsOf(platform).industries.find(({ tradeId }) => tradeId === id)?.name ?? ''

  // A cjr kept with the company takes precedence over the name of the person behind cjrId.
  const headOf = ({ cjr, cjrId }: Company) => cjr ?? person(cjrId).uname
  // A company counts as the caller's own if they are its cjrId or have a membership anywhere in
  // it; it is listed once even if both hold.
  const ownCompanies = ({ ccno }: Call['member']) =>
    records.companies.filter(
      ({ qyId, cjrId }) =>
        cjrId === ccno ||
        records.memberships.some(one => one.companyId === qyId && one.ccno === ccno),
    )
  platform.on('company/selectCompanySummary', ({ member }) =>
    ownCompanies(member).map(one => ({
      ...one,
      tradeName: tradeName(one.tradeId),
      cjr: headOf(one),
    })),
  )
  platform.on('company/insertEnterprise', ({ data, member }) => {
    if (!data.qyName) refuse('请输入企业名称')
    // An empty cjr is stored as undefined because headOf falls back with ??, which would keep an
    // empty text. With sfSh 101, people who apply have to wait for a decision.
    records.companies.push({
      qyId: records.nextId(),
      name: data.qyName,
      tradeId: Number(data.tradeId) || 0,
      socialCode: data.socialCode ?? '',
      businessLicense: data.license ?? '',
      cjrId: data.createrCcno ? person(data.createrCcno).ccno : member.ccno,
      cjr: data.cjr || undefined,
      sfSh: 101,
    })
  })
  platform.on('company/updateCompany', ({ data }) => {
    const known = company(data.qyId)
    // This must come before the assignment below, which overwrites the old cjrId. When the head
    // changes, the stored name belongs to the former one and has to go.
    if (known.cjrId !== data.createrCcno) known.cjr = undefined
    Object.assign(known, {
      name: data.name,
      tradeId: Number(data.tradeId),
      socialCode: data.socialCode,
      businessLicense: data.license,
      cjrId: person(data.createrCcno).ccno,
    })
  })
  platform.on('company/updateShType', ({ data }) => {
    // Anything but 101 becomes 100, so apply can rely on these two values.
    company(data.qyId).sfSh = Number(data.sfSh) === 101 ? 101 : 100
  })
  platform.on('company/deleteCompany', ({ data }) => {
    const gone = company(data.companyId)
    if (records.units.some(({ companyId }) => companyId === gone.qyId)) refuse('企业下还有部门')
    records.companies = records.companies.filter(one => one !== gone)
  })

  // The level is filled only for the manager of the department in which the membership lies. A
  // unitId of 0 has no department, so the lookup is skipped.
  const memberRow = ({ organizeMemberId, companyId, unitId, ccno }: Membership) => ({
    id: organizeMemberId,
    companyId,
    name: person(ccno).uname,
    level: unitId && unit(unitId).managerCcno === ccno ? '部门负责人' : '',
    img: '🧑',
  })
  const unitRow = ({ id, companyId, name, level }: Unit) => ({ id, companyId, name, level })
  type Row = ReturnType<typeof unitRow> | ReturnType<typeof memberRow>
  /** Departments and members directly below; a search goes through all levels. */
  function below(companyId: number, parentId: number, keyword = ''): Row[] {
    // The company has to match as well, since top departments of all companies share the parentId
    // -1.
    const units = records.units.filter(
      one => one.companyId === companyId && one.parentId === parentId,
    )
    // Math.max turns the -1 of the top level into the 0 that memberships have there; a positive id
    // stays as it is.
    const members = records.memberships.filter(
      one => one.companyId === companyId && one.unitId === Math.max(0, parentId),
    )
    // The keyword limits the rows but not the descent, so a match is found even below a department
    // whose own name doesn't match. Without a keyword only this level is answered.
    return [
      ...named([...units.map(unitRow), ...members.map(memberRow)], keyword),
      ...(keyword ? units.flatMap(({ id }) => below(companyId, id, keyword)) : []),
    ]
  }
  // An empty keyword keeps all rows, since every text includes the empty one.
  const named = <Row extends { name: string }>(rows: Row[], keyword = '') =>
    rows.filter(({ name }) => name.includes(keyword))
  platform.on('organize/selectLevelOne', ({ data }) => {
    const found = company(data.companyId)
    const { qyId, cjrId } = found
    // The head's row is made from the company itself, not from a membership, and therefore carries
    // cjrId as its id. It has to match the keyword like the others.
    const head = {
      id: cjrId,
      companyId: qyId,
      name: headOf(found),
      level: '企业负责人',
      img: '🧑',
    }
    return [...named([head], data.keyword), ...below(qyId, -1, data.keyword)]
  })
  platform.on('organize/selectLevelMore', ({ data }) => {
    const { id, companyId } = unit(data.departmentId)
    return below(companyId, id, data.keyword)
  })
  platform.on('organize/selectNoTree', ({ data }) =>
    records.units.filter(({ companyId }) => companyId === Number(data.companyId)).map(unitRow),
  )
  platform.on('organize/add', ({ data }) => {
    if (!data.name) refuse('请输入部门名称')
    // A parent other than -1 is looked up through unit, and the id stored is that of the record
    // found, not the raw input.
    const made = {
      id: records.nextId(),
      companyId: company(data.companyId).qyId,
      parentId: Number(data.parentId) === -1 ? -1 : unit(data.parentId).id,
      level: Number(data.level),
      name: data.name,
      managerCcno: data.managerCcno ?? '',
    }
    records.units.push(made)
    // Naming a manager also makes that person a member of the new department.
    if (made.managerCcno) records.join(made.companyId, made.id, made.managerCcno)
  })
  platform.on('organize/delete', ({ data }) => {
    const gone = unit(data.organizeId)
    // Looking one level down is enough, because anything deeper hangs from a direct child.
    const holds =
      records.units.some(({ parentId }) => parentId === gone.id) ||
      records.memberships.some(({ unitId }) => unitId === gone.id)
    if (holds) refuse('部门下还有成员/部门')
    records.units = records.units.filter(one => one !== gone)
  })
  platform.on('organize/updateName', ({ data }) => {
    unit(data.organizeId).name = data.name || refuse('请输入部门名称')
  })
  platform.on('organize/move', ({ data }) => {
    const moved = unit(data.organizeId)
    // Else it stands directly below its company.
    const target = Number(data.parentId) === -1 ? undefined : unit(data.parentId)
    // Walks from the target up to the top, where no department has the id -1 and the loop ends.
    // Meeting the moved department on the way, or as the target itself, would close a circle: it
    // would be cut off from the company, and a keyword search inside it would never end.
    for (let one = target; one; one = records.units.find(({ id }) => id === one!.parentId))
      if (one === moved) refuse('不能移动到自己的下级部门')
    // The level follows from the new parent: 1 directly below the company, 3 below a department of
    // level 2.
    Object.assign(moved, { parentId: target?.id ?? -1, level: (target?.level ?? 0) + 1 })
  })

  // Gives a list of one, which memberInfo answers as it is; managerInfo takes the entry out to put
  // the company's head name on it.
  const card = (ccno: string) => [
    { name: person(ccno).uname, tel: person(ccno).phone, img: '🧑', ccno },
  ]
  platform.on('organize/managerInfo', ({ data }) => [
    { ...card(data.ccno)[0], name: headOf(company(data.companyId)) },
  ])
  const membership = (id: unknown) =>
    records.memberships.find(one => one.organizeMemberId === Number(id)) ?? refuse('没有这个成员')
  platform.on('organize/memberInfo', ({ data }) => card(membership(data.organizeMemberId).ccno))

  interface TreeNode {
    /**
     * The prefix tells the kinds apart, q- for a company, b- for a department and m- for a member,
     * so equal numbers of different kinds don't clash in one tree.
     */
    id: string
    name: string
    /**
     * A value of -1 marks a node that is not a person.
     */
    ccno: string | -1
    companyId: number
    organizeId?: number
    applyId?: number
    organizeMemberId?: number
    children: TreeNode[]
  }
  // Builds the whole tree below a parent, departments before members. It ends at departments that
  // have none below them, so it counts on move keeping circles out.
  function treeOf(companyId: number, parentId: number): TreeNode[] {
    const members = records.memberships.filter(
      one => one.companyId === companyId && one.unitId === Math.max(0, parentId),
    )
    return [
      ...records.units
        .filter(one => one.companyId === companyId && one.parentId === parentId)
        .map(({ id, name }) => ({
          id: `b-${id}`,
          name,
          ccno: -1 as const,
          companyId,
          organizeId: id,
          children: treeOf(companyId, id),
        })),
      ...members.map(({ organizeMemberId, ccno, applyId }) => ({
        id: `m-${organizeMemberId}`,
        name: person(ccno).uname,
        ccno,
        companyId,
        applyId,
        organizeMemberId,
        children: [],
      })),
    ]
  }
  platform.on('organize/membernottree', ({ member }) =>
    ownCompanies(member).map(({ qyId, name }) => ({
      id: `q-${qyId}`,
      name,
      ccno: -1,
      companyId: qyId,
      children: treeOf(qyId, -1),
    })),
  )
  platform.on('organize/memberadd', ({ data }) => {
    needs(data, 'applyId')
    const target = unit(data.organizeId)
    const moved = idsOf(data.organizeMemberId)
    if (!moved.length) refuse('请选择成员')
    // The ccno sent must name the people of these memberships in the same order, joined by commas:
    // a and b need "a,b". The check comes before the loop, so a mismatch moves nobody.
    if (String(data.ccno) !== moved.map(id => membership(id).ccno).join()) refuse('没有这个成员')
    // The company follows the department, so that the two stay in step.
    for (const id of moved)
      Object.assign(membership(id), { unitId: target.id, companyId: target.companyId })
  })
  platform.on('organize/memberDelete', ({ data }) => {
    // All ids are looked up before anything is removed, so an unknown one refuses the whole
    // request.
    const gone = idsOf(data.organizeMemberIds).map(membership)
    records.memberships = records.memberships.filter(one => !gone.includes(one))
  })
  platform.on('organize/setManager', ({ data }) => {
    unit(data.organizeId).managerCcno = membership(data.organizeMemberId).ccno
  })
  platform.on('organize/setStoreManager', ({ data }) => {
    // This keeps the id of the membership, whereas managerCcno holds the ccno of the person.
    unit(data.organizeId).storeHead = membership(data.organizeMemberId).organizeMemberId
  })

  const stores = () =>
    offlineStores.map(({ offlineStoreId, offlineStoreName, address }) => ({
      storeId: offlineStoreId,
      storeName: offlineStoreName,
      storeAddress: address,
      tradeName: '自助店',
      num: 3,
      hyid: 10,
    }))
  // Shops with hyid 10 are left out, the value that the rows of stores carry, so the two lists
  // stay apart. The boss is made from the first character of the name: 好味店 gives 好老板.
  const merchants = () =>
    platform.shop.shops
      .filter(({ hyid }) => hyid !== 10)
      .map(({ shid, name, hyid }) => ({
        merchantId: shid,
        merchantName: name,
        boss: `${name.slice(0, 1)}老板`,
        hyid,
      }))
  // Without a tradeId all trades pass. The keyword is searched in the JSON of the row, so it can
  // match an id or an address as well as a name.
  const wanted = <Row extends { hyid: number }>(rows: Row[], { keyword, tradeId }: Call['data']) =>
    rows
      .filter(row => !tradeId || row.hyid === Number(tradeId))
      .filter(row => JSON.stringify(row).includes(keyword ?? ''))
  platform.on('company/allStoreList', ({ data }) => paged(wanted(stores(), data), data))
  platform.on('company/allMerchantList', ({ data }) => paged(wanted(merchants(), data), data))
  platform.on('company/storeAndMerchantList', ({ data }) => {
    // Ids are collected for one type only, since a store and a merchant may have the same number.
    const bound = records.bindings
      .filter(one => one.companyId === Number(data.companyId) && one.type === Number(data.type))
      .map(({ id }) => id)
    return Number(data.type) === 1
      ? wanted(stores(), data).filter(({ storeId }) => bound.includes(storeId))
      : wanted(merchants(), data).filter(({ merchantId }) => bound.includes(merchantId))
  })
  // Makes the handler for one type, 1 for stores and 2 for merchants; field names the entry of the
  // request that lists the ids.
  const bind =
    (type: 1 | 2, field: string) =>
    ({ data }: Call) => {
      const ids = idsOf(data[field])
      if (!ids.length) refuse('请选择要绑定的对象')
      const { qyId: companyId } = company(data.companyId)
      const { id: unitId } = unit(data.organizeId)
      // What is already bound to the company is skipped, even if under another department, so
      // repeating a request adds no duplicates.
      for (const id of ids)
        if (
          !records.bindings.some(
            one => one.companyId === companyId && one.type === type && one.id === id,
          )
        )
          records.bindings.push({ companyId, unitId, type, id })
    }
  platform.on('company/bindStore', bind(1, 'storeIds'))
  platform.on('company/bindMerchant', bind(2, 'merchantIds'))
  platform.on('company/unbindStoreAndMerchant', ({ data }) => {
    const ids = idsOf(data.ids)
    // A binding stays if its type, its id or its company differs from the request. Without a
    // companyId the last test falls away, and the ids are unbound from all companies.
    records.bindings = records.bindings.filter(
      one =>
        one.type !== Number(data.type) ||
        !ids.includes(one.id) ||
        (data.companyId && one.companyId !== Number(data.companyId)),
    )
  })

  // Puts the common prefix before the path, so that apply is registered as applymember/apply.
  const on: Platform['on'] = (path, handler) => platform.on(`applymember/${path}`, handler)
  on('invite', ({ data, member }) =>
    ownCompanies(member)
      .filter(({ qyId }) => !data.companyId || qyId === Number(data.companyId))
      .map(({ qyId, name }) => ({
        companyId: qyId,
        companyName: name,
        organizeId: data.organizeId ?? '',
        ccno: member.ccno,
      })),
  )
  on('sqjl', ({ data, member }) => {
    const own = ownCompanies(member).map(({ qyId }) => qyId)
    // Without a companyId, the applications to all companies of the caller are listed.
    return records.applications
      .filter(({ companyId }) =>
        data.companyId ? companyId === Number(data.companyId) : own.includes(companyId),
      )
      .map(({ applyId, ccno, state }) => ({
        applyId,
        c1: applyId,
        name: person(ccno).uname,
        state,
      }))
  })
  on('shenhe', ({ data }) => {
    const application =
      records.applications.find(({ applyId }) => applyId === Number(data.sqid)) ??
      refuse('没有这条申请')
    // State 0 means still waiting, so any other value is a decision already made; this keeps an
    // application from being accepted twice.
    if (application.state) refuse('该申请已处理')
    const { companyId, unitId, ccno, applyId } = application
    // Joining comes before the state is set, so an error in join leaves the application waiting.
    // An shzt other than 1 turns it down with state 2.
    if (Number(data.shzt) === 1) records.join(companyId, unitId, ccno, applyId)
    application.state = Number(data.shzt) === 1 ? 1 : 2
  })
  // Joins at once, without an application and whatever sfSh says. A missing organizeId becomes 0,
  // directly below the company.
  on('telAdd', ({ data }) =>
    records.join(company(data.companyId).qyId, Number(data.organizeId) || 0, data.ccno),
  )
  on('company', ({ data }) => {
    const { qyId, name } = company(data.companyId)
    return { companyId: qyId, companyName: name }
  })
  on('apply', ({ data, member }) => {
    if (isGuest(member)) refuse('请先登录', 401)
    const { qyId, sfSh } = company(data.companyId)
    const unitId = Number(data.organizeId) || 0
    if (sfSh === 100) return records.join(qyId, unitId, member.ccno)
    // Only an application that still waits blocks a new one; after a decision the same person may
    // apply again.
    const waits = records.applications.some(
      one => one.companyId === qyId && one.ccno === member.ccno && !one.state,
    )
    if (waits) refuse('您已提交申请，请等待审核')
    const applyId = records.nextId()
    records.applications.push({
      applyId,
      companyId: qyId,
      unitId,
      ccno: member.ccno,
      state: 0,
    })
  })
}
