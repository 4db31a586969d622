/** Merchants as buyers meet them on the home page, in adverts, searches and directories. */
export interface Shop {
  /**
   * Has to be unique, and not only for the shop itself: the ids of its goods are worked out from
   * it.
   */
  shid: number
  hyid: number
  name: string
  img: string
  kind: string
  address: string
  longitude: number
  latitude: number
  /** Tenths of the price; 0 for none. */
  discount: number
  /**
   * Every entry built from the rows below gets 101, whatever its `hyid`.
   */
  isStore: 100 | 101
  goods: ShopGoods[]
}

export interface ShopGoods {
  /**
   * The shop's `shid` times ten plus the place in its list: the third goods of 2001 is 20012. An
   * eleventh would get 20020, which is already the first of 2002.
   */
  mcid: number
  name: string
  img: string
  vipPrice: number
  price: number
  /**
   * 100 where the row ends in `true`, 101 where that is left out.
   */
  isbaoyou: 100 | 101
}

/**
 * Fields are told apart by position alone. `shid` and `hyid`, or the two coordinates, can be
 * swapped without a type error, so keep this order in step with the destructuring in `shops`.
 */
type Row = [
  shid: number,
  hyid: number,
  name: string,
  img: string,
  kind: string,
  address: string,
  longitude: number,
  latitude: number,
  discount: number,
  goods: [name: string, img: string, vipPrice: number, price: number, free?: boolean][],
]

/**
 * The order here is the order of `shops`, and it does not follow `shid`: 2005 comes after 2207.
 */
const rows: Row[] = [
  [
    2001,
    1,
    '青禾蔬菜',
    '🥦',
    '蔬菜豆品',
    '马王堆街道古汉路 16 号',
    113.0295,
    28.2063,
    9,
    [
      ['上海青', '🥬', 2.2, 2.8],
      ['本地西红柿', '🍅', 3.5, 4.2],
      ['螺丝椒', '🌶️', 5.8, 6.5],
    ],
  ],
  [
    2002,
    1,
    '老周鲜肉铺',
    '🥩',
    '肉禽',
    '洞井街道洞井市场 A12',
    112.9958,
    28.1322,
    0,
    [
      ['前腿肉', '🥩', 13.8, 15.5],
      ['现剁肉馅', '🍖', 14.5, 16],
      ['土鸡', '🐔', 39, 45],
    ],
  ],
  [
    2201,
    2,
    '湘味小馆',
    '🍲',
    '湘菜',
    '岳麓区麓谷大道 27 号',
    112.881,
    28.212,
    8.5,
    [
      ['小炒黄牛肉', '🍛', 42, 48],
      ['剁椒鱼头', '🐟', 68, 78],
    ],
  ],
  [
    2202,
    2,
    '老长沙米粉',
    '🍜',
    '粉面小吃',
    '天心区坡子街 5 号',
    112.97,
    28.19,
    0,
    [
      ['肉丝粉', '🍜', 9, 10],
      ['牛肉粉', '🍲', 14, 16],
    ],
  ],
  [
    2203,
    70,
    '湘江水站',
    '💧',
    '桶装水',
    '天心区书院路 88 号',
    112.9721,
    28.1698,
    9.5,
    [
      ['山泉水 18.9L', '💧', 16, 18, true],
      ['纯净水 12L', '🫗', 11, 12, true],
    ],
  ],
  [
    2204,
    3,
    '春晖酒店',
    '🏨',
    '商务酒店',
    '开福区湘雅路 21 号',
    112.9836,
    28.2174,
    8,
    [
      ['标准双床房', '🛏️', 218, 268],
      ['大床房', '🛏️', 238, 288],
    ],
  ],
  [
    2205,
    4,
    '洁万家家政',
    '🧹',
    '家政保洁',
    '雨花区曙光中路 9 号',
    113.0061,
    28.1793,
    0,
    [
      ['日常保洁 2 小时', '🧹', 88, 98],
      ['擦玻璃', '🪟', 60, 70],
    ],
  ],
  [
    2206,
    5,
    '邻里百货',
    '🧺',
    '日用百货',
    '芙蓉区远大一路 310 号',
    113.0184,
    28.1996,
    9.2,
    [
      ['抽纸 3 层 10 包', '🧻', 19.9, 23.9, true],
      ['洗洁精 5kg', '🧴', 16.8, 19.8, true],
    ],
  ],
  [
    2207,
    6,
    '麦香烘焙',
    '🥐',
    '面包蛋糕',
    '开福区芙蓉北路 199 号',
    112.9884,
    28.2391,
    0,
    [
      ['原味可颂', '🥐', 6, 7],
      ['鲜奶吐司', '🍞', 12, 14],
    ],
  ],
  [
    2005,
    1,
    '洞庭水产',
    '🐟',
    '水产',
    '开福区湘江中路 310 号',
    112.965,
    28.235,
    0,
    [
      ['鲜活草鱼', '🐟', 8.8, 9.8],
      ['基围虾', '🦐', 36, 42],
    ],
  ],
  [
    2208,
    7,
    '街角花店',
    '💐',
    '鲜花',
    '岳麓区含光路 40 号',
    112.9126,
    28.2148,
    8.8,
    [['向日葵花束', '🌻', 49, 59]],
  ],
  [
    2209,
    8,
    '快印图文',
    '🖨️',
    '图文印刷',
    '雨花区韶山中路 402 号',
    112.9968,
    28.1567,
    0,
    [
      ['菜单印制', '🧾', 2.5, 3],
      ['名片 200 张', '🪪', 25, 30],
    ],
  ],
]

/**
 * Built once, when the module loads, so all importers share the same objects. Goods ids depend on
 * the place in the row: append new goods at the end, since one put in front shifts the ids of
 * those behind it.
 */
export const shops: Shop[] = rows.map(
  ([shid, hyid, name, img, kind, address, longitude, latitude, discount, goods]) => ({
    shid,
    hyid,
    name,
    img,
    kind,
    address,
    longitude,
    latitude,
    discount,
    isStore: 101,
    goods: goods.map(([title, picture, vipPrice, price, free], place) => ({
      mcid: shid * 10 + place,
      name: title,
      img: picture,
      vipPrice,
      price,
      isbaoyou: free ? 100 : 101,
    })),
  }),
)

/** Kilometres between two near points; good enough for a sorted list. */
export function kilometres(
  from: { longitude: number; latitude: number },
  to: { longitude: number; latitude: number },
) {
  // Kilometres per degree. A degree of longitude shrinks away from the equator, to about 98.2 at
  // 28° north, where these shops lie; much further north or south this part is off.
  const across = (from.longitude - to.longitude) * 98.2
  const up = (from.latitude - to.latitude) * 111.2
  // Signs drop out, so either point may come first. From 2001 to 2002 it is 3.31 across and 8.24
  // up, about 8.88 in all.
  return Math.hypot(across, up)
}
