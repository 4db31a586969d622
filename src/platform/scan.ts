import { shallowRef } from 'vue'
import { beginAnew } from '@/common/feedback'
import { topPage } from '@/common/navigation'
import { CallError } from '@/common/requests'
import { requestPermissions } from '@/state/Permissions'
import { runtime } from './runtime'

export interface ScanOptions {
  /** Payment and pick-up codes; otherwise goods barcodes are read too. */
  qrOnly?: boolean
  /** The bar codes of couriers, which goods don't have. */
  waybill?: boolean
  /** What goods are sold by: no link is. */
  goods?: boolean
  /** No pictures from the album: the code has to be here. */
  cameraOnly?: boolean
}

/** The scanner that is open; ScannerHost shows it. */
export const scanner = shallowRef<{
  options: ScanOptions
  handle(code: string): unknown
  close(): void
} | null>(null)

/**
 * Pages in WeChat's browser and its mini programs may get no camera, but can use its scanner. If its code doesn't
 * come, the app's own opens, which says why there is none either.
 */
const scannerOfWechat = async () => {
  if (runtime() === 'browser') return
  const code = await import('./wechatScan').catch(() => undefined)
  return code?.wechatScanner()
}
/** Until it opens again: what became of the last code can be read meanwhile. */
const REST = 1000

/**
 * Reads the codes of goods, one after the other, until the user closes the scanner or the page beneath
 * it. The next one is read once the last has been handled.
 */
export async function scanCodes(hit: (code: string) => unknown, options?: ScanOptions) {
  const handle = (code: string) => {
    beginAnew()
    return hit(code)
  }
  const page = topPage.value?.id
  const read = await scannerOfWechat()
  if (!read) return openScanner(handle, { goods: true, ...options })
  // After a code the user may have gone on, such as to pay.
  const next = async () => (topPage.value?.id === page ? read(options) : undefined)
  for (let code = await next(); code; code = await next()) {
    try {
      await handle(code)
    } catch (problem) {
      if (!(problem instanceof CallError)) throw problem
    }
    await new Promise(resolve => setTimeout(resolve, REST))
  }
}

async function openScanner(handle: (code: string) => unknown, options: ScanOptions = {}) {
  if ((await requestPermissions('CAMERA')) !== 1) return
  await new Promise<void>(resolve => {
    scanner.value = {
      options,
      handle,
      close() {
        scanner.value = null
        resolve()
      },
    }
  })
}

/** Reads one code. Undefined when the user backs out or the camera fails, which they have been told. */
export async function scanCode(options?: ScanOptions) {
  const read = await scannerOfWechat()
  if (read) return read(options)
  let found: string | undefined
  await openScanner(code => {
    found = code
    scanner.value?.close()
  }, options)
  return found
}
