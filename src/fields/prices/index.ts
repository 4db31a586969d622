export { default as PriceInput } from './components/PriceInput.vue'
export { default as PriceSheet } from './components/PriceSheet.vue'
export { default as RecordRow } from './components/RecordRow.vue'
export { dearForMembers, saveOriginal, savePrice, shelve } from './pricing'
