/** Shelves of a store: "goods price merchant: specs", prices for the first spec. */
const standard: Record<string, string> = {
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
    糯米 11.6 盛湘米业: 1kg 2.5kg 5kg`,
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
}

/** Grams or millilitres. */
const amountOf = (spec: string) =>
  Number.parseFloat(spec) * (/\d(kg|L)$/.test(spec) ? 1000 : 1) || 1

function shelvesOf(goods: Record<string, string>, start: number) {
  let id = start
  return Object.entries(goods).map(([hjmc, text], index) => ({
    hjId: start / 100 + index,
    hjmc,
    goods: text.split('\n').flatMap(line => {
      const [, name, price, merchant, specs] = /^\s*(.+) ([\d.]+) (.+): (.+)$/.exec(line)!
      const sizes = specs!.split(' ')
      return sizes.map(guige => {
        const times = (amountOf(guige) / amountOf(sizes[0]!)) ** 0.95
        const hyj = Math.round(Number(price) * times * 10) / 10
        const fhyj = Math.round(hyj * 10.8) / 10
        return { zzdcpId: ++id, cpmc: name!, guige, hyj, fhyj, merchant: merchant! }
      })
    }),
  }))
}

/** By what a shelf holds: 100 for weighed goods, 101 for all others. */
export const storeShelves = {
  101: shelvesOf(standard, 68_000),
  100: shelvesOf(weighed, 69_000),
}

/** What the self-service stores sell. Weighed goods are sold by 斤 and have a number on their scale. */
export interface StoreGoods {
  n000069: number
  name: string
  spec: string
  unit: string
  member: number
  original: number
  merchant: string
  weighed: boolean
  plu: number
  img: string
  stock: number
}
export const storeGoods: StoreGoods[] = ([101, 100] as const).flatMap(kind =>
  storeShelves[kind].flatMap(({ goods }) =>
    goods.map(({ zzdcpId, cpmc, guige, hyj, fhyj, merchant }) => ({
      n000069: zzdcpId,
      name: cpmc,
      spec: kind === 100 ? '1斤' : guige,
      unit: kind === 100 ? '斤' : '件',
      member: hyj,
      original: fhyj,
      merchant,
      weighed: kind === 100,
      plu: zzdcpId % 1000,
      img: '',
      stock: (zzdcpId % 9) * 3,
    })),
  ),
)
export const findStoreGoods = (n000069: unknown) =>
  storeGoods.find(one => one.n000069 === Number(n000069))
