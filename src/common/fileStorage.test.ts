/*
 * Writes and reads one private file, showing that an unknown name reads as empty text and that a
 * second write leaves nothing of a longer first one.
 */
import { expect, test } from 'vitest'
import { readFile, writeFile } from './fileStorage'

test('a value becomes JSON with one member a line, and replaces what was there', async () => {
  expect(await readFile('new.json')).toBe('')
  await writeFile('new.json', 'something longer than what follows, and gone afterwards')
  // The break inside 名 is already escaped when the indentation is stripped, so its two spaces
  // survive.
  await writeFile('new.json', { type: 'normal', data: { 名: 'a\n  b', list: [1, {}], none: [] } })
  expect(await readFile('new.json')).toBe(
    [
      '{',
      '"type": "normal",',
      '"data": {',
      '"名": "a\\n  b",',
      '"list": [',
      '1,',
      '{}',
      '],',
      '"none": []',
      '}',
      '}',
    ].join('\n'),
  )
})
