import { shallowRef } from 'vue'
import { requestPermissions } from '@/state/Permissions'

export interface ScanOptions {
  /** Payment and pick-up codes; otherwise goods barcodes are read too. */
  qrOnly?: boolean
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
 * Reads code after code until the user closes the scanner or the page beneath it. The next one is
 * read once the last has been handled.
 */
export async function scanCodes(handle: (code: string) => unknown, options: ScanOptions = {}) {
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
  let read: string | undefined
  await scanCodes(code => {
    read = code
    scanner.value?.close()
  }, options)
  return read
}
