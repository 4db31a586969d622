export { default as CustomerAgents } from './components/CustomerAgents.vue'
export { default as IndustryTile } from './components/IndustryTile.vue'
export { default as StoreForm } from './components/StoreForm.vue'
export { default as StoreProfiles } from './components/StoreProfiles.vue'
export { type IndustryEntry, openIndustry } from './industries'
export { default as HomePage } from './pages/index/index_xinban.vue'
export { pointOnMap } from './pointOnMap'
export {
  loadProfile,
  saveProfile,
} from './storeProfiles'
