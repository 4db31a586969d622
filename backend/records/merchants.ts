/*
 * Keeps the record of everybody who sells or drives, or has applied to, and brings the fronts in
 * `shop.shops` in line with it. A form passes through `detailOf` into a merchant's `detail`; `add`
 * files it, `approve` opens a front, and `show` copies later changes to that front. Record and
 * front share one number, `merchantId` and `shid`. Changes that touch a front's people end in
 * `employ`, which sets the members' `gysId`. On creation the list is filled from the existing
 * fronts and then with demo applicants.
 */
import { round } from '@/common/amount'
import { shiftDays, today } from '@/common/period'
import { type Platform, refuse } from '../platform'
import { timeText } from './orders'
import { regionName } from './regions'

/** The groups of industries; these and theirs stand in the order in which everybody sees them. */
const demoGroups = () => [
  { id: 1, name: '食品生鲜', img: '🧑‍🍳' },
  { id: 39530, name: '生活服务', img: '🏡' },
]
interface Industry {
  /**
   * Becomes the `hyid` of a front; `group` is the id of one of `demoGroups`.
   */
  tradeId: number
  name: string
  group: number
  img: string
  /** Nobody applies for it. */
  closed?: true
}
const demoIndustries = (): Industry[] => [
  { name: '生鲜', tradeId: 1, group: 1, img: '🥬' },
  { name: '餐饮', tradeId: 2, group: 1, img: '🍜' },
  { name: '桶装水', tradeId: 70, group: 1, img: '💧' },
  { name: '百货', tradeId: 5, group: 1, img: '🧺' },
  { name: '烘焙', tradeId: 6, group: 1, img: '🥐' },
  { name: '自助店', tradeId: 10, group: 1, img: '🏪', closed: true },
  { name: '打车', tradeId: 67, group: 39530, img: '🚕' },
  { name: '家政', tradeId: 4, group: 39530, img: '🧹' },
  { name: '酒店', tradeId: 3, group: 39530, img: '🏨' },
  { name: '招聘', tradeId: 17, group: 39530, img: '💼', closed: true },
  { name: '鲜花', tradeId: 7, group: 39530, img: '💐' },
  { name: '图文印刷', tradeId: 8, group: 39530, img: '🖨️' },
  { name: '咖啡茶吧', tradeId: 9, group: 1, img: '☕' },
]

// biome-ignore lint/suspicious/noExplicitAny: a record as the forms send and read it.
export type Detail = Record<string, any>

/** Somebody who sells or drives on the platform, or has applied to. */
export interface Merchant {
  merchantId: number
  /** 1 their own application, 2 a recruiter's, 3 a driver's. */
  source: 1 | 2 | 3
  status: '待确认' | '待处理' | '通过' | '拒绝' | '草稿箱'
  /** 101 is closed. */
  enableFlag: 100 | 101
  /** The member number of whoever sent it in. */
  submitter: string
  submitted: string
  notes: string
  /**
   * Points to the entry in `drivers` with the same number.
   */
  driverId?: number
  /** What of its sales goes to whoever has recruited it; a sale keeps the fee of its day. */
  fees: { since: string; fee: number }[]
  /** 101 while it pays none. */
  feeFlag: 100 | 101
  /** What the detail call answers. */
  detail: Detail
}

/** What its front shows besides goods: 39524 honours, 39525 documents, 39526 its story. */
interface ShopMedia {
  lists: { type: number; img: string }[]
  shjj: string
}

/**
 * Reads the comma lists that forms send; null, undefined and empty text give an empty list, and
 * empty entries drop out.
 */
const idsOf = (text: unknown) =>
  String(text ?? '')
    .split(',')
    .filter(Boolean)

