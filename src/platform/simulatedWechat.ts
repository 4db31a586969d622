import { choose } from '@/common/feedback'

/** Stands in for the WeChat app in the development build. */
export async function simulatedWechat() {
  const chosen = await choose(['同意', '同意，并提供头像和昵称', '拒绝'], '模拟微信登录')
  const code = 'simulated'
  const profile = { nickName: '刘姐', avatarUrl: '', openId: 'o-1001', unionId: 'u-1001' }
  return [{ code }, { code, profile }][chosen ?? 2]
}
