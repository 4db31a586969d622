export { takeInterrupted } from './interrupted'
export { signInFromWechat, takeOverLogin } from './signInFromWechat'
export { wechatSignIn } from './wechat'
