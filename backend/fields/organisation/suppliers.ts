import { body, type Platform, refuse } from '../../platform'
import { merchantsOf } from '../../records/merchants'

/** Who works for the merchants. */
export default function suppliers(platform: Platform) {
  const { merchants, find } = merchantsOf(platform)
  for (const account of ['supplier', 'driver'] as const) {
    const { ccno: id, uname: name, phone: tel } = platform.member(account)
    find(2003).detail.merchantRys.push({ id, name, tel })
  }
  const answer = (reslut: unknown) => body({ code: 200, msg: '操作成功', reslut })
  const listed = (word = '') =>
    merchants
      .filter(({ status, detail }) => status === '通过' && detail.shjc.includes(word))
      .map(({ merchantId, detail }) => ({
        gysId: merchantId,
        supplierName: detail.shjc,
        supplierAddress: detail.address ?? '',
        employeeNum: detail.merchantRys.length,
      }))
  platform.on('supplier/getsupplierlist', ({ data }) => answer(listed(data.keyWord)))
  platform.on('supplier/getsupplierlistByRy', ({ data }) => answer(listed(data.keyWord)))
  platform.on('supplier/getPersonnelList', ({ data }) => {
    const { merchantId, detail } = find(data.shId)
    return answer(
      detail.merchantRys.map(({ id, name, tel }: { id: string; name: string; tel: string }) => ({
        ...{ name, phone: tel, supplierName: detail.shjc },
        gysRyId: `${merchantId}-${id}`,
      })),
    )
  })
  platform.on('supplier/deleteSupplierPersonnel', ({ data }) => {
    const [merchantId, ccno] = String(data.gysRyId).split('-')
    const { detail } = find(merchantId)
    const left = detail.merchantRys.filter(({ id }: { id: string }) => id !== ccno)
    if (left.length === detail.merchantRys.length) refuse('没有这个人员')
    detail.merchantRys = left
  })
}
