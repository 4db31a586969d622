import { dateText, shiftDays, toDate, today } from '@/common/period'
import { type Platform, refuse } from '../platform'
import { findSpec, priceOf } from './cart'
import { timeText } from './orders'
import type { Goods } from './shop'

/** The kinds, as the services number and name them. */
export const campaignTypes = {
  30021: '新人特惠',
  30022: '限时秒抢',
  30023: '满减优惠',
  30024: '直降价格',
  30025: '爆品出击',
  30026: '下满赠物',
  30027: '打折商品',
  30028: '领券红包',
  30029: '预售产品',
  30030: '拼团产品',
  30031: '几元专区',
  30032: '临期活动',
  30033: '套餐专区',
} as const
export type CampaignType = keyof typeof campaignTypes
export const FLASH_SALE = 30022

export interface Campaign {
  hdid: number
  type: CampaignType
  shid: number
  /** The spec that is promoted; a campaign of rules has none. */
  cphtid?: number
  /** Thousandths of a yuan for one spec; 0 leaves the price as it is. */
  price: number
  /** How many each member may take, and how many there are; none for any number. */
  most?: number
  total?: number
  start: string
  end: string
  founder: string
  created: string
  /** Flash sales: the time of day. */
  slot?: number
  /** Tenths of the price. */
  discount?: number
  /** How many buyers make a group. */
  people?: number
  /** How many coupons there are, and what each is worth in yuan. */
  coupons?: number
  worth?: number
  rules?: string
  /** For which goods they are, and until when. */
  scope?: string
  until?: string
  /** Presales: the day on which they are sent off. */
  ships?: string
}

interface Reminder {
  memberId: number
  merchantId: number
  name: string
  notes: string
  begins: number
}

/** From when on each flash sale of the day runs, until the next one starts. */
export const slots = ['08:00', '10:00', '14:00', '20:00'].map((time, place) => ({
  id: place + 1,
  time,
}))

/** For how many days. */
export const runs = (start: string, end: string) =>
  Math.max(1, Math.floor((toDate(end).getTime() - toDate(start).getTime()) / 86_400_000))

export const stateOf = ({ start, end }: Campaign) => {
  const now = timeText(Date.now())
  if (now < start) return '未开始'
  return now < end ? '进行中' : '已结束'
}

