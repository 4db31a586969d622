/*
 * Finds the UTF-8 bytes of a QR code inside the printer's commands and checks the length before
 * them and the command after them.
 */
import { expect, test } from 'vitest'
import { receiptCommands } from './receiptPrinter'

test('long and Chinese codes reach the printer whole', () => {
  const code = `https://example.com/${'x'.repeat(120)}?店=菜心`
  const bytes = receiptCommands([{ code, caption: '扫码' }])
  const sent = new TextEncoder().encode(code)
  const start = bytes.findIndex((_, place) => sent.every((byte, at) => bytes[place + at] === byte))
  // Before the text lie two length bytes, low one first, then the three of `1P0`, which the length
  // includes: 151 bytes of text give 154 and 0.
  expect(bytes[start - 5]! + bytes[start - 4]! * 256).toBe(sent.length + 3)
  expect([...bytes.slice(start + sent.length, start + sent.length + 3)]).toEqual([0x1d, 0x28, 0x6b])
})
