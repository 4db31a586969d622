/** What a customer's shop has got and used; its host gives the contract as `htid`. */
export { default as Faquanyongquan } from './components/faquanyongquan.vue'
