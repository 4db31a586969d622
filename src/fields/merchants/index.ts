export { industries } from './applications'
export { chosenRegion, type RegionChoice, regionFilter } from './region'
