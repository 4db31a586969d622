/*
 * Answers one route with a fixed point, whatever the request holds.
 */
import type { Platform } from '../../platform'

export default function location(platform: Platform) {
  platform.on('eating/defaultLocation', () => ({ jd: 112.976441, wd: 28.1947654 }))
}
