/** What stands around the industries on the home page, in one file. */
export { default as Guanggao } from '@/components/guanggao.vue'
export { default as ShopCard } from '@/components/ShopCard.vue'
export { default as GiftPacks } from './components/GiftPacks.vue'
export { default as HomeAdverts } from './components/HomeAdverts.vue'
export { default as OwnStore } from './components/OwnStore.vue'
export { default as Toubuzujian } from './components/toubuzujian.vue'
export { scanOnHome } from './scanOnHome'
