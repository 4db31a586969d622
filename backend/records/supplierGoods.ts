import { sum } from '../../src/common/amount'
import { shiftDays, today } from '../../src/common/period'
import { storages } from '../../src/fields/goods/goodsRecord'
import type { Sent } from '../calls'
import { type Platform, refuse } from '../platform'
import { idsOf, inStock, setStock } from './cart'
import { mustOrder } from './demoShops'
import { timeText } from './orders'
import { priceTerms } from './priceTerms'
import type { Goods, Spec } from './shop'

/** What its supplier keeps of a goods beside what buyers see. */
interface GoodsFile {
  keyz: string
  /** The classes below the small one. */
  tags: number[]
  ppid: number
  /** The grade; 0 where the class has none. */
  pinji: number
  /** The spec model, which fixes the units. */
  ggid: number
  lcsx: number
  sfcz: number
  bzq: number
  zl: number
  zdkc: number
  productDescription: string
  /** 100: companies are served first. */
  isqy: number
  /** The list picture is the goods' own; 2 banners, 3 descriptions. */
  pictures: { imgId: number; paramType: number; img: string }[]
  attributes: Map<number, { text: string; id: number | string }>
  /** What renovated stores pay; 0 until it is set. */
  gzdjiesuanjia: number
  onShelfTime: string
  /** 100: every order of the shop has to hold it. */
  required: number
  /** Sold without counting. */
  unlimited: boolean
  /** 1684 by stock, 1683 openly, 1685 so many; and how many on which day, whatever is in stock. */
  selling: { type: number; specifyNum: number; lowSellNum: number }
  plans: Map<string, number>
  /** What only general merchandise has. */
  warranty: string
  origin: string
  keepingState: number
  /** What merchants say of their rooms and services, by the names of their forms. */
  more: Sent
  /** Of a job post: its tags and the highest salary in thousands. */
  job?: {
    customTagMaps: { customTagId: number; customTagName: string }[]
    maxInventory: number
    closed?: boolean
  }
}

/** The industry of jobs, which companies of all others offer. */
export const JOBS = 17

/** Their numbers are higher than those of goods. */
const ROOMS = 600_000

/** "text big small, how many small ones make a big one" */
const demoModels = (): SpecModel[] =>
  `1斤 斤 斤 1
10斤/箱 箱 斤 10
20斤/箱 箱 斤 20
40斤/箱 箱 斤 40
50斤/包 包 斤 50
1瓶 瓶 瓶 1
12瓶/箱 箱 瓶 12
1份 份 份 1
1个 个 个 1
1桶 桶 桶 1
1间 间 间 1
1次 次 次 1
500g 袋 g 500`
    .split('\n')
    .map((line, place) => {
      const [TEXT, bigUnit, smallUnit, units] = line.split(' ')
      return {
        ID: 801 + place,
        TEXT: TEXT!,
        bigUnit: bigUnit!,
        smallUnit: smallUnit!,
        units: Number(units),
      }
    })
interface SpecModel {
  ID: number
  TEXT: string
  bigUnit: string
  smallUnit: string
  units: number
}

/** Texts, choices, ranges and long texts, as the small class of a goods has them. */
export const attributes = [
  { shuxingid: 1, shuxingname: '口感', tianxietype: 1, danwei: '' },
  {
    shuxingid: 2,
    shuxingname: '种植方式',
    tianxietype: 2,
    shuxingzhi: [
      { value: 21, text: '露天' },
      { value: 22, text: '大棚' },
      { value: 23, text: '水培' },
    ],
  },
  { shuxingid: 3, shuxingname: '储存温度', tianxietype: 3, danwei: '℃', jiangefuhao: '至' },
  { shuxingid: 4, shuxingname: '商品介绍', tianxietype: 4 },
]

/** What vegetables say of these from the start. */
const grown: [number, { text: string; id: number }][] = [
  [1, { text: '清甜爽脆', id: -1 }],
  [2, { text: ' ', id: 21 }],
  [3, { text: '-2-8', id: -1 }],
]

/** Days that packed and dried goods last, by their class; fresh ones last 45. */
const shelfLives: Record<number, number> = { 14: 180, 19: 365, 20: 365 }

/** By industry: what customers read of rooms and services. */
const saidOf: Record<number, [field: string, name: string][]> = {
  3: [['housingTypeName', '房型']],
  4: [
    ['specifications', '规格'],
    ['serviceContent', '服务内容'],
    ['serviceExplain', '服务说明'],
  ],
}

/** What the form's numbers and texts are kept as. */
const NUMBERS = ['ppid', 'pinji', 'lcsx', 'sfcz', 'bzq', 'zl', 'zdkc'] as const
const TEXTS = ['keyz', 'productDescription'] as const
const PLENTY = 99_999

