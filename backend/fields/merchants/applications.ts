/*
 * Takes applications from the form through confirmation and review, and then manages the merchants
 * that have joined. List requests run through one chain: matching narrows the merchants by what
 * was sent, a tab narrows them by status, and newest sorts, pages and turns them into rows. An
 * application waiting for confirmation must be confirmed by a second recruiter before it can be
 * reviewed, unless automatic review approves it on submission. The data itself belongs to shared
 * records, which the handlers change in place.
 */
import { body, type Call, needs, type Platform, paged, refuse } from '../../platform'
import { idsOf } from '../../records/cart'
import { bigClasses, EVERYTHING } from '../../records/goods'
import { type Detail, type Merchant, merchantsOf } from '../../records/merchants'
import { regionName } from '../../records/regions'
import { supplierGoodsOf } from '../../records/supplierGoods'

/**
 * Keyed by the source of an application, which the lists also compare with the type that is sent.
 */
const sources = { 1: '我要开店', 2: '招商', 3: '司机入驻' }

/** The states that each list sorts its rows into. */
const recruiterTabs = {
  审核中: ['待处理', '待确认'],
  已审核: ['通过', '拒绝'],
  待完善: ['草稿箱'],
}
/**
 * Positions give the statusId here too. Applications in 待确认 or 草稿箱 belong to neither tab and are
 * counted only under 全部.
 */
const reviewTabs = { 待审核: ['待处理'], 已审核: ['通过', '拒绝'] }

