export { default as PaymentWait } from './cashier/PaymentWait.vue'
export { useCodePayment } from './cashier/useCodePayment'
