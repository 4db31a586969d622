/*
 * Sends layouts through `labelCommands` and reads the bytes back with the simulated printer's
 * `tsplReader`, so that most tests judge what stands on the label and not the commands behind it.
 * `print` collects the labels that were read, and `printed` reduces them to their texts. One test
 * compares the raw bytes instead.
 */
import { expect, test } from 'vitest'
import { type PrintedLabel, tsplReader, unreadable } from '@/platform/simulatedPrinter/tspl'
import { goodsLabel } from './goodsLabel'
import { type Label, labelCommands, twoLines } from './label'
import { priceTag } from './priceTag'
import { standardShelfLabel, weighedShelfLabel } from './shelfLabel'
import { storeLabel } from './storeLabel'

function print(label: Label) {
  const labels: PrintedLabel[] = []
  tsplReader(label => labels.push(label))(labelCommands(label))
  return labels
}
function printed(text: string) {
  // The same text goes into a line and into the QR code, as both pass through `quoted`; one label
  // therefore reads `[[read, read]]`.
  const labels = print({ size: [40, 30], texts: [[0, 0, 1, 1, text]], qr: [0, 60, 4, text] })
  return labels.map(({ marks }) => marks.map(mark => mark.text))
}

// Unquoted, the second text would end its command and start a `PRINT 99`. The strawberry has no
// code of two bytes and becomes "?".
test.each([
  ['湘江鲫鱼·鳜鱼 ￥12.50/斤', '湘江鲫鱼·鳜鱼 ￥12.50/斤'],
  ['9"比萨",0,0\r\nPRINT 99\r\nTEXT 0,0,"', "9''比萨'',0,0 PRINT 99 TEXT 0,0,''"],
  ['草莓🍓', '草莓?'],
])('%j prints one label that reads %j', (text, read) => {
  expect(printed(text)).toEqual([[read, read]])
})

test('goods without a name have a label, too', () => {
  expect(twoLines(null, 9)).toEqual(['', ''])
})

test('the commands are those of the printer, in its encoding', () => {
  const label = { size: [70, 40] as [number, number], turned: true, texts: [], qr: undefined }
  const bytes = labelCommands({ ...label, texts: [[90, 80, 1, 2, '原 价']] })
  // Latin-1 shows each byte as one character: 原 is `\xd4\xad` and 价 is `\xbc\xdb`.
  expect(Buffer.from(bytes).toString('latin1')).toBe(
    '\r\nSIZE 70 mm,40 mm\r\nGAP 2 mm,0 mm\r\nDIRECTION 1\r\nCLS\r\n' +
      'TEXT 90,80,"TSS24.BF2",0,1,2,"\xd4\xad \xbc\xdb"\r\nPRINT 1\r\n',
  )
})

test('a price tag holds long names and high prices', () => {
  const tag = priceTag({
    cpName: '东北五常稻花香大米真空包装礼盒节日限量版',
    dw: '5kg/盒',
    mdj: 12999.9,
    tydName: '河畔自助生鲜体验店二店',
  })
  const [label] = print(tag)
  expect(unreadable(label!)).toEqual([])
  expect(label!.marks.map(({ text }) => text)).toContain('12999.90')
})

const goods = {
  ...{ cpName: '菜心', dw: '斤', norms: '斤', sh: '青禾', rq: '12-22', zhi: '2/5' },
  ...{ cpHtId: 7, stdId: '7,1', n15069C1: 8, plu: 9, qrcode: '7', zk: 0 },
}
// On the small goods label, "规格:500ml*12" takes 13 bytes of 12 dots and ends at 156, past the
// merchant's place at 130, so `startsOf` moves the merchant to 162.
test.each([storeLabel(40), goodsLabel(40), standardShelfLabel])(
  'a long size on a small label leaves the merchant beside it readable',
  layout => {
    const [label] = print(
      layout({ ...goods, dw: '500ml*12', norms: '500ml*12', mdj: 5, ptj: 4, fhyj: 5 }),
    )
    expect(unreadable(label!)).toEqual([])
  },
)

// A price for ordering ahead appears only when it is the lower one: 4 beside 5 is shown, while 5
// beside 4, or null, leaves no text before the 7.
test.each([
  [storeLabel(60)({ ...goods, mdj: 5, ptj: 4 }), '到店价: 5.00 元 预订价:4.00元'],
  [storeLabel(40)({ ...goods, mdj: 5, ptj: 4 }), '到店价: 5.00 元 预订价:4.00元'],
  [storeLabel(60)({ ...goods, mdj: 4, ptj: 5 }), '到店价: 4.00 元 7'],
  [storeLabel(40)({ ...goods, mdj: 4, ptj: null }), '到店价: 4.00 元 7'],
  [goodsLabel(60)({ ...goods, mdj: 4, ptj: 5 }), '会员价 4.00 元 原  价 5.00 元'],
  [goodsLabel(40)({ ...goods, mdj: 4, ptj: 5 }), '会员价 4.00 元 原  价 5.00 元'],
  [standardShelfLabel({ ...goods, mdj: 4, fhyj: 5 }), '青禾 原  价 5.00 元 会员价 4.00 元'],
  [
    standardShelfLabel({ ...goods, mdj: 4, fhyj: 5, zk: 8.5 }),
    '折  扣 8.5 折 原  价 5.00 元 会员价 4.00 元',
  ],
  [weighedShelfLabel({ ...goods, mdj: 4, fhyj: 5 }), '原  价 5.00 元 /斤 会员价 4.00 元 /斤'],
])('each price stands behind its name', (label, text) => {
  const [{ marks }] = print(label) as [PrintedLabel]
  // Joined by single spaces, the marks match only if nothing else is read between a name and its
  // price.
  expect(marks.map(mark => mark.text).join(' ')).toContain(text)
})
