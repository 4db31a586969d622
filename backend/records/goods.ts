/*
 * Expands a hand-written catalogue into demo goods and the class lists that go with them. `table`
 * parses `classes` once on loading and gives them numbers; the class lists and `demoGoods` read
 * from it, so the classes named in goods match the listed ids. `demoGoods` repeats the assortment
 * for each grade and lets `specOf` price the sizes. Goods are numbered by position, so inserting
 * one renumbers those after it.
 */
import type { Goods, Spec } from './shop'

/**
 * A size is `smsl` of `smdw` and holds `units` of the class's `zxdw`: [1, '箱', 20] is one box with
 * 20 斤.
 */
type Size = [smsl: number, smdw: string, units: number]

interface BigClass {
  /** Follows from its place unless given. */
  id?: number
  name: string
  shid: number
  zxdw: string
  sizes: Size[]
  /** Every goods of the class comes in each of these. */
  grades: string[]
  /** Small classes: "name: picture goods price, …", prices per smallest unit. */
  goods: string
}

/**
 * The place of a grade picks its price factor in `demoGoods`, which has three, so no list can be
 * longer. The empty grade adds nothing to the name.
 */
const PRODUCE = ['', '精选', '通货']
const PACKED = ['', '餐饮装', '家庭装']
const BY_WEIGHT: Size[] = [
  [5, '斤', 5],
  [10, '斤', 10],
  [1, '箱', 20],
]

/** What stores have to photograph twice when it arrives. */
export const FRUIT = 97

/**
 * The first ten get 11 to 20 from their places, while 水果 brings its own 97. Inserting a class
 * among them moves the ids that follow.
 */
