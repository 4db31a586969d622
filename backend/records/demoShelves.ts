/*
 * Describes the self-service stores' shelves as text and expands them into numbered rows, one for
 * each size of each goods. The rows of packed shelves are then grouped by name into goods with
 * several specs, while weighed shelves stay rows. The shelves also serve as the stores' classes,
 * so a shelf's id links a goods to its class.
 */
import type { Goods } from './shop'

/** The shelves of a self-service store: "goods price supplier: specs", the price for the first spec. */
const packed: Record<string, string> = {
  'A1 粮油': `金健长粒香大米 42.8 金健粮油: 5kg 10kg 25kg
    盛湘丝苗米 36.5 盛湘米业: 5kg 10kg 25kg
    东北五常稻花香大米 59.9 金健粮油: 5kg 10kg 25kg
    道道全浓香菜籽油 68 道道全: 5L 10L 20L
    金浩纯正山茶油 128 金浩茶油: 1L 2L 5L
    大豆油餐饮装 52.6 道道全: 5L 10L 20L
    压榨一级花生油 89.9 道道全: 2L 5L 10L
    高筋小麦粉 18.6 裕湘食品: 2.5kg 5kg 25kg
    裕湘挂面 6.8 裕湘食品: 500g 1kg 5kg
    常德米粉干粉 12.5 裕湘食品: 500g 1kg 5kg
    东北黑木耳小碗耳山珍干货 26.8 湘山干货: 100g 250g 500g
    红薯粉丝 9.9 湘山干货: 250g 500g 2kg
    五香花生米 8.5 湘山干货: 200g 500g 2kg
    小黄姜红糖 15.8 湘山干货: 250g 500g 1kg
    有机黄小米 13.9 湘山干货: 500g 1kg 5kg
    黑芝麻 16.8 湘山干货: 250g 500g 1kg
    圆糯米 11.6 盛湘米业: 1kg 2.5kg 5kg`,
  'A2 调味': `龙牌酱油 9.8 龙牌食品: 500ml 1.8L
    长康陈醋 7.6 长康食品: 500ml 1.8L
    老坛剁辣椒 12.8 坛坛香: 350g 1kg
    浏阳豆豉 8.9 坛坛香: 250g 500g
    鸡精调味料 15.6 长康食品: 200g 1kg
    加碘食用盐 2.5 湘衡盐业: 400g`,
  'B1 饮料': `湘江源饮用天然水 1.8 湘江源: 550ml 5L
    老长沙酸梅汤 4.5 湘江源: 500ml
    纯牛奶 3.2 南山乳业: 250ml 1L
    椰子汁 5.8 湘江源: 245ml 1.25L`,
}
/** What is weighed comes from the suppliers of fresh produce. */
const weighed: Record<string, string> = {
  'C1 蔬菜': `上海青 2.36 青禾蔬菜: 散装
    精品西兰花 4.15 青禾蔬菜: 散装
    本地螺丝椒 5.9 青禾蔬菜: 散装
    高山娃娃菜 2.9 青禾蔬菜: 散装
    沙地胡萝卜 1.32 青禾蔬菜: 散装
    现挖带泥洪湖粉糯莲藕 4.8 青禾蔬菜: 散装`,
  'C2 鲜肉': `冷鲜五花肉 19.8 老周鲜肉: 散装
    前腿肉 16.5 老周鲜肉: 散装
    手工现剁猪肉馅 18.9 老周鲜肉: 散装`,
  'C3 水果': `赣南脐橙 5.8 青禾蔬菜: 散装
    红富士苹果 6.5 青禾蔬菜: 散装
    香蕉 3.2 青禾蔬菜: 散装`,
}

