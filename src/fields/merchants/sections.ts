import { bankChecks, contractChecks, feeChecks, licenceChecks, shopChecks } from './record'

const { gysmc, lxr, lxrdh } = shopChecks

/**
 * What staff can change of a merchant that has joined, by the number that names it in links. Drivers have
 * neither a shop nor its licences.
 */
export const sections = [
  { name: '基础信息', checks: shopChecks, ofDrivers: { gysmc, lxr, lxrdh } },
  { name: '经营&合作', checks: contractChecks },
  { name: '费用&结算', checks: feeChecks },
  { name: '收款信息', checks: bankChecks },
  { name: '内部成员', checks: {} },
  { name: '资质认证', checks: licenceChecks, ofDrivers: {} },
]
