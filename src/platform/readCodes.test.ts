import { expect, test, vi } from 'vitest'

const link = 'https://m.cn/?orderId=5'
const barcode = '6901234567892'
vi.mock('barcode-detector/ponyfill', () => ({
  prepareZXingModule() {},
  BarcodeDetector: class {
    detect = async () => [link, barcode].map(rawValue => ({ rawValue }))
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
