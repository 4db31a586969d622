/*
 * Checks which code `readCode` picks and how it recovers from a failed load. The mocked detector
 * finds a link first and a bar code second, so the options alone decide the result. `library` is
 * shared by the tests, and a changed `ean` stays changed.
 */
import { expect, test, vi } from 'vitest'

const link = 'https://m.cn/?orderId=5'
const library = vi.hoisted(() => ({ offline: false, broken: false, ean: '6901234567892' }))
/** Once its code has not come, it doesn't ask for it again. */
vi.mock('barcode-detector/ponyfill', () => ({
  prepareZXingModule() {},
  // Nothing else resets `broken`; a return of the network alone does not.
  purgeZXingModule() {
    library.broken = false
  },
  BarcodeDetector: class {
    async detect() {
      library.broken ||= library.offline
      if (library.broken) throw new Error('Barcode detection service unavailable.')
      return [
        { format: 'qr_code', rawValue: link },
        { format: 'ean_13', rawValue: library.ean },
      ]
    }
  },
}))

test.each([
  [{}, link],
  [{ goods: true }, library.ean],
  [{ waybill: true }, library.ean],
])('of a link above a bar code, a scanner with %o reads %s', async (options, read) => {
  const { readCode } = await import('./readCodes')
  expect(await readCode(new Blob(), options)).toBe(read)
})

test("the label of a scale has 12 digits, whatever the reader's library puts before them", async () => {
  const { readCode } = await import('./readCodes')
  // 13 digits with a leading 0: exactly one 0 is removed, which leaves 12.
  library.ean = '0210034006507'
  expect(await readCode(new Blob(), { goods: true })).toBe('210034006507')
})

test('codes are read as soon as there is a signal again', async () => {
  const { readCode } = await import('./readCodes')
  library.offline = true
  await expect(readCode(new Blob(), {})).rejects.toThrow()
  library.offline = false
  // Succeeds only because the failed read above purged the module before it threw.
  expect(await readCode(new Blob(), {})).toBe(link)
})
