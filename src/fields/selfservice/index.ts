export { default as PaymentWait } from './components/PaymentWait.vue'
export { useCodePayment } from './useCodePayment'
