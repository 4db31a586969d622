/*
 * Plays the form for new goods and checks what becomes of typed figures when a model changes, a
 * draft is restored or a save is repeated. Both tests depend on the stored `drafts`: one takes
 * those that a screen has written to a second screen, the other writes its own, with the form as a
 * JSON string in `typed`.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { relaunch } from '@/common/navigation'
import { getStored } from '@/common/storage'
import { emptyDraft } from '../goodsRecord'

const page = '/pages/goodsshelves/addgoods'

test('ten boxes never become ten of another model; a restored form keeps its figure', async () => {
  const screen = await openScreen(page, { as: 'supplier' })
  // Looks the field up by its label at every call, so it never holds an input that has been drawn
  // anew; a second screen passes its own root.
  const size = (root = screen.root) =>
    [...root.querySelectorAll('.van-cell')]
      .find(cell => cell.querySelector('.van-field__label')?.textContent === '规格')!
      .querySelector('input')!
  // Opens the sheet through its cell, then picks the entry at `place`, counted from 0.
  const choose = async (place: number) => {
    await screen.tap(
      [...screen.root.querySelectorAll('.van-cell')].find(
        cell => cell.querySelector('.van-field__label')?.textContent === '规格型号',
      )!,
    )
    const sheet = [...screen.root.querySelectorAll('.sheet')].find(
      one => one.getAttribute('aria-label') === '规格型号',
    )!
    await screen.tap(sheet.querySelectorAll('li')[place]!)
  }
  expect(size().disabled).toBe(true)
  await choose(1)
  await screen.tap('大规格')
  await screen.type('规格', '10')
  // It comes in 斤, and isn't weighed all the same.
  await choose(0)
  await screen.tap('不称重')
  await screen.type('规格', '10')
  // Taken before the third model empties the field, so these drafts still hold the 10 and 不称重 that
  // the second screen has to bring back.
  const drafts = getStored('drafts')
  await choose(2)
  expect(size().value).toBe('')

  const again = await openScreen(page, { as: 'supplier', stored: { drafts } })
  await again.tap('继续填写')
  expect(size(again.root).value).toBe('10')
  const chosen = [...again.root.querySelectorAll('[role=radio][aria-checked=true]')]
  expect(chosen.map(one => one.textContent)).toContain('不称重')
})

test('a price that was corrected after the goods was saved makes no second goods unasked', async () => {
  const [big, small] = [
    { rid: 11, TEXT: '大类' },
    { rid: 110, TEXT: '小类' },
  ]
  const draft = {
    ...emptyDraft(),
    cpmc: '剁椒蒸芋头',
    path: [big, small],
    brand: { ID: 511, TEXT: '无品牌名称' },
    model: { ID: 806, TEXT: '1瓶' },
    pinji: 2471,
    lcsx: 1496,
    sfcz: 101,
    bzq: '90',
    zl: '19',
    zdkc: '5',
  }
  const specs = [{ ggid: 2, kucun: '1', hyMoney: '250', fhyMoney: '260' }]
  const drafts = { '2001,goods': { typed: JSON.stringify({ draft, specs }), at: Date.now() } }
  const screen = await openScreen(page, { as: 'supplier', stored: { drafts } })
  await screen.tap('继续填写')
  await screen.tap('保存并上架')
  // The price was 250 in the draft and is corrected to 25 after the first save, so the form now
  // differs from what was sent.
  await screen.type('结算价', '25')
  // Whoever looks for the goods in the list first finds what was typed here later.
  await relaunch(page)
  await screen.settle()
  await screen.tap('继续填写')
  await screen.tap('保存并上架')
  expect(screen.text).toContain('再保存会多出一个同名的')
  // The second save stops at the question, so the only insertion is that of the first.
  expect(screen.sentTo('business/insertProduct')).toHaveLength(1)
})
