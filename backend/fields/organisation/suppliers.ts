/*
 * Lists approved merchants and manages the people who work for them. Staff are kept in each
 * merchant's own detail, while the people put in charge are kept in a map in this closure. The
 * list for one person combines that map with the merchants the person has recruited.
 */
import { body, type Platform, refuse } from '../../platform'
import { type Merchant, merchantsOf } from '../../records/merchants'

/** Who works for the merchants. */
export default function suppliers(platform: Platform) {
  const { merchants, find, show, isRecruiter } = merchantsOf(platform)
  // Two sample accounts are entered as staff of merchant 2003 during setup, so that merchant must
  // already exist.
  for (const account of ['supplier', 'driver'] as const) {
    const { ccno: id, uname: name, phone: tel } = platform.member(account)
    find(2003).detail.merchantRys.push({ id, name, tel })
  }
  const answer = (reslut: unknown) => body({ code: 200, msg: '操作成功', reslut })
  /** Whoever has recruited a merchant looks after it, and who was put in charge. */
  const lookedAfterBy = (ccno: string) => (merchant: Merchant) =>
    isRecruiter(merchant, ccno) || inCharge.get(merchant.merchantId)?.has(ccno)
  // Keyed by merchant id and filled only by addAuth; recruiters have access without an entry here.
  const inCharge = new Map<number, Set<string>>()
  // A missing word becomes empty and matches every name, and without a second filter all approved
  // merchants are listed.
  const listed = (word = '', isMeant: (merchant: Merchant) => unknown = () => true) =>
    merchants
      .filter(({ status, detail }) => status === '通过' && detail.shjc.includes(word))
      .filter(isMeant)
      .map(({ merchantId, detail }) => ({
        gysId: merchantId,
        supplierName: detail.shjc,
        supplierAddress: detail.address ?? '',
        employeeNum: detail.merchantRys.length,
      }))
  platform.on('supplier/getsupplierlist', ({ data }) => answer(listed(data.keyWord)))
  platform.on('supplier/getsupplierlistByRy', ({ data, member }) =>
    answer(listed(data.keyWord, lookedAfterBy(member.ccno))),
  )
  platform.on('supplier/addAuth', ({ data }) => {
    const { merchantId } = find(data.gysId)
    const people = inCharge.get(merchantId) ?? new Set()
    if (people.has(data.ryId)) refuse('该人员已有权限')
    // Adding returns the set itself, so this one line stores a new set as well as an extended one.
    inCharge.set(merchantId, people.add(data.ryId))
  })
  platform.on('supplier/getPersonnelList', ({ data }) => {
    const { merchantId, detail } = find(data.shId)
    return answer(
      detail.merchantRys.map(({ id, name, tel }: { id: string; name: string; tel: string }) => ({
        name,
        phone: tel,
        supplierName: detail.shjc,
        gysRyId: `${merchantId}-${id}`,
      })),
    )
  })
  platform.on('supplier/deleteSupplierPersonnel', ({ data }) => {
    // Splits the id that getPersonnelList built as merchant, hyphen, person. Neither part may
    // contain a hyphen, or the person wouldn't be found.
    const [merchantId, ccno] = String(data.gysRyId).split('-')
    const merchant = find(merchantId)
    const { detail } = merchant
    const left = detail.merchantRys.filter(({ id }: { id: string }) => id !== ccno)
    // An unchanged length means that nobody matched, and the call is refused before the list is
    // replaced.
    if (left.length === detail.merchantRys.length) refuse('没有这个人员')
    detail.merchantRys = left
    // Called once the shortened list is in place, so that it works with the new staff.
    show(merchant)
  })
}
