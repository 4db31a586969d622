import { mapLink } from '../place'
import type { Position } from '../position'
import { openBrowser } from './browser'

export { choosePlace, mapLink, type Place, placeChoice } from '../place'

/** The map's web page opens the map app where there is one. */
export function openPlace(place: Position, name: string, address = '') {
  openBrowser(mapLink(place, name, address))
}
