export { default as CaptchaField } from './components/CaptchaField.vue'
export { wechatSignIn } from './wechat'
