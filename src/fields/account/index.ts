export { takeInterrupted } from './interrupted'
export { wechatSignIn } from './wechat'
