import { phone } from './ownPlugins'

let wishes = 0
/** Web views can't ask for it by themselves. */
function wish(change: 1 | -1) {
  wishes += change
  phone.keepAwake({ on: wishes > 0 }).catch(console.warn)
}

export function keepAwake() {
  wish(1)
  return () => wish(-1)
}