function makeSupplierGoods(platform: Platform) {
  const { shop } = platform
  const terms = priceTerms(platform)
  const files = new Map<number, GoodsFile>()
  const models = demoModels()
  const brands = ['无品牌名称', '青禾', '湘江源', '洞庭人家', '农家优选'].map((TEXT, place) => ({
    ID: 511 + place,
    TEXT,
  }))
  const review = {
    on: false,
    automatic: false,
    decisions: [] as { spec: Spec; goods: Goods; notes: string }[],
  }
  let [lastGoods, lastSpec, lastPicture] = [40_000, 400_000, 700]

  const modelFor = ({ specs }: Goods) => {
    const [first, last] = [specs[0], specs.at(-1)]
    const fits = ({ smallUnit }: SpecModel) => smallUnit === first?.zxdw
    return (
      models.find(one => fits(one) && one.bigUnit === last?.smdw && one.units === last.units) ??
      models.find(fits) ??
      models[0]!
    )
  }
  const picture = (paramType: number, img: string) => ({ imgId: ++lastPicture, paramType, img })

  function demo(goods: Goods): GoodsFile {
    const fresh = goods.hyid === 1
    const [spec] = goods.specs
    return {
      keyz: goods.name.split(' ')[0]!,
      tags: [],
      ppid: fresh ? 512 : 511,
      pinji: gradesOf(goods.bigClass)[0]?.id ?? 0,
      ggid: modelFor(goods).ID,
      lcsx: fresh ? 1497 : 1496,
      sfcz: spec?.zxdw === '斤' ? 100 : 101,
      bzq: fresh ? (shelfLives[goods.bigClass] ?? 45) : 180,
      zl: spec?.units ?? 1,
      zdkc: 20,
      productDescription: '',
      isqy: goods.mcid % 7 ? 101 : 100,
      pictures: [picture(2, goods.img), picture(3, '🧺')],
      attributes: new Map([11, 12, 13, 14].includes(goods.bigClass) ? grown : []),
      gzdjiesuanjia: spec ? terms.of(goods, spec).settlement : 0,
      onShelfTime: `${shiftDays(today(), -(goods.mcid % 40))} 08:${10 + (goods.mcid % 50)}:00`,
      required: mustOrder.includes(goods.mcid) ? 100 : 101,
      unlimited: false,
      selling: { type: 1684, specifyNum: 0, lowSellNum: 1 },
      plans: new Map(),
      warranty: '',
      origin: fresh || goods.hyid === 5 ? '湖南长沙' : '',
      keepingState: 2,
      more: { housingTypeName: /钟点房|大床房|套房/.exec(goods.name)?.[0] ?? '双床房' },
    }
  }

  const records = {
    models,
    brands,
    review,
    gradesOf,

    of(goods: Goods) {
      if (!files.has(goods.mcid)) files.set(goods.mcid, demo(goods))
      return files.get(goods.mcid)!
    },
    modelOf: (goods: Goods) =>
      models.find(({ ID }) => ID === records.of(goods).ggid) ?? modelFor(goods),

    /** All that a supplier keeps, without any spec too. */
    own: (shid: unknown) =>
      shop.goods.filter(goods => goods.shid === Number(shid) && !goods.deleted),
    find: (mcid: unknown) =>
      shop.goods.find(goods => goods.mcid === Number(mcid) && !goods.deleted) ??
      refuse('没有这个商品'),
    /** Hotels number their rooms on their own. */
    roomIdOf: ({ mcid }: Goods) => String(ROOMS + mcid),
    room: (hotelId: unknown) => records.find(Number(hotelId) - ROOMS),
    /** Rooms and other goods are shelved by one call. */
    shelved: (id: number) => (id > ROOMS ? records.room(id) : records.find(id)),
    /** Goods that a call names together with their merchant. */
    named: (mcids: unknown, shid: unknown) =>
      idsOf(mcids).map(
        mcid => records.own(shid).find(goods => goods.mcid === mcid) ?? refuse('商户没有这个商品'),
      ),
    /** Refuses what another supplier sells; staff work for all of them. */
    check(shid: unknown, ...goods: Goods[]) {
      if (shid !== 'All' && goods.some(one => one.shid !== Number(shid))) refuse('这不是您的商品')
    },
    specsOf: ({ specs }: Goods) => specs.filter(({ deleted }) => !deleted),
    /** On the shelf while one of its specs is. Jobs have none: people apply until they are closed. */
    stateOf(goods: Goods) {
      const job = files.get(goods.mcid)?.job
      const isOn = job ? !job.closed : records.specsOf(goods).some(({ state }) => state === 1)
      return isOn ? 1 : 2
    },
    /** Those that people can apply for; they have no price. */
    openJobs: () =>
      shop.goods.flatMap(goods => {
        const job = files.get(goods.mcid)?.job
        if (goods.deleted || !job || job.closed) return []
        const spec = { cphtid: goods.mcid, smsl: 1, smdw: '人', zxdw: '人', units: 1, buhuo: 100 }
        const prices = { member: 0, original: 0, purchase: 0 }
        const specs = [{ ...spec, prices, hdname: '', state: 1, review: 100 } as Spec]
        return { ...goods, img: '💼', specs }
      }),
    shopsIn(industry: number) {
      const hiring = records.openJobs().map(({ shid }) => shid)
      return shop.shops.filter(({ shid, hyid }) =>
        industry === JOBS ? hiring.includes(shid) : hyid === industry,
      )
    },
    stockOf(goods: Goods) {
      const [spec] = records.specsOf(goods)
      return spec ? inStock(spec) : 0
    },
    /** What renovated stores pay for the first spec, and what of that is for supplying them. */
    supplyOf(goods: Goods) {
      const { gzdjiesuanjia } = records.of(goods)
      const fee = gzdjiesuanjia ? 0.5 : 0
      return { price: sum([gzdjiesuanjia, fee]), fee }
    },
    soldOn: (goods: Goods, day: string) =>
      sum(
        shop.orders
          .filter(
            ({ placed, state }) =>
              placed.startsWith(day) && !['unpaid', 'cancelled', 'refunded'].includes(state),
          )
          .flatMap(({ lines }) => lines)
          .filter(({ cphtid }) => goods.specs.some(spec => spec.cphtid === cphtid))
          .map(({ shuliang }) => shuliang),
      ),
    /** What can be ordered follows the day's plan, or else the way in which the goods is sold. */
    count(goods: Goods) {
      const { plans, selling } = records.of(goods)
      const ways: Record<number, number> = { 1683: PLENTY, 1685: selling.specifyNum }
      const planned = plans.get(today())
      const most =
        planned === undefined
          ? ways[selling.type]
          : Math.max(0, planned - records.soldOn(goods, today()))
      for (const spec of goods.specs) {
        const stock = inStock(spec)
        spec.buhuo = most ?? stock
        spec.stock = most === undefined ? undefined : stock
      }
    },
    /** Whether buyers find it by a word. */
    isFoundBy: (goods: Goods, word = '') =>
      [goods.name, records.of(goods).keyz].some(text => text.includes(word)),
    /** What buyers read beside its name: how produce is kept, and whatever else was filled in. */
    factsOf(goods: Goods) {
      const {
        lcsx,
        origin,
        warranty,
        productDescription,
        attributes: held,
        more,
      } = records.of(goods)
      const filled = attributes.flatMap(({ shuxingid, shuxingname: name, ...kind }) => {
        const { text, id } = held.get(shuxingid) ?? {}
        const chosen = kind.shuxingzhi?.find(({ value }) => value === Number(id))?.text
        const range = text?.replace(/(?<=\d)-/, kind.jiangefuhao ?? '-')
        return text ? { name, value: chosen ?? `${range}${kind.danwei ?? ''}` } : []
      })
      const kept = storages.find(({ value }) => value === lcsx)?.text
      return [
        { name: '产地', value: origin },
        { name: '储存方式', value: goods.hyid === 1 && kept },
        ...filled,
        ...(saidOf[goods.hyid] ?? []).map(([field, name]) => ({ name, value: more[field] })),
        { name: '保修期', value: warranty },
        { name: '商品描述', value: productDescription },
      ].filter(({ value }) => value)
    },

    /** Takes over what a form has sent; what it left out stays. */
    write(goods: Goods, sent: Sent) {
      const file = records.of(goods)
      for (const field of NUMBERS) if (sent[field] !== undefined) file[field] = Number(sent[field])
      for (const field of TEXTS) if (sent[field] !== undefined) file[field] = String(sent[field])
      // Without a choice it goes out empty, and stays as it was.
      file.ggid = Number(sent.ggxh ?? sent.ggid) || file.ggid
      if (sent.bqy !== undefined)
        file.tags = [sent.bqy, sent.bqe, sent.bqs].map(Number).filter(Boolean)
      if (sent.cpmc) goods.name = sent.cpmc
      if (sent.img !== undefined) goods.img = sent.img
      if (sent.sfby) goods.free = Number(sent.sfby) === 100
      for (const [kind, names] of [
        [2, sent.xqImgList],
        [3, sent.xqsmImgList],
      ] as const) {
        if (names === undefined) continue
        file.pictures = file.pictures.filter(({ paramType }) => paramType !== kind)
        for (const img of [names].flat().join().split(',').filter(Boolean))
          records.addPicture(goods, kind, img)
      }
      if (sent.xlid) goods.smallClass = Number(sent.xlid)
      if (sent.dlid && goods.hyid === 1) goods.bigClass = Number(sent.dlid)
    },
    create(sent: Sent) {
      const seller =
        shop.shops.find(({ shid }) => shid === Number(sent.shid)) ?? refuse('请先选择商户')
      if (!sent.cpmc) refuse('请填写商品名称')
      const goods: Goods = {
        mcid: ++lastGoods,
        shid: seller.shid,
        hyid: seller.hyid,
        bigClass: 0,
        smallClass: 0,
        name: sent.cpmc,
        img: '',
        specs: [],
      }
      shop.goods.push(goods)
      files.set(goods.mcid, { ...demo(goods), pictures: [], onShelfTime: timeText(Date.now()) })
      records.write(goods, sent)
      return goods
    },
    addPicture: (goods: Goods, kind: number, img: string) =>
      records.of(goods).pictures.push(picture(kind, img)),
    removePicture(imgId: unknown, kind: unknown) {
      const isMeant = (one: GoodsFile['pictures'][number]) =>
        one.imgId === Number(imgId) && one.paramType === Number(kind)
      const file = [...files.values()].find(({ pictures }) => pictures.some(isMeant))
      if (!file) return refuse('没有这张图片')
      file.pictures = file.pictures.filter(one => !isMeant(one))
    },

    /** Adds a way to sell a goods; prices are for the whole spec, 0 where the others' hold. */
    addSpec(goods: Goods, sent: Sent): Spec {
      const num = Number(sent.num)
      if (!(num > 0)) refuse('请输入正确数量')
      const model = records.modelOf(goods)
      const units = num * (Number(sent.mflx) === 2 ? model.units : 1)
      const [other] = records.specsOf(goods)
      const perUnit = (yuan: number) => Math.round((yuan * 1e6) / units) / 1000
      const price = Number(sent.price)
      const spec: Spec = {
        cphtid: ++lastSpec,
        smsl: num,
        smdw: sent.danwei || model.smallUnit,
        zxdw: model.smallUnit,
        units,
        hdname: '',
        state: 2,
        review: 100,
        prices: price
          ? {
              member: perUnit(price * 1.12),
              original: perUnit(Number(sent.yuanjia) || price * 1.2),
              purchase: perUnit(price * 1.05),
            }
          : { ...(other?.prices ?? { member: 0, original: 0, purchase: 0 }) },
        buhuo: other?.buhuo ?? 100,
        stock: other?.stock,
      }
      goods.specs.push(spec)
      if (price) terms.of(goods, spec).settlement = price
      terms.of(goods, spec).fishEgg = Number(sent.fishEgg) || 0
      return spec
    },

    /**
     * Puts specs on the shelf or takes them off. While listings are reviewed, the review puts them there.
     * Answers what has happened.
     */
    shelve(specs: readonly Spec[], on: boolean) {
      const waits = on && review.on && !review.automatic && specs.some(({ state }) => state === 2)
      for (const spec of specs) {
        if (on && !(spec.prices.member && spec.prices.original)) refuse('请先设置价格')
        if (spec.state === 2 || !on) spec.review = waits ? 101 : 100
        spec.state = on && spec.review === 100 ? 1 : 2
      }
      return waits ? '已提交审核，通过后上架' : on ? '上架成功' : '下架成功'
    },
    setStock(goods: Goods, stock: unknown, unlimited = false) {
      if (!unlimited && !(String(stock ?? '') !== '' && Number(stock) >= 0)) refuse('库存不正确')
      records.of(goods).unlimited = unlimited
      for (const spec of goods.specs) setStock(spec, unlimited ? PLENTY : Number(stock))
    },
    /** Old orders still name it. */
    remove(goods: Goods) {
      goods.deleted = true
      for (const spec of goods.specs) spec.deleted = true
    },
  }
  // Nobody can buy these: a goods that waits for its first spec, and a job.
  const bare = records.create({ shid: 2001, cpmc: '紫苏', dlid: 11, xlid: 112 })
  records.of(bare).onShelfTime = `${shiftDays(today(), -50)} 08:10:00`
  const work = { lcsx: 35_301, zdkc: 4, productDescription: '会做面包，早上五点上班' }
  const job = records.create({ shid: 2207, cpmc: '面包师', ...work })
  records.of(job).job = {
    customTagMaps: [{ customTagId: 50_001, customTagName: '包吃住' }],
    maxInventory: 6,
  }
  return records
}

/** The grades of a big class; what comes packed has none. */
const gradesOf = (bigClass: unknown) =>
  Number(bigClass) >= 11 && Number(bigClass) <= 18
    ? ['一级', '二级', '三级'].map((text, place) => ({ id: 2471 + place, text }))
    : []

/** The goods of every supplier as they keep them. */
export const supplierGoodsOf = (platform: Platform) => platform.keep(makeSupplierGoods)
