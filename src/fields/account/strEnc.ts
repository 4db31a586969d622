import { DES, ECB, NoPadding, Utf16BE, type WordArray } from 'crypto-es'

/** Some services send a key of digits as a number. */
export type Key = string | number | null

/** Four UTF-16 units make the 64 bits of a block; zeros fill up the last one. */
const blocks = (text?: Key) =>
  (String(text ?? '').match(/.{1,4}/gs) ?? []).map(units => Utf16BE.parse(units.padEnd(4, '\0')))

const encrypt = (block: WordArray, key: WordArray) =>
  DES.encrypt(block, key, { mode: ECB, padding: NoPadding }).ciphertext!

/**
 * A password in the form that the member service decrypts: every block goes through DES once for
 * each block of the keys. A third key counts only beside a second one.
 */
export function strEnc(text: string, firstKey: Key, secondKey?: Key, thirdKey?: Key) {
  if (!firstKey) throw new Error('the first key is missing')
  const keys = blocks(firstKey).concat(blocks(secondKey), secondKey ? blocks(thirdKey) : [])
  return blocks(text)
    .map(block => keys.reduce(encrypt, block).toString().toUpperCase())
    .join('')
}
