import { memberService } from '@/common/assumedServices'

/** Calls that no service has named yet: to be replaced here, and only here. */

/** Both are sealed. */
export const changePassword = (oldPassword: string, password: string) =>
  memberService.post(
    'member/modify/password',
    { oldPassword, password },
    { offline: '没有收到答复，新密码可能已经生效' },
  )
