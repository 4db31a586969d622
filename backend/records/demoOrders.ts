/*
 * Turns short rows of age, state and goods into complete orders for two members. Each row's goods
 * are looked up by name in the given shop, priced through the cart's functions and passed to
 * newOrder together with the timeline that suits the state. Ages count back from the moment of the
 * call, so the orders stay equally recent whenever they are built.
 */
import { dateText, shiftDays } from '@/common/period'
import { fullLines, total } from './cart'
import { DELIVERED, newOrder, timeText } from './orders'
import type { Order, Shops } from './shop'

type Demo = [hoursAgo: number, state: Order['state'], goods: string, operator?: 1]

const DAY = 24
/**
 * Numbers follow a row's place, so inserting one renumbers those after it. A row must be old
 * enough for its state, 11 hours for delivered and 14 for done, or its timeline runs into the
 * future. In the generated rows every third, from 8 days on, has an operator.
 */
const demos: Record<number, Demo[]> = {
  1001: [
    [0.2, 'unpaid', '菜心 5, 西兰花 2, 五花肉 3, 老豆腐 4, 鲜鸡蛋 2'],
    [
      5,
      'underWay',
      '黄心土豆 4, 黄皮洋葱 2, 大蒜 1, 老姜 1, 螺丝椒 3, 小米辣 1, 前腿肉 6, 生抽 2',
      1,
    ],
    [1.1 * DAY, 'delivered', '上海青 6, 香菇 2, 草鱼 3, 基围虾 1'],
    [2 * DAY, 'underWay', '山泉水 18.9L 2'],
    [3.2 * DAY, 'refunded', '牛腩 2'],
    [13 * DAY, 'done', '大床房 1'],
    [21 * DAY, 'done', '牛肉粉 1, 冰酸梅汤 1'],
    [6 * DAY, 'cancelled', '东北大米 2, 菜籽油 1'],
    ...[8, 11, 15, 19, 24, 33, 47, 62, 88, 120, 151].map(
      (days, place): Demo => [
        days * DAY,
        'done',
        [
          '菜心 8, 大白菜 5, 冬瓜 3',
          '五花肉 5, 排骨 4',
          '鲜鸡蛋 4',
          '香菇 2, 千张 3, 绿豆芽 4, 莲藕 3',
        ][place % 4]!,
        place % 3 ? undefined : 1,
      ],
    ),
  ],
  1002: [
    [20, 'delivered', '西红柿 1, 本地黄瓜 1, 土鸡蛋 1'],
    [9 * DAY, 'done', '鲈鱼 1, 香菜 1'],
    [30, 'underWay', '日常保洁 2 小时 1'],
    [4 * DAY, 'done', '抽纸 3 层 10 包 1, 洗手液 500ml 1'],
  ],
}

const MINUTE = 60_000

/** What has happened to an order by then, and how many minutes after it was placed. */
const steps: [minutes: number, text: string][] = [
  [0, '订单已提交'],
  [2, '已付款，预计次日 7-8 点送达'],
  [11 * 60, DELIVERED],
  [14 * 60, '买家已确认收货'],
]
/**
 * How many of the steps each state has reached; a refunded order keeps the payment, a cancelled
 * one stops at submission.
 */
const taken = { unpaid: 1, underWay: 2, delivered: 3, done: 4, refunded: 2, cancelled: 1 }

/** A restaurant's orders of half a year, and a few of a member. */
export const demoOrders = (shop: Shops): Order[] =>
  Object.entries(demos).flatMap(([memberId, orders]) =>
    orders.map(([hoursAgo, state, text, operator], place) => {
      const placed = Date.now() - hoursAgo * 60 * MINUTE
      const number = Number(memberId) * 100 + place
      const lines = text.split(', ').map((entry, position) => {
        // The greedy name leaves only the last number as the count: '山泉水 18.9L 2' is two of '山泉水
        // 18.9L'.
        const [, name, count] = /^(.+) (\d+)$/.exec(entry)!
        const { specs } = shop.goods.find(goods => goods.name === name)!
        return {
          gwcid: number * 100 + position,
          memberId: Number(memberId),
          cphtid: specs[0]!.cphtid,
          shuliang: Number(count),
          sfgx: 100 as const,
          day: 'tomorrow' as const,
        }
      })
      const full = fullLines(shop, lines)
      const amount = total(full, operator ? 'purchase' : 'member')
      const isUnpaid = ['unpaid', 'cancelled'].includes(state)
      return newOrder(shop, Number(memberId), lines, amount, {
        ddid: number,
        ddhzid: number + 500_000,
        operator,
        state,
        placed,
        taken:
          isUnpaid || state === 'underWay'
            ? {}
            : Object.fromEntries(full.map(({ goods }) => [goods.shid, 100])),
        balance: amount,
        visit: full[0]!.goods.hyid === 1 ? undefined : dateText(shiftDays(dateText(placed), 1)),
        timeline: steps
          .slice(0, taken[state])
          .map(([minutes, text]) => ({ time: timeText(placed + minutes * MINUTE), text })),
      })
    }),
  )
