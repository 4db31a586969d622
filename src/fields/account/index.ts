export { takeInvitation } from './invitation'
export { wechatSignIn } from './wechat'
