import { discount, times } from '@/common/amount'
import { isYes } from '@/common/flags'
import { type MerchantDetail, picturesOfKind, RATIO, shareOf } from './record'

type Facts = [name: string, value: unknown][]

const day = (moment?: string | null) => moment?.split(' ')[0] ?? ''

/** What was agreed with a merchant, what it costs, and where the money goes. */
export const contractFacts = (detail: MerchantDetail) => [
  {
    name: '经营&合作',
    facts: [
      ['合同日期', [day(detail.beginTime), day(detail.endTime)].filter(Boolean).join(' 至 ')],
      ['库存', detail.stockFlag ? (isYes(detail.stockFlag) ? '有库存' : '无库存') : ''],
    ] as Facts,
    pictures: [{ name: '合同附件', files: picturesOfKind(detail.imgs, 4) }],
  },
  {
    name: '费用&结算',
    facts: [
      // Merchants write it in their own words, too.
      ['结算周期', Number(detail.jszq) ? `${detail.jszq}天` : detail.jszq],
      [
        '推广费',
        detail.hzfsz &&
          (Number(detail.hzflx) === RATIO
            ? `${times(detail.hzfsz, 100)}%（比例）`
            : `${detail.hzfsz}（数值）`),
      ],
      ['会员折扣', discount(times(shareOf(detail.discount), 10))],
      ['手续费率', detail.sxf && `${times(detail.sxf, 100)}%`],
    ] as Facts,
  },
  {
    name: '收款信息',
    facts: [
      ['开户名', detail.dkqc],
      ['开户行', detail.yhmc],
      ['银行卡号', detail.yhzh],
      ['联行号', detail.lhh],
    ] as Facts,
  },
]

/** Left out where there is nobody. */
export const peopleSection = (name: string, people: { name: string; tel?: string }[]) =>
  people.length ? [{ name, facts: people.map(person => [person.name, person.tel]) as Facts }] : []

/** Who has brought the merchant in. */
export const recruiterSection = ({ peopleName, peopleId, peopleTel }: MerchantDetail) =>
  peopleSection(
    '招商人员',
    peopleName || peopleId ? [{ name: peopleName || String(peopleId), tel: peopleTel }] : [],
  )
