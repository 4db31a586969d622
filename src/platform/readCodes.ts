import { BarcodeDetector, prepareZXingModule } from 'barcode-detector/ponyfill'
import reader from 'zxing-wasm/reader/zxing_reader.wasm?url'
import type { ScanOptions } from './scan'

// Served by the app itself, not by the library's host.
prepareZXingModule({ overrides: { locateFile: () => reader } })

/** The text of a code in a picture or in what a video shows right now. */
export async function readCode(
  picture: Blob | HTMLVideoElement,
  { qrOnly, waybill, goods }: ScanOptions,
) {
  const detector = new BarcodeDetector({
    formats: qrOnly
      ? ['qr_code']
      : ['qr_code', 'ean_13', 'ean_8', ...(waybill ? (['code_128'] as const) : [])],
  })
  const found = await detector.detect(picture)
  // Packages show links beside their bar code.
  const isWanted = (text: string) => !(goods || waybill) || !text.includes('://')
  return found.find(({ rawValue }) => isWanted(rawValue))?.rawValue
}
