/*
 * Checks strEnc against a second computation of the same cipher, built on Node's crypto. Text and
 * keys both become padded bytes, and the data then passes through DES once for each key block, in
 * the order of the keys.
 */
import { createCipheriv } from 'node:crypto'
import { expect, test } from 'vitest'
import { strEnc } from './strEnc'

/** The text as bytes, filled up to whole blocks. */
function bytes(text: string) {
  // Five units need ceil(5 / 4) = 2 blocks, so 16 bytes; alloc zeroes them, and what stays
  // unwritten is the padding.
  const filled = Buffer.alloc(Math.ceil(text.length / 4) * 8)
  for (let unit = 0; unit < text.length; unit++)
    filled.writeUInt16BE(text.charCodeAt(unit), unit * 2)
  return filled
}

/** Triple DES under three equal keys is DES, which newer versions of Node no longer offer alone. */
function des(data: Buffer, key: Buffer) {
  const cipher = createCipheriv('des-ede3', Buffer.concat([key, key, key]), null)
  // The data fills whole blocks already; automatic padding would append another one.
  return Buffer.concat([cipher.setAutoPadding(false).update(data), cipher.final()])
}

function expected(text: string, ...keyTexts: string[]) {
  let data = bytes(text)
  for (const key of keyTexts.map(bytes))
    for (let block = 0; block < key.length; block += 8)
      data = des(data, key.subarray(block, block + 8))
  return data.toString('hex').toUpperCase()
}

test.each([[['key1']], [['12345']], [['first', '第二']], [['first key', 'second', '第三把钥匙']]])(
  'texts of 0 to 9 units under the keys %j',
  keys => {
    const [first, ...others] = keys
    // The emoji takes two UTF-16 units, so the slice of 6 units ends in half of it.
    for (const whole of ['Passw0rd!', '密码abc😀密码'])
      for (let length = 0; length <= whole.length; length++) {
        const text = whole.slice(0, length)
        expect(strEnc(text, first, ...others), text).toBe(expected(text, ...keys))
      }
  },
)

test('keys that come as numbers', () => {
  expect(strEnc('secret', 12345, 678901)).toBe(expected('secret', '12345', '678901'))
})

test('a key without the one before it', () => {
  // Without a second key the third one drops out, too, and only 'first' encrypts.
  for (const second of ['', null])
    expect(strEnc('secret', 'first', second, 'third')).toBe(expected('secret', 'first'))
  expect(() => strEnc('secret', '', 'second')).toThrow()
})
