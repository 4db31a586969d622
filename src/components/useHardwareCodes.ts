import { onBeforeUnmount } from 'vue'
import { type HardwareHit, hardwareCodes, startScanner } from '@/platform/hardwareCodes'
import { useScreen } from './useScreen'

/** Hears the handheld's own scanner while the page is shown: a code belongs to the page on top. */
export function useHardwareCodes(hit: HardwareHit) {
  const { onShow, onHide } = useScreen()
  let stop = () => {}
  onShow(() => {
    startScanner()
    stop = hardwareCodes(hit)
  })
  onHide(() => stop())
  onBeforeUnmount(() => stop())
}
