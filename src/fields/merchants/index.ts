export { industries } from './applications'
export { default as RegionButton } from './components/RegionButton.vue'
export { chosenRegion, regionFilter } from './region'
