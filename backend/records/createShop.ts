import { demoBuyers } from './buyers'
import { demoCoupons } from './coupons'
import { demoGoods } from './goods'
import { industryGoods, industryShops } from './industryShops'
import type { Favourite, Shop, Shops } from './shop'

/** What the ordering services share: each backend starts with its own. */
export const createShop = (): Shops => ({
  shops: [...demoShops(), ...industryShops()],
  goods: [...demoGoods(), ...industryGoods()],
  get fresh() {
    return this.goods.filter(({ hyid }) => hyid === 1)
  },
  buyers: demoBuyers(),
  cart: [],
  lastLine: 0,
  coupons: demoCoupons(),
  orders: [],
  payments: [],
  favourites: demoFavourites(),
})

const demoFavourites = (): Favourite[] => [
  { shid: 2001 },
  { shid: 2002 },
  { shid: 2003 },
  { shid: 2001, mcid: 10_004 },
  { shid: 2001, mcid: 10_015 },
  { shid: 2001, mcid: 10_041 },
]

const demoShops = (): Shop[] =>
  [
    [2001, '青禾蔬菜', '13800002001'],
    [2002, '老周鲜肉铺', '13800002002'],
    [2003, '王记豆制品', '13800002003'],
    [2004, '农家禽蛋', '13800002004'],
    [2005, '洞庭水产', ''],
    [2006, '粮满仓粮油', '13800002006'],
  ].map(([shid, name, phone]) => ({ shid, hyid: 1, name, phone }) as Shop)
