/*
 * Parses two text tables, one of shops and one of what they sell, into shop and goods records.
 * demoShops comes first, because industryGoods takes its shops and finds each goods' class among
 * theirs. Both number goods by merchant and place in the stock table, and the lists of compulsory
 * goods and surcharges rely on those numbers. Shops without stock here, such as the fresh produce
 * merchants, yield no goods.
 */
import { OWN, shelfClasses } from './demoShelves'
import type { Goods, Shop, Spec } from './shop'

/** "merchant industry picture name, kind, telephone, hours, tenths of the price, position, address" */
const fronts = `
2001 1 🥦 青禾蔬菜, 蔬菜豆品, 13800002001, 04:00-21:00, 9, 113.0295 28.2063, 马王堆街道古汉路 16 号
2002 1 🥩 老周鲜肉铺, 肉禽, 13800002002, 04:00-21:00, 0, 112.9958 28.1322, 洞井街道洞井市场 A12
2201 2 🍲 湘味小馆, 湘菜, 13900002201, 10:00-14:00 | 16:30-23:00, 8.5, 112.881 28.212, 岳麓区麓谷大道 27 号
2202 2 🍜 老长沙米粉, 粉面小吃, 13900002202, 06:30-14:00, 0, 112.97 28.19, 天心区坡子街 5 号
2203 70 💧 湘江水站, 桶装水, 13900002203, 08:00-22:00, 9.5, 112.9721 28.1698, 天心区书院路 88 号
2204 3 🏨 春晖酒店, 商务酒店, 13900002204, 00:00-23:59, 8, 112.9836 28.2174, 开福区湘雅路 21 号
2205 4 🧹 洁万家家政, 家政保洁, 13900002205, 08:00-22:00, 0, 113.0061 28.1793, 雨花区曙光中路 9 号
2206 5 🧺 邻里百货, 日用百货, 13900002206, 08:00-22:00, 9.2, 113.0184 28.1996, 芙蓉区远大一路 310 号
2207 6 🥐 麦香烘焙, 面包蛋糕, 13900002207, 08:00-22:00, 0, 112.9884 28.2391, 开福区芙蓉北路 199 号
2005 1 🐟 洞庭水产, 水产, , 04:00-21:00, 0, 112.965 28.235, 开福区湘江中路 310 号
2208 7 💐 街角花店, 鲜花, 13900002208, 08:00-22:00, 8.8, 112.9126 28.2148, 岳麓区含光路 40 号
2209 8 🖨️ 快印图文, 图文印刷, 13900002209, 08:00-22:00, 0, 112.9968 28.1567, 雨花区韶山中路 402 号
2003 1 🟫 王记豆制品, 豆制品, 13800002003, 04:00-21:00, 0, 113.0268 28.2041, 马王堆街道古汉路 20 号
2004 1 🥚 农家禽蛋, 禽蛋, 13800002004, 04:00-21:00, 0, 113.0321 28.2079, 马王堆街道古汉路 31 号
2006 1 🌾 粮满仓粮油, 粮油, 13800002006, 06:00-21:00, 0, 113.0342 28.2102, 马王堆街道火炬路 6 号
2210 5 🪣 惠民日杂, 日用百货, 13900002210, 08:00-21:00, 0, 112.9214 28.0912, 天心区芙蓉南路 620 号
2101 10 🏪 邻鲜自助店, 自助店, 13900002101, 00:00-23:59, 0, 112.9836 28.2041, 春晖街道林语路 88 号`

/**
 * What the shops sell that don't sell fresh produce: "class: picture name member price and price, …".
 * A goods' number follows from its place: add new ones at the end.
 */
const stock: Record<number, string> = {
  2201: `招牌: 🍛 小炒黄牛肉 42 48, 🐟 剁椒鱼头 68 78
    热菜: 🥬 清炒时蔬 18 20
    主食: 🍚 柴火米饭 3 3
    餐具: 🍵 餐具茶位 2 2.5
    热菜: 🌶️ 农家辣椒炒肉 32 36, 🍲 筒骨萝卜汤 38 42`,
  2202: `招牌: 🍜 肉丝粉 9 10, 🍲 牛肉粉 14 16
    米粉: 🍜 红烧牛肉粉 19 22
    小吃: 🥟 手工煎饺 12 14, 🍡 糖油粑粑 7 8
    饮品: 🧋 冰酸梅汤 5.6 6
    餐具: 🍵 餐具茶位 2 2.5`,
  2203: `招牌: 💧 山泉水 18.9L 16 18, 🫗 纯净水 12L 11 12
    押金: 🪣 空桶押金 30 30
    服务: 🪜 爬楼服务费 2 3`,
  2204: `招牌: 🛏️ 标准双床房 218 268, 🛏️ 大床房 238 288
    套房: 🛋️ 家庭套房 358 428, 🛋️ 行政套房 428 498
    钟点房: 🕒 钟点房 4 小时 88 108`,
  2205: `招牌: 🧹 日常保洁 2 小时 88 98, 🪟 擦玻璃 60 70
    清洗: 🍳 油烟机清洗 128 158, ❄️ 空调清洗 90 110
    保洁: 🧽 深度保洁 4 小时 198 228`,
  2206: `招牌: 🧻 抽纸 3 层 10 包 19.9 23.9, 🧴 洗洁精 5kg 16.8 19.8
    纸品: 🧻 厨房纸 2 卷 8.9 10.9
    洗护: 🧼 洗手液 500ml 9.9 12.9
    厨具: 🔪 不锈钢菜刀 39 48, 🥢 竹筷 10 双 12.8 15.8`,
  2207: '招牌: 🥐 原味可颂 6 7, 🍞 鲜奶吐司 12 14',
  2208: '招牌: 🌻 向日葵花束 49 59',
  2209: '招牌: 🧾 菜单印制 2.5 3, 🪪 名片 200 张 25 30',
  2210: '招牌: 🪣 塑料水桶 15L 12 15, 🧹 扫把套装 18 22',
}

