import { onBeforeUnmount } from 'vue'
import { beginAnew } from '@/common/feedback'
import { type HardwareHit, hardwareCodes, startScanner } from '@/platform/hardwareCodes'
import { scanner } from '@/platform/scan'
import { useScreen } from './useScreen'

/** The longest code of a goods: a camera that waits for a payment's or a member's doesn't read those either. */
const GOODS = 14

/** Hears the handheld's own scanner while the page is shown: a code belongs to the page on top, or the camera above. */
export function useHardwareCodes(hit: HardwareHit) {
  const { onShow, onHide } = useScreen()
  let stop = () => {}
  onShow(() => {
    startScanner()
    stop = hardwareCodes((code, isTyped) => {
      beginAnew()
      return scanner.value?.options.qrOnly && code.length > GOODS
        ? scanner.value.handle(code)
        : hit(code, isTyped)
    })
  })
  onHide(() => stop())
  onBeforeUnmount(() => stop())
}