const classes: BigClass[] = [
  {
    name: '叶菜类',
    shid: 2001,
    zxdw: '斤',
    sizes: BY_WEIGHT,
    grades: PRODUCE,
    goods: `青菜: 🥬 上海青 2.36, 🥬 小白菜 2.18, 🥬 菜心 4.6, 🥬 大白菜 1.28, 🥬 娃娃菜 2.9, 🥦 西兰花 4.15
      生菜: 🥗 球生菜 3.1, 🥗 油麦菜 3.3, 🥗 罗马生菜 3.6
      菠菜: 🌿 菠菜 3.9, 🌿 苋菜 3.4, 🌿 空心菜 2.8, 🌿 红菜薹 4.2
      芹菜: 🌱 香芹 3.7, 🌱 西芹 2.6, 🌱 香菜 8.5, 🌱 韭菜 3.2`,
  },
  {
    name: '根茎类',
    shid: 2001,
    zxdw: '斤',
    sizes: BY_WEIGHT,
    grades: PRODUCE,
    goods: `萝卜: 🥕 胡萝卜 1.32, 🥕 白萝卜 0.98, 🥕 红皮萝卜 1.6, 🥕 青萝卜 1.45
      薯芋: 🥔 黄心土豆 1.45, 🥔 小土豆 1.7, 🍠 红薯 1.9, 🍠 紫薯 3.2, 🥔 香芋 4.5, 🥔 铁棍山药 7.8
      葱姜蒜: 🧅 黄皮洋葱 1.5, 🧅 紫皮洋葱 1.7, 🧄 大蒜 5.2, 🧄 老姜 6.6, 🧄 蒜薹 7.1
      笋藕: 🎋 莴笋 2.2, 🎋 莲藕 4.8`,
  },
  {
    name: '瓜果类',
    shid: 2001,
    zxdw: '斤',
    sizes: BY_WEIGHT,
    grades: PRODUCE,
    goods: `瓜: 🥒 本地黄瓜 1.98, 🥒 丝瓜 3.8, 🥒 苦瓜 3.4, 🥒 西葫芦 2.1, 🍈 冬瓜 0.9, 🎃 南瓜 1.2
      辣椒: 🌶️ 螺丝椒 5.9, 🌶️ 小米辣 9.8, 🌶️ 线椒 4.6, 🫑 青圆椒 3.5, 🫑 红圆椒 5.4
      茄果: 🍆 长茄子 2.6, 🍆 圆茄子 2.8, 🍅 西红柿 3.2
      豆: 🌽 甜玉米 2.9, 🌱 豇豆 5.2, 🌱 四季豆 4.8`,
  },
  {
    name: '菌菇类',
    shid: 2001,
    zxdw: '斤',
    sizes: [
      [1, '斤', 1],
      [5, '斤', 5],
      [1, '箱', 10],
    ],
    grades: PRODUCE,
    goods: `鲜菇: 🍄 香菇 6.8, 🍄 平菇 3.9, 🍄 金针菇 3.6, 🍄 杏鲍菇 4.2, 🍄 口蘑 7.5, 🍄 海鲜菇 4.4, 🍄 茶树菇 8.6, 🍄 鸡腿菇 6.2, 🍄 秀珍菇 5.1, 🍄 白玉菇 5.3
      干货: 🍄 干香菇 42, 🍄 黑木耳 36, 🍄 银耳 38, 🍄 干茶树菇 45, 🌼 黄花菜 32, 🎋 干笋 28, 🍄 竹荪 96`,
  },
  {
    name: '豆制品',
    shid: 2003,
    zxdw: '斤',
    sizes: [
      [1, '斤', 1],
      [5, '斤', 5],
    ],
    grades: PACKED,
    goods: `豆腐: ⬜ 老豆腐 2.6, ⬜ 嫩豆腐 2.4, ⬜ 内酯豆腐 2.8, 🟫 油豆腐 8.2, 🟫 香干 6.9, 🟫 攸县香干 9.6, ⬜ 冻豆腐 5.2, 🟫 臭豆腐 7.8
      豆皮: 🟨 千张 6.4, 🟨 腐竹 16.5, 🟨 素鸡 7.2, 🟨 豆筋 14, 🟨 油豆皮 9.9
      豆芽: 🌱 黄豆芽 1.6, 🌱 绿豆芽 1.5, 🌱 花生芽 8.8, 🌱 豌豆苗 7.6`,
  },
  {
    name: '鲜肉',
    shid: 2002,
    zxdw: '斤',
    sizes: [
      [1, '斤', 1],
      [5, '斤', 5],
      [1, '箱', 20],
    ],
    grades: ['', '冷鲜', '冷冻'],
    goods: `猪肉: 🥩 前腿肉 11.8, 🥩 后腿肉 11.2, 🥓 五花肉 14.5, 🍖 排骨 22, 🍖 筒骨 9.5, 🥩 里脊 15.8, 🥩 猪肝 8.6, 🥩 猪肚 26, 🍖 猪蹄 16.8
      牛羊肉: 🥩 牛腱子 42, 🥩 牛腩 36, 🥩 牛里脊 48, 🥩 肥牛卷 32, 🍖 羊排 45, 🥩 羊腿肉 39, 🥩 牛百叶 24, 🍖 牛骨 7.5`,
  },
  {
    name: '禽蛋',
    shid: 2004,
    zxdw: '斤',
    sizes: [
      [1, '斤', 1],
      [10, '斤', 10],
      [1, '箱', 40],
    ],
    grades: ['', '散养', '特惠'],
    goods: `鸡鸭: 🐔 三黄鸡 9.8, 🐔 土鸡 18.5, 🐔 乌鸡 16, 🍗 鸡腿 8.2, 🍗 鸡翅中 19.6, 🍗 鸡胸肉 7.9, 🍗 鸡爪 15.5, 🦆 麻鸭 12.6, 🦆 鸭腿 8.8, 🦆 鸭血 3.2, 🦢 鹅 17.5
      蛋: 🥚 鲜鸡蛋 4.8, 🥚 土鸡蛋 9.6, 🥚 鸭蛋 7.4, 🥚 皮蛋 9.2, 🥚 咸鸭蛋 8.8, 🥚 鹌鹑蛋 8.1`,
  },
  {
    name: '水产',
    shid: 2005,
    zxdw: '斤',
    sizes: [
      [1, '斤', 1],
      [5, '斤', 5],
    ],
    grades: ['', '鲜活', '冰鲜'],
    goods: `鱼: 🐟 草鱼 7.6, 🐟 鲫鱼 9.2, 🐟 鲈鱼 18.8, 🐟 鳙鱼头 13.5, 🐟 黄骨鱼 22, 🐟 财鱼 16.8, 🐟 带鱼 14.2, 🐟 翘嘴鱼 15.6
      虾蟹: 🦐 基围虾 32, 🦐 青虾 45, 🦞 小龙虾 28, 🦀 大闸蟹 58, 🦀 花蟹 48
      贝类: 🐚 花甲 6.5, 🐚 蛏子 15.8, 🦑 鱿鱼 19.9, 🐌 田螺 5.9`,
  },
  {
    name: '调料',
    shid: 2006,
    zxdw: '瓶',
    sizes: [
      [1, '瓶', 1],
      [1, '箱', 12],
    ],
    grades: PACKED,
    goods: `酱料: 🍶 生抽 8.5, 🍶 老抽 9.2, 🍶 蚝油 10.8, 🫙 豆瓣酱 9.9, 🫙 剁辣椒 12.5, 🫙 甜面酱 7.6, 🍯 蜂蜜 26, 🍅 番茄酱 8.8
      醋酒: 🍶 白醋 4.2, 🍶 陈醋 6.8, 🍶 料酒 7.5, 🍶 米酒 11
      香料: 🧂 食盐 2.5, 🧂 味精 9.8, 🧂 鸡精 18, 🌶️ 辣椒粉 13.6, 🧂 白胡椒粉 15.9`,
  },
  {
    name: '粮油',
    shid: 2006,
    zxdw: '斤',
    sizes: [
      [10, '斤', 10],
      [1, '包', 50],
    ],
    grades: PACKED,
    goods: `米: 🍚 丝苗米 2.9, 🍚 东北大米 3.2, 🍚 泰国香米 5.6, 🍚 糯米 3.8, 🍚 小米 5.2, 🍚 黑米 6.4
      面: 🌾 高筋面粉 2.8, 🌾 中筋面粉 2.4, 🍜 挂面 4.6, 🍜 米粉 3.9, 🍜 红薯粉 7.2, 🍜 粉丝 8.4
      油: 🛢️ 大豆油 5.8, 🛢️ 菜籽油 8.6, 🥜 花生油 13.8, 🌻 葵花籽油 9.8, 🛢️ 猪油 8.9`,
  },
  {
    id: FRUIT,
    name: '水果',
    shid: 2001,
    zxdw: '斤',
    sizes: BY_WEIGHT,
    grades: [''],
    goods: `柑橘: 🍊 赣南脐橙 5.8, 🍊 砂糖橘 4.9, 🍋 柠檬 7.2
      苹果和梨: 🍎 红富士苹果 6.5, 🍐 香梨 5.6
      热带水果: 🍌 香蕉 3.2, 🥭 芒果 9.6, 🍍 菠萝 4.4`,
  },
]

