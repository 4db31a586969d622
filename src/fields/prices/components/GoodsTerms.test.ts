/*
 * Plays a supplier who edits the terms of goods on the screen while the backend, or a colleague,
 * changes the same goods underneath. Mostly the second article is edited, and the outcome is read
 * from the text shown, from the requests sent or from the backend itself. A typed value counts
 * once the field has had both `input` and `blur` and the screen has settled, so the helpers keep
 * that order. `storeCalls.form` goes past the screen, which therefore knows nothing of such a
 * change until it reads again.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { storeCalls } from '@/common/requests'

interface Terms {
  mcid: number
  jdlx: number
  bili: number
}

test('a new ratio leaves the competitor as a colleague has chosen it meanwhile', async () => {
  const screen = await openScreen('fuWuBiLiSheZhe', { as: 'supplier' })
  // The screen's own last request is repeated, so the direct read gets the same list in the same
  // order, and `data[1]` is the goods of the second article.
  const asked = screen.sentTo('business/productsetchanpin').at(-1)
  const second = async () =>
    (await storeCalls.form<Terms[]>('/business/productsetchanpin', asked)).data[1]!
  const { mcid } = await second()
  const ratio = () => screen.root.querySelectorAll('article')[1]!.querySelector('input')!
  const type = async (text: string) => {
    const input = ratio()
    input.value = text
    for (const event of ['input', 'blur']) input.dispatchEvent(new Event(event))
    await screen.settle()
  }
  // An emptied ratio is no change: the field falls back to 8 and nothing is marked as modified.
  await type('')
  expect(ratio().value).toBe('8')
  expect(screen.text).not.toContain('已修改')
  await type('5')
  // The colleague moves the competitor to 20041 but sends the ratio of 8 that the screen has read.
  // The ratio is thus no conflict, and the save below needs no question.
  const colleague = { mcids: mcid, jdlxs: 20_041, ccfss: 1, bilis: 8 }
  await storeCalls.form('/business/productsetdo', colleague)
  // The other shelf is opened before saving, so the typed ratio has to outlast a list that no
  // longer shows its goods.
  await screen.tap('下架 13')
  await screen.tap('保存（1）')
  expect(await second()).toMatchObject({ jdlx: 20_041, bili: 5 })

  await screen.tap('上架 410')
  await type('6')
  // This time the ratio itself moves, from 5 to 9, while 6 is typed. Saving has to ask, and
  // cancelling leaves the 9 in place.
  await storeCalls.form('/business/productsetdo', { ...colleague, bilis: 9 })
  await screen.tap('保存（1）')
  expect(screen.text).toContain('的比例刚被改为 9，仍改为 6 吗')
  await screen.tap('取消')
  expect(await second()).toMatchObject({ bili: 9 })
})

test('what a colleague has deleted is left out, though the list that lacks it was read just before', async () => {
  const screen = await openScreen('fuWuBiLiSheZhe', { as: 'supplier' })
  const path = 'business/productsetchanpin'
  const { data } = await storeCalls.form<Terms[]>(`/${path}`, screen.sentTo(path).at(-1))
  const input = screen.root.querySelectorAll('article')[1]!.querySelector('input')!
  input.value = '5'
  for (const event of ['input', 'blur']) input.dispatchEvent(new Event(event))
  await screen.settle()
  const others = { code: 200, data: data.filter((_, place) => place !== 1) }
  // The list without the goods comes twice, with a refusal for reading too soon in between. The
  // wait after the tap leaves time to read once more, and the refusal must not reach the user.
  for (const reply of [others, { code: 500, msg: '操作已生效，请勿重复操作！' }, others])
    screen.reply(path, reply)
  await screen.tap('保存（1）')
  await screen.wait(1000)
  expect(screen.text).toContain('可能已被删除，不再保存吗')
  expect(screen.text).not.toContain('操作已生效')
})

test('a competitor whose id comes as text is named, and nobody stays nobody', async () => {
  const screen = await openScreen('fuWuBiLiSheZhe', {
    as: 'supplier',
    async answer(response, path) {
      // Replies of other paths pass untouched; here the ids alone turn from numbers into text,
      // while the goods go on naming their competitor as before.
      if (!path.endsWith('productsetjingduifs')) return response
      const { data, ...reply } = await response.json()
      const asText = data.map((rival: { id: number }) => ({ ...rival, id: String(rival.id) }))
      return Response.json({ ...reply, data: asText })
    },
  })
  const second = () => screen.root.querySelectorAll('article')[1]!
  expect(second().textContent).toContain('同行')
  await screen.tap(second().querySelector('button')!)
  await screen.tap('不跟随')
  expect(second().textContent).toMatch(/不跟随.*无/)
})

test('another kind that is tapped by mistake does not cost the ratio', async () => {
  const screen = await openScreen('fuWuBiLiSheZhe', { as: 'supplier' })
  const second = () => screen.root.querySelectorAll('article')[1]!
  const ratio = () => second().querySelector('input')!.value
  const before = ratio()
  await screen.tap(second().querySelectorAll('button')[1]!)
  expect(second().textContent).toContain('加价')
  // The second tap goes back to the first kind. The goods still count as changed, so they can be
  // saved, and the request must carry the ratio from before both taps.
  await screen.tap(second().querySelectorAll('button')[1]!)
  expect(ratio()).toBe(before)
  await screen.tap('保存（1）')
  expect(screen.sentTo('business/productsetdo')).toMatchObject([{ bilis: before }])
})

test.each([
  ['JiaGeTiaoZheng', '价格'],
  ['fuWuBiLiSheZhe', '价格测算'],
])(
  'a tried price of a competitor leaves what the new ratio says, and goes once emptied: %s',
  async (name, prices) => {
    const screen = await openScreen(name, { as: 'supplier' })
    // Looked up anew on each use, since the tabs swap the field: it is the tried price on one tab
    // and the ratio on the other.
    const field = () => screen.root.querySelector<HTMLInputElement>('input.boxed')!
    const type = async (text: string) => {
      field().value = text
      for (const event of ['input', 'blur']) field().dispatchEvent(new Event(event))
      await screen.settle()
    }
    const left = () => /竞对结算价 ￥?([\d.]+)/.exec(screen.text)![1]
    await screen.tap(prices)
    const stored = field().value
    await type('10')
    const before = Number(left())
    await screen.tap('商品设置')
    // A ratio of 8 leaves 92 % of the price and one of 54 leaves 46 %, exactly half. The tried 10
    // thus goes from 9.2 to 4.6, which also shows that it has outlasted the save.
    await type('54')
    await screen.tap('保存（1）')
    await screen.tap(prices)
    // It was 8 %.
    expect(Number(left())).toBeCloseTo(before / 2)
    await type('')
    expect(field().value).toBe(stored)
  },
)

test('goods for which no competitor was ever chosen wait for one', async () => {
  const goods = { mcid: 10_001, name: '菜心', jdlx: null, cylx: null, bili: null }
  const screen = await openScreen('fuWuBiLiSheZhe', {
    as: 'supplier',
    data: { 'business/productsetchanpin': [goods] },
  })
  await screen.tap('请选择', 1)
  await screen.tap('保存（1）')
  expect(screen.text).toContain('菜心：请选择跟随的竞对')
  // The gap is found before anything is sent, so the list of requests stays empty until a
  // competitor is chosen.
  expect(screen.sentTo('business/productsetdo')).toEqual([])
  await screen.tap('请选择')
  await screen.tap('同行 B')
  await screen.tap('保存（1）')
  expect(screen.sentTo('business/productsetdo')).toMatchObject([{ ccfss: '20039' }])
})

test('another shelf has other classes: the one that was chosen hides none of its goods', async () => {
  const screen = await openScreen('fuWuBiLiSheZhe', { as: 'supplier' })
  // The order matters: the class is chosen on one shelf, and the shelf is switched after that. A
  // class that stayed in force would leave fewer than the 13 goods expected below.
  for (const text of ['价格测算', '全部小类', '笋藕 6', '上架', '下架']) await screen.tap(text)
  expect(screen.sentTo('business/productpricelist').at(-1)).toMatchObject({ states: '2' })
  expect(screen.text).toContain('抽佣 13')
})
