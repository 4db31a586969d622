import type { Platform } from '../platform'
import { timeText } from './orders'

/** A buyer's report that a goods is sold cheaper elsewhere. */
export interface Bounty {
  sqid: number
  /** The goods, and the merchant whose goods it is. */
  mcid: number
  shid: number
  cphtid: number
  memberId: number
  /** 1467 waits for a second review, 1470 for the first one, 1471 passed, 1472 is invalid. */
  state: 1467 | 1470 | 1471 | 1472
  submitted: string
  /** What the review says. */
  remark: string
  /** Yuan that the reporter got. */
  reward: number
  /** The pictures of our offer and of the other one. */
  ownPicture: string
  otherPicture: string
  /** The other platform, and how many yuan it asks. */
  otherPlatform: string
  otherPrice: number
}

const demos: [goods: string, state: Bounty['state'], reward: number, remark: string][] = [
  ['上海青', 1470, 0, ''],
  ['西兰花', 1470, 0, ''],
  ['大白菜', 1471, 10, '同规格确实更低，已奖励'],
  ['黄心土豆', 1472, 0, '对方是活动价，规格也不同'],
  ['五花肉', 1470, 0, ''],
  ['排骨', 1471, 20, '已核对'],
]

const makeBounties = ({ shop }: Platform): Bounty[] =>
  demos.map(([name, state, reward, remark], place) => {
    const { mcid, shid, specs, img } = shop.goods.find(goods => goods.name === name)!
    return {
      sqid: 310_001 + place,
      mcid,
      shid,
      cphtid: specs[0]!.cphtid,
      memberId: 1001,
      state,
      reward,
      remark,
      ownPicture: img,
      otherPicture: '🧾',
      otherPlatform: '隔壁市场',
      otherPrice: Math.round(specs[0]!.prices.member * specs[0]!.units * 0.85) / 1000,
      submitted: timeText(Date.now() - (place * 19 + 2) * 3_600_000),
    }
  })

export const bountiesOf = (platform: Platform) => platform.keep(makeBounties)
