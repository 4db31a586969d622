import { bankChecks, discountProblem, feeProblem, licenceChecks, shopChecks } from './record'

/** What staff can change of a merchant that has joined, by the number that names it in links. */
export const sections = [
  { name: '基础信息', checks: shopChecks },
  {
    name: '经营&合作',
    checks: [({ kssj, jssj }: Dates) => !(kssj && jssj) && '请选择合同起始日期'],
  },
  {
    name: '费用&结算',
    checks: [
      ({ hzfsz }: Fees) => feeProblem(hzfsz),
      ({ discount }: Fees) => discountProblem(discount),
    ],
  },
  { name: '收款信息', checks: bankChecks },
  { name: '内部成员', checks: [] },
  { name: '资质认证', checks: licenceChecks },
]

interface Dates {
  kssj: string
  jssj: string
}
interface Fees {
  hzfsz: string
  discount: string
}
