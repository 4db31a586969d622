/** The after-sales of a customer's shop; its host gives the contract as `htid`. */
export { default as Shouhoujilu } from './components/shouhoujilu.vue'
