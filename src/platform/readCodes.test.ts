import { expect, test, vi } from 'vitest'

const link = 'https://m.cn/?orderId=5'
const barcode = '6901234567892'
const library = vi.hoisted(() => ({ offline: false, broken: false }))
/** Once its code has not come, it doesn't ask for it again. */
vi.mock('barcode-detector/ponyfill', () => ({
  prepareZXingModule() {},
  purgeZXingModule() {
    library.broken = false
  },
  BarcodeDetector: class {
    async detect() {
      library.broken ||= library.offline
      if (library.broken) throw new Error('Barcode detection service unavailable.')
      return [link, barcode].map(rawValue => ({ rawValue }))
    }
  },
}))

test.each([
  [{}, link],
  [{ goods: true }, barcode],
  [{ waybill: true }, barcode],
])('of a link above a bar code, a scanner with %o reads %s', async (options, read) => {
  const { readCode } = await import('./readCodes')
  expect(await readCode(new Blob(), options)).toBe(read)
})

test('codes are read as soon as there is a signal again', async () => {
  const { readCode } = await import('./readCodes')
  library.offline = true
  await expect(readCode(new Blob(), {})).rejects.toThrow()
  library.offline = false
  expect(await readCode(new Blob(), {})).toBe(link)
})
