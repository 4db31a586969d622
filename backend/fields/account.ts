import { type AccountName, accountNames, guest } from '../accounts'
import { type Platform, refuse } from '../platform'

export default function account(platform: Platform) {
  // The sign-in links of `npm start` and `npm run look`.
  platform.on(
    'development/login',
    ({ data }) =>
      accountNames.includes(data.as)
        ? platform.grant(platform.member(data.as as AccountName))
        : refuse(`no account ${data.as}`),
    { open: true },
  )

  platform.on('member/login/uuid', () => platform.grant(guest), { open: true })
  platform.on('member/device_id', () => ({ deviceId: crypto.randomUUID() }), { open: true })
  platform.on('member/info', ({ member: { password: _, ...info } }) =>
    info.memberId ? info : refuse('请先登录'),
  )
  platform.on('member/customerFlag', ({ member }) => member.customerFlag)
  platform.on('member/unReadMessageNum', ({ member }) => ({
    unReadMessageNum: member.memberId ? 2 : 0,
  }))
  platform.on('business/SelectGysByRyID', ({ member }) => ({ gysId: member.gysId || '' }))
}