/** The first that fits a name is its picture. */
const pictures = {
  '🧂': /盐|鸡精/,
  '🍶': /酱油|醋/,
  '🌶️': /辣椒|螺丝椒/,
  '🫘': /豆豉/,
  '🍜': /面$|粉干粉|粉丝/,
  '🌾': /小麦粉|小米|芝麻/,
  '🍄': /木耳/,
  '🥜': /花生米/,
  '🍯': /红糖/,
  '🌻': /油/,
  '🍚': /米/,
  '💧': /饮用/,
  '🥤': /酸梅汤/,
  '🥛': /牛奶/,
  '🥥': /椰子/,
  '🥦': /西兰花/,
  '🥕': /胡萝卜/,
  '🥩': /肉/,
  '🍊': /橙/,
  '🍎': /苹果/,
  '🍌': /香蕉/,
  '🥬': /./,
}
/**
 * The order of the pictures decides: 酱油 has to come before the plain 油, and 粉干粉 before 米. The last
 * pattern fits any name that isn't empty, so a picture is always found.
 */
const pictureOf = (name: string) => Object.entries(pictures).find(([, fits]) => fits.test(name))![0]

/** Grams or millilitres. */
const amountOf = (spec: string) =>
  Number.parseFloat(spec) * (/\d(kg|L)$/.test(spec) ? 1000 : 1) || 1

/**
 * Shelf ids come from the start, 680, 681 and so on for 68000, while goods are numbered through
 * all shelves of the call. Packed rows must therefore stay below 69000, where the weighed ones
 * begin.
 */
function shelvesOf(shelves: Record<string, string>, start: number) {
  let number = start
  return Object.entries(shelves).map(([hjmc, text], index) => ({
    hjId: start / 100 + index,
    hjmc,
    goods: text.split('\n').flatMap(line => {
      const [, name, price, supplier, specs] = /^\s*(.+) ([\d.]+) (.+): (.+)$/.exec(line)!
      const sizes = specs!.split(' ')
      return sizes.map(spec => {
        // Larger sizes cost a little less for their amount. Rice at 42.8 for 5kg gives 2 ** 0.95,
        // about 1.932, for 10kg, hence 82.7 for members and 89.3 as the original price. 散装 has no
        // number and counts as 1, so its price stays as listed.
        const times = (amountOf(spec) / amountOf(sizes[0]!)) ** 0.95
        const member = Math.round(Number(price) * times * 10) / 10
        const original = Math.round(member * 10.8) / 10
        return { number: ++number, name: name!, spec, member, original, supplier: supplier! }
      })
    }),
  }))
}

/** By what a shelf holds: 100 for weighed goods, 101 for all others. */
export const demoShelves = () => ({
  101: shelvesOf(packed, 68_000),
  100: shelvesOf(weighed, 69_000),
})

/** The stores' own merchant and industry. */
export const OWN = { shid: 2101, hyid: 10 }

/** The stores' goods are found by their shelves. */
export const shelfClasses = () =>
  Object.values(demoShelves())
    .flat()
    .map(({ hjId, hjmc }) => ({ c1: hjId, B113: hjmc.replace(/^\S+ /, '') }))

/** Packaged goods are the stores' own; buyers meet them only there. */
export function packagedGoods(): Goods[] {
  const rows = demoShelves()[101].flatMap(({ hjId, goods }) => goods.map(row => ({ ...row, hjId })))
  // Sizes of one name become one goods; a name on two shelves would be merged too, under the first
  // shelf.
  const names = [...new Set(rows.map(({ name }) => name))]
  // Goods are numbered from 21010 by place and run past 21019, into the numbers that merchants
  // 2102 and 2103 would get for their stock. Prices are in thousandths, with purchase at 88% of
  // the member price: 42.8 gives 42800 and 37664.
  return names.map((name, place) => ({
    ...OWN,
    mcid: 21_010 + place,
    name,
    img: pictureOf(name),
    bigClass: 0,
    smallClass: rows.find(row => row.name === name)!.hjId,
    specs: rows
      .filter(row => row.name === name)
      .map(({ number, spec, member, original }) => ({
        cphtid: number + 40_000,
        smsl: Number.parseFloat(spec),
        smdw: spec.replace(/^[\d.]+/, ''),
        zxdw: '件',
        units: 1,
        buhuo: 99,
        state: 1,
        review: 100,
        hdname: '',
        prices: {
          member: Math.round(member * 1000),
          original: Math.round(original * 1000),
          purchase: Math.round(member * 880),
        },
      })),
  }))
}