function makeCampaigns(platform: Platform) {
  const { shop } = platform
  const all: Campaign[] = []
  const reminders: Reminder[] = []
  const remindersFor = (member: number) => reminders.filter(({ memberId }) => memberId === member)
  let lastId = 6000

  /** Whose prices count now. */
  let open: Campaign[] = []
  /** A spec carries the name and the price of the campaign that it is in. */
  function follow() {
    const now = timeText(Date.now())
    const before = open
    open = all.filter(
      ({ cphtid, price, start, end }) => cphtid && price && start <= now && now < end,
    )
    if (open.length === before.length && open.every((one, place) => one === before[place])) return
    const specs = new Map(shop.goods.flatMap(({ specs }) => specs.map(one => [one.cphtid, one])))
    for (const { cphtid } of before)
      Object.assign(specs.get(cphtid!)!, { hdname: '', offer: undefined })
    for (const { type, cphtid, price, most, total, start } of open) {
      const offer = { price, most, total, start }
      Object.assign(specs.get(cphtid!)!, { hdname: campaignTypes[type], offer })
    }
  }
  platform.eachCall(follow)

  const records = {
    all,
    publish(...campaigns: Omit<Campaign, 'hdid' | 'created'>[]) {
      const created = timeText(Date.now())
      const published = campaigns.map((one): Campaign => ({ ...one, hdid: ++lastId, created }))
      all.push(...published)
      follow()
      return published
    },
    end(campaign: Campaign) {
      campaign.end = timeText(Date.now())
      follow()
    },
    /** The member wants to hear of a flash sale of today before it begins. */
    remind(memberId: number, { shid: merchantId, cphtid }: Campaign, time: string) {
      const name = findSpec(shop, cphtid!)!.goods.name
      const begins = toDate(`${today()} ${time}:00`).getTime()
      // It may be asked again, when no answer came.
      if (remindersFor(memberId).some(one => one.name === name && one.begins === begins)) return
      reminders.push({ memberId, merchantId, name, notes: `${time} 开抢`, begins })
    },
    /** From ten minutes before on, for the rest of the day. */
    remindersOf: (member: number) =>
      remindersFor(member).filter(
        ({ begins }) => begins - 600_000 <= Date.now() && dateText(begins) === today(),
      ),
    find: (id: unknown) => all.find(({ hdid }) => hdid === Number(id)) ?? refuse('没有这个活动'),
    /** Those of a kind that run now and whose goods are sold. */
    running(type: CampaignType) {
      follow()
      const offered = new Map(
        shop.offered().flatMap(goods => goods.specs.map(spec => [spec.cphtid, { goods, spec }])),
      )
      return all.flatMap(campaign => {
        const sold = offered.get(campaign.cphtid ?? 0)
        return campaign.type === type && sold && stateOf(campaign) === '进行中'
          ? { campaign, ...sold }
          : []
      })
    },
  }

  const demo = (type: CampaignType, goods: Goods, more: Partial<Campaign> = {}) => {
    const [spec] = goods.specs
    return {
      type,
      shid: goods.shid,
      cphtid: spec!.cphtid,
      price: Math.round((priceOf(spec!, 'member') * 0.9) / 10) * 10,
      start: `${shiftDays(today(), -3)} 00:00:00`,
      end: `${shiftDays(today(), 12)} 23:59:59`,
      founder: shop.shops.find(({ shid }) => shid === goods.shid)!.name,
      ...more,
    }
  }
  const typeOf = (name: string) =>
    Number(Object.entries(campaignTypes).find(([, text]) => text === name)?.[0]) as CampaignType
  const named = shop.offered().filter(({ specs: [spec] }) => spec!.hdname)
  // Grades that few look at first: their lists stay as they are.
  const others = shop
    .offered(1)
    .filter(({ name, specs }) => name.includes(' ') && !specs[0]!.hdname)
  const some = (place: number) => others.filter(({ mcid }) => mcid % 11 === place)
  const sold = (mcid: number) => shop.goods.find(goods => goods.mcid === mcid)!
  const elsewhere = [22_016, 22_022, 22_065, 22_071].map(sold)
  const flash = named.filter(({ specs: [spec] }) => spec!.hdname === campaignTypes[FLASH_SALE])
  const slotOf = (goods: Goods) =>
    flash.includes(goods) ? slots[flash.indexOf(goods) % slots.length]!.id : undefined
  records.publish(
    ...named.map(goods => demo(typeOf(goods.specs[0]!.hdname), goods, { slot: slotOf(goods) })),
    ...elsewhere.map((goods, place) => demo(FLASH_SALE, goods, { slot: 2 + (place % 2) })),
    ...some(9)
      .slice(0, 8)
      .map((goods, place) => demo(([30021, 30025, 30032] as const)[place % 3]!, goods)),
    ...some(1).map(goods => demo(30027, goods, { discount: 9 })),
    ...some(3).map(goods => demo(30029, goods)),
    ...some(5).map(goods => demo(30030, goods, { people: 3 })),
    demo(30030, sold(22_062), { people: 2 }),
    demo(30029, sold(22_063)),
    ...some(7).flatMap(goods => {
      const whole = Math.floor(priceOf(goods.specs[0]!, 'member') / 1000) - 1
      return whole > 0 && whole < 10 ? demo(30031, goods, { price: whole * 1000 + 880 }) : []
    }),
  )
  return records
}

/** What merchants promote, and from when until when. */
export const campaignsOf = (platform: Platform) => platform.keep(makeCampaigns)
