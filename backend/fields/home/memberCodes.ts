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
  platform.on('cashdesk/vipwaitorder', () => refuse('没有待付款的收银单'))
  platform.on('cashdesk/findMember', ({ data }) =>
    platform.members
      .filter(({ memberId }) => memberId === Number(data.vipCode))
      .map(({ dpVipId }) => ({ n15137id: dpVipId })),
  )
  platform.on('offline/updateVipPid', ({ data, member }) =>
    Number(data.vipcode) === member.memberId ? refuse('不能绑定自己') : null,
  )
  platform.on('promotion/UpdatezhaoshangTeam', () => null)
}