/** Applications to join the platform, from the form to the review. */
export default function applications(platform: Platform) {
  const records = merchantsOf(platform)
  const { industries, groups } = records
  const { members } = platform
  const nameOf = (ccno: string) => members.find(member => member.ccno === ccno)?.uname ?? ''

  // Flattens a merchant for the lists. The driver's fields stay undefined when no driver has the
  // driverId, and the short name gives way to the full one when it is missing or empty.
  function row({ merchantId, source, status, submitter, submitted, notes, ...more }: Merchant) {
    const { detail, driverId, enableFlag } = more
    const driver = records.drivers.find(one => one.driverId === driverId)
    return {
      merchantId,
      merchantName: detail.gysjc || detail.gysmc,
      status,
      types: sources[source],
      type: source === 3 ? '司机' : '商家',
      tradeName: industries.find(({ tradeId }) => tradeId === detail.tradeId)?.name,
      address: detail.address,
      cityName: driver?.cityName,
      driverAge: driver?.driverAge,
      driverId,
      discount: detail.discount,
      submitTime: submitted,
      submitter: nameOf(submitter),
      notes,
      num: detail.merchantRys?.length ?? 0,
      enableFlag,
    }
  }

  // Each condition applies only if its value was sent. Dates are cut to ten characters, so both
  // end days count in full. The keyword is searched in the finished row as JSON text, so it also
  // finds what row adds, such as the submitter's name or the industry.
  function matching({ data }: Call, merchants: Merchant[]) {
    const { province, city, area, tradeId, type, keyword = '', submitPeo } = data
    const { beginTime, endTime, ccno } = data
    return merchants
      .filter(({ submitted }) => !beginTime || submitted.slice(0, 10) >= beginTime.slice(0, 10))
      .filter(({ submitted }) => !endTime || submitted.slice(0, 10) <= endTime.slice(0, 10))
      .filter(({ submitter }) => !ccno || submitter === ccno)
      .filter(({ source }) => !type || source === Number(type))
      .filter(({ submitter }) => !submitPeo || submitter === submitPeo)
      .filter(({ detail }) => !tradeId || detail.tradeId === Number(tradeId))
      .filter(({ detail }) => !province || String(detail.province_id) === String(province))
      .filter(({ detail }) => !city || String(detail.city_id) === String(city))
      .filter(({ detail }) => !area || String(detail.county_id) === String(area))
      .filter(merchant => JSON.stringify(row(merchant)).includes(keyword))
  }
  // Numbers the tabs from 1 in the order of the keys; inTab turns the number back into a position,
  // so the two must change together.
  const tabs = (rows: Merchant[], states: Record<string, string[]>) => [
    { status: '全部', statusId: '', num: rows.length },
    ...Object.entries(states).map(([status, covers], index) => ({
      status,
      statusId: index + 1,
      num: rows.filter(one => covers.includes(one.status)).length,
    })),
  ]
  // Sorts oldest first unless submitTimeSort is 2. Rows are built after paging, so only those on
  // the page are worked out.
  function newest({ data }: Call, rows: Merchant[]) {
    const sorted = [...rows].sort((one, other) => one.submitted.localeCompare(other.submitted))
    if (Number(data.submitTimeSort) === 2) sorted.reverse()
    return paged(sorted, data).map(row)
  }
  // An empty statusId becomes position -1, finds no group and lets every status pass.
  const inTab = (states: Record<string, string[]>, statusId: unknown) => {
    const covers = Object.values(states)[Number(statusId) - 1]
    return ({ status }: Merchant) => !covers || covers.includes(status)
  }
  // This is the array held by the records, not a copy, and every list below reads it at the time
  // of the request.
  const { merchants } = records
  /** What recruiters have brought in is theirs to see; a shop or driver sees their own. */
  const submitted = ({ data, member }: Call) =>
    merchants.filter(
      ({ source, submitter }) =>
        source === Number(data.type) && (source === 2 || submitter === member.ccno),
    )

  platform.on('allOrder/allTradeList', records.openIndustries)
  // The counts leave statusId out of account, so the numbers on the tabs stay the same whichever
  // tab is open.
  platform.on('merchant/merchantStatusList', call =>
    tabs(matching(call, submitted(call)), recruiterTabs),
  )
  platform.on('merchant/merchantList', call =>
    newest(call, matching(call, submitted(call)).filter(inTab(recruiterTabs, call.data.statusId))),
  )
  platform.on('merchant/allMerchantStatusList', call => tabs(matching(call, merchants), reviewTabs))
  platform.on('merchant/merchantCheckList', call =>
    newest(call, matching(call, merchants).filter(inTab(reviewTabs, call.data.statusId))),
  )
  // Lists each submitter once, as the choices for the submitPeo filter in matching.
  platform.on('merchant/submitPeo', ({ data }) =>
    [...new Set(merchants.map(({ submitter }) => submitter))]
      .map(ccno => ({ ccno, name: nameOf(ccno) }))
      .filter(({ name }) => name.includes(data.keyword ?? '')),
  )

  // find is handed over without its object, as remove is below, so neither may rely on this.
  const chosen = (ids: unknown) => idsOf(ids).map(records.find)
  platform.on('merchant/ratioConfirm', ({ data, member: { ccno } }) => {
    const waiting = chosen(data.merchantIds).filter(({ status }) => status === '待确认')
    if (!waiting.length) refuse('所选商户无需确认')
    // Confirming takes a second person: if A submitted and B is the other recruiter, B's request
    // moves the application on and A's is refused. In a mixed selection those that don't qualify
    // are left as they were, without a message.
    const own = waiting.filter(one => one.submitter !== ccno && records.isRecruiter(one, ccno))
    if (!own.length) refuse('只有申请里的另一位招商人员可以确认')
    for (const merchant of own) merchant.status = '待处理'
  })
  // Serves both deleteReject and deleteMerchant, so a change here affects applications and joined
  // merchants alike.
  const remove = ({ data }: Call) => chosen(data.merchantIds).forEach(records.remove)
  platform.on('merchant/deleteReject', remove)
  platform.on('merchant/checkMerchant', ({ data, member }) => {
    // Applications still in 待确认 aren't picked up here; they have to go through ratioConfirm first.
    // Those already decided are skipped, and the request is refused only if none is left.
    const waiting = chosen(data.merchantIds).filter(({ status }) => status === '待处理')
    if (!waiting.length) refuse('所选申请已审核')
    for (const merchant of waiting) {
      merchant.notes = data.notes ?? ''
      // Any type other than 1 is a rejection. Approval goes through the records, while a rejection
      // only sets the status.
      if (Number(data.type) === 1) records.approve(merchant)
      else merchant.status = '拒绝'
      records.record(merchant, member.ccno, Number(data.type) === 1 ? '通过了申请' : '驳回了申请')
    }
  })

  // The setting is a property of a shared object. Change the property and keep the object, or the
  // other holders won't see the change.
  const { review } = supplierGoodsOf(platform)
  // 100 stands for automatic review and 101 for review by hand; modifyAutomaticCheck takes the
  // same 100.
  platform.on('merchant/automaticCheck', () => (review.automatic ? 100 : 101))
  platform.on('merchant/modifyAutomaticCheck', ({ data }) => {
    review.automatic = Number(data.type) === 100
  })
  platform.on('merchant/submitMerchant', ({ data, member }) => {
    const merchant = records.add(data, member.ccno)
    // The setting is read at submission, so switching it on later doesn't approve what is already
    // waiting.
    if (!review.automatic) return { status: '提交成功,审核中' }
    records.approve(merchant)
    return { status: '提交成功,已通过' }
  })
  platform.on('merchant/modifyMerchant', ({ data, member }) => {
    const merchant = records.find(data.merchantId)
    // The earlier detail is passed along as the basis for the new one.
    merchant.detail = records.detailOf(data, merchant.detail)
    // Editing sends a rejected application or a draft to review. Other states stay, so a merchant
    // that has joined remains so after a change.
    if (['拒绝', '草稿箱'].includes(merchant.status)) merchant.status = '待处理'
    // Comes after the new detail is in place, so that it works from the changed data.
    records.show(merchant)
    records.record(merchant, member.ccno, '修改了资料')
    return null
  })
  platform.on('merchant/merchantDetail/:id', ({ data }) => records.find(data.id).detail)

  // The common form for a person in the three answers below; attractRyId carries the memberId, not
  // the ccno.
  const staff = ({ uname, ccno, phone, memberId }: (typeof members)[number]) => ({
    name: uname,
    ccno,
    tel: phone,
    attractRyId: memberId,
  })
  platform.on('merchant/selfInfo', ({ member }) => staff(member))
  // Needs the exact phone number and answers null, not a refusal, when nobody has it.
  platform.on('merchant/telInfo', ({ data }) => {
    const found = members.find(({ phone }) => phone === data.tel)
    return found ? staff(found) : null
  })
  // Only sales and manager accounts can be chosen as recruiters.
  platform.on('merchant/attractMerchantRy', ({ data }) =>
    members
      .filter(({ account }) => ['sales', 'manager'].includes(account))
      .map(staff)
      .filter(({ name, tel }) => `${name}${tel}`.includes(data.keyword ?? '')),
  )

  // Despite the field names, city_id and city_name carry an industry's id and name.
  platform.on('merchant/base/industrylist', () =>
    records.openIndustries().map(({ tradeId, name }) => ({ city_id: tradeId, city_name: name })),
  )
  const typesOf: Record<string, string[]> = {
    1: ['蔬菜', '肉禽', '水产', '粮油'],
    2: ['湘菜', '快餐', '早餐'],
    9: ['咖啡', '奶茶'],
  }
  // Ids are built from the industry: 2 gives 21, 22 and 23, and an industry without a list, such
  // as 4, gets the single class 41. An eleventh class for industry 2 would take 31, the first id
  // of industry 3.
  const bigTypes = (hyid: number) =>
    (typesOf[hyid] ?? ['综合']).map((text, place) => ({ id: hyid * 10 + place + 1, text }))
  platform.on('merchant/base/big_type/list', ({ data }) => {
    // A city's goods have classes of their own, whatever the industry.
    const ofGoods = bigClasses.filter(({ id }) => id !== EVERYTHING)
    // The city counts only when no industry is sent. hyid may name several industries, whose
    // classes are then joined in one list.
    const ofCity = data.city_id && !data.hyid
    const types = ofCity ? ofGoods : idsOf(data.hyid).flatMap(bigTypes)
    return types.map(({ id, text }) => ({ big_type_id: id, big_type_name: text }))
  })

  const areas = ['湘A', '湘B', '湘C'].map((name, place) => ({ id: place + 1, name }))
  platform.on('merchant/driver/carAreaList', ({ data }) =>
    areas.filter(({ name }) => name.includes(data.keyword)),
  )
  // Answers with a list of one driver, or an empty one if the id is unknown.
  platform.on('merchant/driver/driverDetail', ({ data }) =>
    records.drivers.filter(({ driverId }) => driverId === Number(data.driverId)),
  )
  platform.on('merchant/driver/submitDriver', ({ data }) => {
    const { idcard_Back, idcard_Front, ...sent } = data as Detail
    const known = records.drivers.find(({ driverId }) => driverId === Number(data.driverId))
    // What was sent overrides what is known, but driverId comes last so that the id sent in the
    // form can't replace the stored number. A new driver gets 8100 plus the number of drivers:
    // with five on record, 8105.
    const driver = {
      ...known,
      ...sent,
      IDCard_Back: idcard_Back,
      IDCard_Front: idcard_Front,
      cityName: regionName(data.cityId),
      driverId: known?.driverId ?? 8100 + records.drivers.length,
    }
    // Updates the existing object instead of replacing it, so whatever else holds that driver sees
    // the change.
    if (known) Object.assign(known, driver)
    else records.drivers.push(driver)
    return driver.driverId
  })

  // Merchants that have joined.
  const joined = () => merchants.filter(({ status }) => status === '通过')
  // Here the statusId is the flag itself, not a position as in tabs, so merchantManageList
  // compares it directly.
  const flags = { 运营中: 100, 禁用中: 101 }
  platform.on('merchant/enableStatus', call => {
    const rows = matching(call, joined())
    return [
      { status: '全部', statusId: '', num: rows.length },
      ...Object.entries(flags).map(([status, flag]) => ({
        status,
        statusId: flag,
        num: rows.filter(({ enableFlag }) => enableFlag === flag).length,
      })),
    ]
  })
  // Unlike the other lists, this one wraps its page in a data field.
  platform.on('merchant/merchantManageList', call => ({
    data: newest(
      call,
      matching(call, joined()).filter(
        ({ enableFlag }) => !call.data.statusId || enableFlag === Number(call.data.statusId),
      ),
    ),
  }))
  platform.on('merchant/modifyEnableStatus', ({ data }) => {
    for (const merchant of chosen(data.merchantIds)) records.enable(merchant, data.status)
  })
  platform.on('merchant/deleteMerchant', remove)
  platform.on('supplier/addPersonnel', ({ data }) => {
    const merchant = records.find(data.gysId)
    const { detail } = merchant
    // ryId holds a ccno, as handed out by getSupplierPersonnelByPhone.
    const person = members.find(({ ccno }) => ccno === data.ryId) ?? refuse('没有这个人员')
    if (detail.merchantRys.some(({ id }: Detail) => id === person.ccno)) refuse('该人员已是成员')
    detail.merchantRys.push({ id: person.ccno, name: person.uname, tel: person.phone })
    const front = platform.shop.shops.find(({ shid }) => shid === merchant.merchantId)
    // Gives the shop of this merchant, if there is one, a list of people before show runs; a list
    // that exists is kept.
    if (front) front.people ??= []
    records.show(merchant)
  })

  // Callers receive the list under reslut, so the spelling is part of the answer.
  platform.on('supplier/getSupplierPersonnelByPhone', ({ data }) =>
    body({
      code: 200,
      msg: '操作成功',
      reslut: members
        .filter(({ uname, phone }) => `${uname}${phone}`.includes(data.keyWord ?? ''))
        .map(({ uname, phone, ccno }) => ({ name: uname, phone, ryId: ccno })),
    }),
  )

  platform.on('offline/GetAllIndustryCategory', () =>
    groups.map(({ id, name }) => ({ lbId: id, lbName: name })),
  )
  platform.on('offline/sortIndustryCategory', ({ data }) => {
    const order = String(data.lbIds).split(',').map(Number)
    // Sorts the shared array itself, so the new order holds for later requests. For "3,1,2" group
    // 3 comes first; a group missing from the list gets -1 and goes ahead of them all.
    groups.sort((one, other) => order.indexOf(one.id) - order.indexOf(other.id))
  })
  platform.on('offline/saveIndustryCategory', ({ data }) => {
    const { lbName: name } = data
    // A known lbId renames its group, any other adds one with the next id above the highest: after
    // 1, 2 and 3 comes 4.
    const group = groups.find(({ id }) => id === Number(data.lbId))
    if (group) group.name = name
    else groups.push({ id: Math.max(...groups.map(({ id }) => id)) + 1, name, img: '📁' })
  })
  platform.on('offline/savaHanye', ({ data }) => {
    needs(data, 'isqiyong')
    // The industry's picture arrives in the field named phone.
    const { hyName: name, phone: img, lbId } = data
    const group = groups.find(({ id }) => id === Number(lbId)) ?? refuse('请选择行业类别')
    // Names must be unique across all groups, not just within the chosen one.
    if (industries.some(one => one.name === name)) refuse('该行业已存在')
    industries.push({ name, tradeId: 100 + industries.length, group: group.id, img })
  })
}