/** Goods that every order of the shop has to hold. */
export const mustOrder = [22_014, 22_026]

/** Goods that are sold only along with water, by the kind of surcharge. */
export const surcharges: Record<number, Record<string, number[]>> = {
  2203: { 空桶押金: [22_032], 爬楼服务: [22_033] },
}
/**
 * Looks through the surcharges of all shops, so the goods' number alone is enough.
 */
export const isSurcharge = (mcid: number) =>
  Object.values(surcharges).some(kinds => Object.values(kinds).flat().includes(mcid))

/**
 * A merchant without stock gives an empty list: the empty text still makes one line, but nothing
 * in it matches.
 */
const rowsOf = (shid: number) =>
  (stock[shid] ?? '').split('\n').flatMap(line => {
    const [kind = '', goods = ''] = line.trim().split(': ')
    return goods.split(', ').flatMap(text => {
      // The last two words are the prices and all between picture and prices is the name, so '抽纸 3
      // 层 10 包 19.9 23.9' keeps its inner numbers. An entry that doesn't fit is dropped silently,
      // which moves the numbers of those after it.
      const [, img, name, member, original] = /^(\S+) (.+) (\S+) (\S+)$/.exec(text) ?? []
      return name
        ? { kind, img: img!, name, member: Number(member), original: Number(original) }
        : []
    })
  })

export const demoShops = (): Shop[] =>
  fronts
    .trim()
    .split('\n')
    .map(line => {
      // An empty field still needs its separators, as with the missing telephone of 2005, or the
      // later fields shift. An address can't contain a comma followed by a space; the rest would
      // be lost.
      const [title, kind, phone, businessHours, discount, position, address] = line.split(', ')
      const [, shid, hyid, img, name] = /^(\d+) (\d+) (\S+) (.+)$/.exec(title!)!
      const [longitude, latitude] = position!.split(' ').map(Number)
      const number = Number(shid)
      // The place is counted before filtering, so it yields the same number as in industryGoods.
      // For 2203 this drops 22032 and 22033, and with them the classes 押金 and 服务.
      const kinds = rowsOf(number).filter((_, place) => !isSurcharge(number * 10 + place))
      // Classes are numbered by first appearance, so the second 热菜 line of 2201 falls under 22011
      // again. The own store takes its shelves instead, weighed ones first, since integer keys are
      // listed in ascending order.
      return {
        shid: number,
        hyid: Number(hyid),
        name: name!,
        img: img!,
        kind: kind!,
        phone: phone!,
        businessHours: businessHours!,
        discount: Number(discount),
        longitude: longitude!,
        latitude: latitude!,
        address: address!,
        classes:
          number === OWN.shid
            ? shelfClasses()
            : [...new Set(kinds.map(row => row.kind))].map((text, place) => ({
                c1: number * 10 + place,
                B113: text,
              })),
      }
    })

/**
 * By industry; goods of any other are counted in 份.
 */
const units: Record<number, string> = { 3: '间', 4: '次', 70: '桶' }
/** Sold out, and nearly. */
const short: Record<number, number> = { 22025: 0, 22024: 3 }

export const industryGoods = (shops: Shop[]): Goods[] =>
  shops.flatMap(({ shid, hyid, classes }) =>
    rowsOf(shid).map(({ kind, img, name, member, original }, place) => {
      // Leaves room for ten goods a merchant; an eleventh would take the first number of the next
      // merchant.
      const mcid = shid * 10 + place
      const smdw = units[hyid] ?? '份'
      // Water is sold singly and by five, as specs 220300 and 220301 for the first goods of 2203;
      // its surcharges only singly.
      const sizes = hyid === 70 && !isSurcharge(mcid) ? [1, 5] : [1]
      // Both sizes carry the same price figures, with the size in units. Purchase equals the
      // member price here, unlike for packaged goods. A surcharge finds no class and gets 0, and a
      // stock of 0 in short is kept, since ?? replaces only a missing entry.
      return {
        mcid,
        shid,
        hyid,
        bigClass: 0,
        name,
        img,
        smallClass: classes.find(({ B113 }) => B113 === kind)?.c1 ?? 0,
        specs: sizes.map(
          (smsl, size): Spec => ({
            cphtid: mcid * 10 + size,
            smsl,
            smdw,
            zxdw: smdw,
            units: smsl,
            hdname: '',
            prices: {
              member: Math.round(member * 1000),
              original: Math.round(original * 1000),
              purchase: Math.round(member * 1000),
            },
            buhuo: short[mcid] ?? (hyid === 3 ? 6 : 99),
            state: 1,
            review: 100,
          }),
        ),
      }
    }),
  )