/**
 * A small class appends its place to the big class's id: 生菜, second in class 11, becomes 111. That
 * leaves room for ten, and keeps small ids apart from big ones, which `classCounts` needs because
 * it compares an id with both.
 */
const table = classes.map((big, index) => {
  const id = big.id ?? 11 + index
  const small = big.goods.split('\n').map((line, place) => {
    const [name, goods] = line.trim().split(': ')
    return { id: id * 10 + place, name: name!, goods: goods!.split(', ') }
  })
  return { ...big, id, small }
})

/** The class that holds the goods of all others. */
export const EVERYTHING = 10

/**
 * `EVERYTHING` has no row in `table`, so `smallClasses` answers it with an empty list.
 */
export const bigClasses = [
  ...table.map(({ id, name }) => ({ id, text: name })),
  { id: EVERYTHING, text: '全部商品' },
]

/** Packed goods go into baskets; everything else is weighed. */
export const packedClasses = bigClasses.filter(({ text }) =>
  ['调料', '粮油', '豆制品'].includes(text),
)

export const smallClasses = (bigClass: number) =>
  (table.find(({ id }) => id === bigClass)?.small ?? []).map(({ id, name, goods }) => ({
    id,
    text: name,
    img: goods[0]!.split(' ')[0]!,
  }))

/** The classes, big or small, that any of these goods belong to, with their number. */
export const classCounts = (classes: readonly { id: number; text: string }[], goods: Goods[]) =>
  classes
    .map(({ id, text }) => ({
      lbid: id,
      name: text,
      num: goods.filter(one => [one.bigClass, one.smallClass].includes(id)).length,
    }))
    .filter(({ num }) => num)

/** Until when restaurants order for tomorrow. */
export const PURCHASE_END = '22:30'

/**
 * 叶菜类 has 17 goods, so plain 上海青 is 10001, its 精选 10018 and its 通货 10035. The text is split at
 * spaces into picture, name and price, so a name in the catalogue can't hold a space.
 */
export const demoGoods = (): Goods[] =>
  table
    .flatMap(big =>
      big.grades.flatMap((grade, rank) =>
        big.small.flatMap(small =>
          small.goods.map(text => ({ big, small, grade, rank, text: text.split(' ') })),
        ),
      ),
    )
    .map(({ big, small, grade, rank, text: [img, name, price] }, index) => {
      // The index also varies the number of sizes: out of three, indexes 0, 1 and 2 get the first
      // one, two and three.
      const mcid = 10_001 + index
      // Yuan become whole thousandths with the grade's factor applied: 2.36 gives 2360 plain, 2926
      // in the second grade and 2030 in the third.
      const unit = Math.round(Number(price) * [1000, 1240, 860][rank]!)
      return {
        mcid,
        shid: big.shid,
        hyid: 1,
        bigClass: big.id,
        smallClass: small.id,
        name: [name, grade].filter(Boolean).join(' '),
        img: img!,
        specs: big.sizes
          .slice(0, 1 + (index % big.sizes.length))
          .map((size, place) => specOf(mcid, place, size, big.zxdw, unit)),
      }
    })

/** Larger specs are cheaper by the unit; here and there one runs short or out. */
function specOf(
  mcid: number,
  place: number,
  [smsl, smdw, units]: Size,
  zxdw: string,
  price: number,
): Spec {
  // Each further place takes 4% off the price of one unit: 2360 at place 2 becomes 2171, from
  // which original 2345 and purchase 1997 follow.
  const member = Math.round(price * (1 - place * 0.04))
  const campaigns: Record<number, string> = { 3: '限时秒抢', 17: '直降价格' }
  // Remainders of `mcid` choose the exceptions, so they are the same on each run. For `buhuo` the
  // test that gives 0 comes first and wins where both match.
  return {
    cphtid: mcid * 10 + place,
    smsl,
    smdw,
    zxdw,
    units,
    prices: {
      member,
      original: Math.round(member * 1.08),
      purchase: Math.round(member * 0.92),
    },
    state: mcid % 29 === 11 ? 2 : 1,
    review: 100,
    buhuo: mcid % 19 === 7 ? 0 : mcid % 11 === 5 ? 6 : 200,
    hdname: (place === 0 && campaigns[mcid % 37]) || '',
  }
}
