import { needs, type Platform, refuse } from '../../platform'
import { SELF_SERVICE } from '../../records/fronts'
import { promotionOf } from '../../records/promotion'

/** What the codes and links that members show to others lead to. */
export default function memberCodes(platform: Platform) {
  // 101 for merchants that are self-service stores.
  platform.on('experienceshovip/CodeIsStore', ({ data: { shid } }) =>
    platform.shop.shops.some(one => one.shid === Number(shid) && one.hyid === SELF_SERVICE)
      ? 101
      : 100,
  )
  platform.on('promotion/UpdatezhaoshangTeam', ({ data, member }) => {
    needs(data, 'vipId')
    const { find, bring } = promotionOf(platform)
    bring(member.memberId, find(data.nameId) ?? refuse('没有这个推广人'))
  })
}
