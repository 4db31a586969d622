import { shiftDays, today } from '../../src/common/period'
import type { Platform } from '../platform'

export const productTypes = ['蔬菜', '肉禽蛋', '调料', '粮油'].map((name, index) => ({
  id: index + 1,
  name,
}))

/** Something that a buyer wants and the platform does not sell yet. */
export interface WantedProduct {
  name: string
  /** One of the product types, 0 for none. */
  typeId: number
  spec: string
  price: string
  monthly: string
  memberId: number
  day: string
  listed: boolean
}

/** "name, type, spec, price, wanted a month, days ago, listed meanwhile" */
const demo = `
湘西腊肉, 2, 2.5 斤/块, 86, 40 块, 3,
浏阳黑豆豉, 3, 500 克/瓶, 13.5, 24 瓶, 9, 1
冷冻虾仁(大), 2, 5 斤/包, 148, 12 包, 20,
香米 25 公斤装, 4, 50 斤/袋, 162, 30 袋, 41, 1
藕尖, 1, 约 3 斤/份, 21, 60 份, 76,`

function makeWantedProducts() {
  const products = demo
    .trim()
    .split('\n')
    .map((line): WantedProduct => {
      const [name, type, spec, price, monthly, days, listed] = line.split(/, ?/)
      return {
        name: name!,
        typeId: Number(type),
        spec: spec!,
        price: price!,
        monthly: monthly!,
        memberId: 1001,
        day: shiftDays(today(), -Number(days)),
        listed: Boolean(listed),
      }
    })
  return {
    products,
    add: (product: Omit<WantedProduct, 'day' | 'listed'>) =>
      products.unshift({ ...product, day: today(), listed: false }),
  }
}

/** What buyers and sales staff propose to sell. */
export const wantedProductsOf = (platform: Platform) => platform.keep(makeWantedProducts)
