export { wechatSignIn } from './wechat'
