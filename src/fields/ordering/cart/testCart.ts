import type { Backend } from '@backend'
import { openScreen } from '@tests/screen'
import { relaunch } from '@/common/navigation'

const CART = '/pages/jinhuodan/jinhuodan'

/** Three goods of 青禾蔬菜; 5 斤 of the first cost 23.00, in restaurant purchase 21.16. */
export const [GREENS, BROCCOLI, LETTUCE] = [100_030, 100_060, 100_090]

interface Opening {
  mode?: string
  /** Yuan that the buyer has with the platform. */
  balance?: number
  buyer?: Partial<Backend['shop']['buyers'][number]>
  stored?: Record<string, unknown>
  lines?: Partial<Backend['shop']['cart'][number]>[]
}

/** For tests: the purchase cart of a restaurant; ten times the greens, 230 yuan, unless told otherwise. */
export async function openCart({
  mode = '生鲜',
  balance = 0,
  buyer,
  stored,
  lines = [{}],
}: Opening = {}) {
  const screen = await openScreen(CART, { as: 'restaurant', stored })
  const { shop } = screen.backend
  Object.assign(shop.buyers[0]!, { balance, ...buyer })
  shop.orders = []
  shop.cart = lines.map((line, place) => ({
    gwcid: 1 + place,
    memberId: 1001,
    cphtid: GREENS,
    shuliang: 10,
    sfgx: 100,
    day: 'tomorrow',
    ...line,
  }))
  shop.lastLine = lines.length
  await relaunch(CART, { hyid: 1, name: mode })
  await screen.settle()
  screen.sent.length = 0
  return Object.assign(screen, { shop })
}
export type OpenedCart = Awaited<ReturnType<typeof openCart>>
