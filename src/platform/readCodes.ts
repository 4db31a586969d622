import { BarcodeDetector, prepareZXingModule, purgeZXingModule } from 'barcode-detector/ponyfill'
import reader from 'zxing-wasm/reader/zxing_reader.wasm?url'
import type { ScanOptions } from './scan'

// Served by the app itself, not by the library's host.
const overrides = { locateFile: () => reader }

/**
 * The reader puts a 0 before the 12 digits of a UPC-A, which would make the label of a scale read like the bar code of
 * a goods.
 */
const textOf = ({ format, rawValue }: { format: string; rawValue: string }) =>
  format === 'ean_13' ? rawValue.replace(/^0/, '') : rawValue

/** The text of a code in a picture or in what a video shows right now. */
export async function readCode(
  picture: Blob | HTMLVideoElement,
  { qrOnly, waybill, goods }: ScanOptions,
) {
  prepareZXingModule({ overrides })
  const detector = new BarcodeDetector({
    formats: qrOnly
      ? ['qr_code']
      : ['qr_code', 'ean_13', 'ean_8', ...(waybill ? (['code_128'] as const) : [])],
  })
  const found = await detector.detect(picture).catch(problem => {
    // A reader that didn't come on a weak signal would never be fetched again.
    purgeZXingModule()
    throw problem
  })
  // Packages show links beside their bar code.
  const isWanted = (text: string) => !(goods || waybill) || !text.includes('://')
  return found.map(textOf).find(isWanted)
}
