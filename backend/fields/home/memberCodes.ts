import { type Platform, refuse } from '../../platform'
import { SELF_SERVICE } from '../../records/fronts'

/** What the codes and links that members show to others lead to. */
export default function memberCodes(platform: Platform) {
  // 101 for merchants that are self-service stores.
  platform.on('experienceshovip/CodeIsStore', ({ data: { shid } }) =>
    platform.shop.shops.some(one => one.shid === Number(shid) && one.hyid === SELF_SERVICE)
      ? 101
      : 100,
  )
  platform.on('offline/updateVipPid', ({ data, member }) =>
    Number(data.vipcode) === member.memberId ? refuse('不能绑定自己') : null,
  )
  platform.on('promotion/UpdatezhaoshangTeam', () => null)
}
