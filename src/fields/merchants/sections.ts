import { bankChecks, contractChecks, feeChecks, licenceChecks, shopChecks } from './record'

/** What staff can change of a merchant that has joined, by the number that names it in links. */
export const sections = [
  { name: '基础信息', checks: shopChecks },
  { name: '经营&合作', checks: contractChecks },
  { name: '费用&结算', checks: feeChecks },
  { name: '收款信息', checks: bankChecks },
  { name: '内部成员', checks: {} },
  { name: '资质认证', checks: licenceChecks },
]