function makeMerchants(platform: Platform) {
  const { members, shop } = platform
  const person = (ccno: string) => members.find(member => member.ccno === ccno)
  const merchants: Merchant[] = []
  const drivers: Detail[] = []
  const industries = demoIndustries()
  let lastId = 3000

  /** What a form sends, as the detail call gives it back; fields that were not sent stay. */
  function detailOf(sent: Detail, before: Detail = {}): Detail {
    const pictures: [string, number][] = [
      ['yyzz', 1],
      ['sfz', 2],
      ['qt', 3],
      ['htfj', 4],
    ]
    // A field that was sent replaces the pictures of its type, even when it is empty: `yyzz: ''`
    // removes those of type 1 and leaves types 2 to 4 alone.
    const imgs = pictures.flatMap(([field, type]) =>
      field in sent
        ? idsOf(sent[field]).map(img => ({ type, img }))
        : (before.imgs ?? []).filter((one: Detail) => one.type === type),
    )
    // Several recruiters may be named, but the first one fills the `people…` fields.
    const recruiter = person(idsOf(sent.attractMerchantRys)[0] ?? '')
    // Order matters: the sent fields cover the old ones, and the derived ones below cover both. So
    // `merchantRys`, sent as a comma list of member numbers, ends up as a list of objects, which
    // `peopleOf` needs. A number that no member has stands in for the name.
    return {
      ...before,
      ...sent,
      tradeId: Number(sent.hyid ?? before.tradeId) || '',
      bigCategoryId: sent.big_type_id ?? before.bigCategoryId ?? '',
      gysjc: sent.shjc ?? before.gysjc ?? '',
      province_name: regionName(sent.province_id ?? before.province_id),
      city_name: regionName(sent.city_id ?? before.city_id),
      county_name: regionName(sent.county_id ?? before.county_id),
      imgs,
      stockFlag: sent.sfykc ?? before.stockFlag ?? 101,
      beginTime: sent.kssj ? `${sent.kssj} 00:00:00` : (before.beginTime ?? ''),
      endTime: sent.jssj ? `${sent.jssj} 00:00:00` : (before.endTime ?? ''),
      merchantRys:
        'merchantRys' in sent
          ? idsOf(sent.merchantRys).map(ccno => ({
              id: ccno,
              name: person(ccno)?.uname ?? ccno,
              tel: person(ccno)?.phone ?? '',
            }))
          : (before.merchantRys ?? []),
      peopleName: recruiter?.uname ?? before.peopleName ?? '',
      peopleId: recruiter?.ccno ?? before.peopleId ?? '',
      peopleTel: recruiter?.phone ?? before.peopleTel ?? '',
      attractRyId: sent.attractRyId ?? before.attractRyId ?? '',
    }
  }

  /** What members pay of its prices: the file holds a share, its front tenths, 0 for all of it. */
  function tenthsOf({ discount }: Detail) {
    const share = Number(discount) || 1
    // Accepts shares and tenths: 0.9 and 9 both give 9. A full price, 1 or 10, comes to 10, and
    // the remainder turns that into 0.
    return round(share > 1 ? share : share * 10) % 10
  }
  const frontOf = (id: number) => shop.shops.find(({ shid }) => shid === id)
  const peopleOf = ({ merchantRys }: Detail) => merchantRys.map(({ id }: Detail) => id)
  const media = new Map<number, ShopMedia>()

  // The newest change comes first. The list lives in `detail`, so `detailOf` has to be given the
  // old detail as `before` to keep it.
  const record = (merchant: Merchant, ccno: string, notes: string) => {
    const change = { time: timeText(Date.now()), name: person(ccno)?.uname ?? '', notes }
    merchant.detail.modifyMerchantRecord = [change, ...(merchant.detail.modifyMerchantRecord ?? [])]
  }

  /** A merchant that is closed, or doesn't want to be shown, sells nothing. */
  function close({ merchantId, enableFlag, detail }: Merchant) {
    const front = frontOf(merchantId)
    // Both reasons are looked at each time, so enabling a merchant whose `sfxs` is 101 leaves its
    // front closed.
    if (front) front.closed = enableFlag === 101 || Number(detail.sfxs) === 101
  }

  /** Whoever works for a merchant that has joined gets a merchant's functions, until they leave it. */
  function employ() {
    // A front without `people` hasn't joined, while an empty list counts as joined.
    const joined = shop.shops.filter(({ people }) => people)
    for (const member of members) {
      // Somebody at a shop that hasn't joined is left alone, as its front can't tell who works
      // there.
      if (member.gysId && !joined.some(({ shid }) => shid === member.gysId)) continue
      const own = joined.filter(({ people }) => people!.includes(member.ccno))
      // Members keep their present shop while it still lists them. Otherwise they move to the
      // first joined one that does, or to 0 when there is none.
      if (!own.some(({ shid }) => shid === member.gysId)) member.gysId = own[0]?.shid ?? 0
    }
  }

  // An empty or unset `hzfsz` means 0.03, while the text '0' is kept as no fee.
  const feeOf = ({ detail }: Merchant) => Number(detail.hzfsz || 0.03)
  /** The newest comes first. */
  function noteFee(merchant: Merchant) {
    const { fees, feeFlag } = merchant
    const fee = feeFlag === 101 ? 0 : feeOf(merchant)
    // Adds an entry only when the fee differs from the latest. The first has an empty `since`, as
    // nothing came before it. Setting `feeFlag` to 101 on a fee of 0.05 puts a 0 on top, and
    // lifting it puts 0.05 there again.
    if (fees[0]?.fee !== fee) fees.unshift({ since: fees.length ? timeText(Date.now()) : '', fee })
  }

  const records = {
    merchants,
    drivers,
    industries,
    groups: demoGroups(),
    /** Those that merchants can be of. */
    openIndustries: () => industries.filter(({ closed }) => !closed),
    detailOf,
    /** What is agreed on, whether it is paid now or not. */
    feeOf,
    record,
    find: (id: unknown) =>
      merchants.find(({ merchantId }) => merchantId === Number(id)) ?? refuse('没有这个商户'),

    add(sent: Detail, submitter: string, more: Partial<Merchant> = {}) {
      const recruiters = idsOf(sent.attractMerchantRys)
      // One recruiter other than the submitter is enough for 待确认; without any recruiter the
      // application goes straight to 待处理.
      const others = recruiters.some(ccno => ccno !== submitter)
      const merchant: Merchant = {
        merchantId: ++lastId,
        source: Number(sent.type ?? 2) as Merchant['source'],
        status: others ? '待确认' : '待处理',
        enableFlag: 100,
        submitter,
        submitted: timeText(Date.now()),
        notes: '',
        driverId: Number(sent.driverId) || undefined,
        fees: [],
        feeFlag: 100,
        detail: {},
        ...more,
      }
      // Stands after the spread of `more`, which may bring its own `merchantId`, and before
      // `noteFee` and `record`, which read and write `detail`.
      merchant.detail = { ...detailOf(sent), merchantId: merchant.merchantId }
      noteFee(merchant)
      merchants.unshift(merchant)
      record(merchant, submitter, '提交了申请')
      return merchant
    },

    /** The front that buyers see follows the record. */
    show(merchant: Merchant) {
      // Comes before the look for a front, so that a merchant without one has its fee noted too.
      noteFee(merchant)
      const { merchantId, detail } = merchant
      const front = frontOf(merchantId)
      if (!front) return
      // An empty name, picture or address leaves the old one standing, while phone and hours can
      // be emptied. `people` is filled only on a front that has it already, so showing a merchant
      // doesn't make it join.
      Object.assign(front, {
        name: detail.gysjc || front.name,
        img: detail.tx || front.img,
        phone: detail.lxrdh ?? front.phone,
        address: detail.address || front.address,
        longitude: Number(detail.longitude) || front.longitude,
        latitude: Number(detail.latitude) || front.latitude,
        businessHours: detail.businessHours ?? front.businessHours,
        people: front.people && peopleOf(detail),
        discount: tenthsOf(detail),
      })
      // `employ` has to follow the new `people`, from which it works out who belongs where.
      close(merchant)
      employ()
    },
    enable(merchant: Merchant, flag: unknown) {
      merchant.enableFlag = Number(flag) === 101 ? 101 : 100
      close(merchant)
    },
    /** Old orders go on naming its front. */
    remove(merchant: Merchant) {
      // Takes a merchant from the list, as `find` returns it; for any other object `indexOf` gives
      // -1 and `splice` would cut off the last entry.
      records.enable(merchant, 101)
      merchants.splice(merchants.indexOf(merchant), 1)
      const front = frontOf(merchant.merchantId)
      // Emptied and not deleted: the shop still counts as joined, so `employ` releases its
      // members, whom it would otherwise pass over.
      if (front?.people) front.people = []
      employ()
    },
    // The default is made anew on each call with the front's present name, until `setMedia` stores
    // something for this number.
    mediaOf: (id: number): ShopMedia =>
      media.get(id) ?? {
        lists: [
          { type: 39524, img: '🏅' },
          { type: 39525, img: '📜' },
        ],
        shjj: `${frontOf(id)?.name ?? ''}开业多年。欢迎光临。`,
      },
    setMedia: (id: number, shown: ShopMedia) => media.set(id, shown),

    isRecruiter: ({ detail }: Merchant, ccno: string) =>
      idsOf(detail.attractMerchantRys).includes(ccno),

    tradeOf: (hyid: number) => industries.find(({ tradeId }) => tradeId === hyid)?.name ?? '',

    /** An approved merchant gets a front of its own. */
    approve(merchant: Merchant) {
      merchant.status = '通过'
      const { merchantId: shid, detail, source, submitter } = merchant
      const owner = source === 1 && person(submitter)
      // Whoever applied for themselves joins the staff before the front is built, as its `people`
      // are copied from this list.
      if (owner && !peopleOf(detail).includes(submitter))
        detail.merchantRys.unshift({ id: submitter, name: owner.uname, tel: owner.phone })
      // Trade 67 gets no front, and an existing front is left as it is, so approving twice adds no
      // second one.
      if (detail.tradeId === 67 || frontOf(shid)) return
      // `classes` is the very array of the first shop in the same industry, not a copy, so
      // changing it in place shows in both.
      shop.shops.push({
        shid,
        hyid: detail.tradeId,
        name: detail.gysjc || detail.gysmc,
        img: '🏪',
        kind: industries.find(({ tradeId }) => tradeId === detail.tradeId)?.name ?? '',
        phone: detail.lxrdh ?? '',
        address: detail.address ?? '',
        longitude: Number(detail.longitude) || 0,
        latitude: Number(detail.latitude) || 0,
        discount: tenthsOf(detail),
        businessHours: '08:00-22:00',
        people: peopleOf(detail),
        // Those of its industry, to begin with.
        classes: shop.shops.find(({ hyid }) => hyid === detail.tradeId)?.classes ?? [],
      })
      employ()
    },
  }

  const place = { province_id: 430000, city_id: 430100, county_id: 430104 }
  const [sales, owner] = [platform.member('sales'), platform.member('supplier')]
  // Marks the supplier's shop as joined; its front has to exist by then.
  frontOf(owner.gysId)!.people = [owner.ccno]
  // Each existing front gets an approved record under its own number. The discount goes back from
  // tenths to a share, 9 to 0.9 and 0 to 1, the reverse of `tenthsOf`.
  for (const { shid, hyid, name, phone, address, longitude, latitude, discount } of shop.shops)
    records.add(
      {
        ...place,
        hyid,
        type: 1,
        gyslxid: { 2005: 1831, 2006: 1832 }[shid] ?? 2132,
        shjc: name,
        gysmc: `${name}有限公司`,
        lxr: name.slice(0, 2),
        lxrdh: phone,
        address,
        longitude,
        latitude,
        locationAddress: address,
        big_type_id: hyid * 10 + 1,
        hzflx: 2134,
        hzfsz: '0.05',
        discount: String((discount || 10) / 10),
        jszq: 1,
        sxf: '0.006',
        kssj: shiftDays(today(), -355),
        jssj: shiftDays(today(), 10),
        dkqc: `${name}有限公司`,
        yhmc: '长沙银行马王堆支行',
        yhzh: `62220000${shid}`,
        lhh: '313551080012',
        attractMerchantRys: sales.ccno,
        merchantRys: shid === owner.gysId ? owner.ccno : '',
      },
      sales.ccno,
      { merchantId: shid, status: '通过', submitted: `${shiftDays(today(), -351)} 09:12:00` },
    )

  const applicants: [string, number, Merchant['status'], string][] = [
    ['橘洲水站', 70, '通过', '天心区书院路 88 号'],
    ['长岭早餐铺', 2, '待处理', '雨花区洞井市场 A12'],
    ['橘洲咖啡', 9, '待确认', '芙蓉区马王堆 3 栋'],
    ['刘姐早餐店', 2, '拒绝', '岳麓区麓谷街道 16 号'],
    ['罗师傅', 67, '待处理', ''],
    ['云麓酒店', 3, '草稿箱', '开福区湘雅路 21 号'],
    ['巧手家政', 4, '待确认', '雨花区曙光中路 9 号'],
  ]
  // The seven applicants repeat with a number in the name: index 7 is 橘洲水站 8 店. Their status is
  // set directly, not through `approve`, so no fronts arise here.
  for (let index = 0; index < 26; index++) {
    const [name, hyid, status, address] = applicants[index % applicants.length]!
    const full = index < applicants.length ? name : `${name} ${index + 1} 店`
    // The taxi applicants, at indexes 4, 11, 18 and 25, get drivers 8005, 8012, 8019 and 8026.
    const driverId = hyid === 67 ? 8001 + index : undefined
    if (driverId)
      drivers.push({
        driverId,
        cityId: '430100',
        cityName: '长沙市',
        contacts: full,
        tel: '13800000005',
        driverAge: 8,
        carAreaId: 1,
        carNo: `湘A·D${1000 + index}`,
        IDCard_Back: '🪪',
        IDCard_Front: '🛂',
        driverCard: '📇',
        carCard: '📄',
        serviceSuperviseCard: '📋',
        carPictures: '🚕,🚖,🚗,🚙',
      })
    records.add(
      {
        ...place,
        hyid,
        type: 2,
        driverId,
        shjc: full,
        gysmc: full,
        lxr: full.slice(0, 2),
        lxrdh: `139000${30000 + index}`,
        address,
        ...(address && { longitude: 112.96 + index / 250, latitude: 28.15 + (index % 9) / 100 }),
        big_type_id: hyid * 10 + 1,
        yyzz: '📜',
        attractMerchantRys: sales.ccno,
      },
      // A colleague who names somebody else waits for their word.
      status === '待确认' ? platform.member('manager').ccno : sales.ccno,
      {
        merchantId: 3101 + index,
        status,
        submitted: `${shiftDays(today(), -1 - (index % 20))} 09:${10 + index}:00`,
        notes: status === '拒绝' ? '营业执照照片不清楚，请重新上传' : '',
      },
    )
  }
  // Lies above the demo numbers 3101 to 3126, so the next application becomes 3201 and can't meet
  // one of them.
  lastId = 3200
  return records
}

export type Merchants = ReturnType<typeof makeMerchants>

/** Everybody who sells on the platform or wants to. */
export const merchantsOf = (platform: Platform) => platform.keep(makeMerchants)
