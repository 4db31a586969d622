/*
 * Plays through the goods search page as a user would: type a word, search, narrow the list, visit
 * a goods page and come back. The checks read the text on the screen, the stored words and the
 * requests that were sent. openSearch opens the page for a restaurant; the member's test opens it
 * directly because it needs another role. Steps depend on those before them, since the page stays
 * open between taps.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { goBack } from '@/common/navigation'
import { getStored } from '@/common/storage'

const openSearch = (name = '生鲜', stored = {}) =>
  openScreen('/pages/pinlei/sousuo', { as: 'restaurant', query: { hyid: 1, name }, stored })

test('offers names and earlier words, and keeps each word once for each industry', async () => {
  // Without tags and slashes the first two are both 土豆 in industry 1 and become one, the third
  // stays for industry 2, and 白菜 makes way for the same word when it is searched again: three
  // remain, the newest first.
  const value = [
    { text: '<b>土豆</b>', hyid: '1' },
    { text: '土/豆', hyid: '1' },
    { text: '土豆', hyid: '2' },
    { text: '白菜', hyid: '1' },
  ]
  const screen = await openSearch('生鲜', { value })
  await screen.type('商品名称', '豆腐')
  // Names are looked up after a pause in typing, so nothing has been sent yet.
  expect(screen.sentTo('search/productkeynew')).toEqual([])
  await screen.wait(300)
  expect(screen.text).toContain('老 豆腐')

  await screen.type('商品名称', '白/菜 ')
  await screen.tap('搜索')
  expect(getStored<{ text: string }[]>('value')!.map(({ text }) => text)).toEqual([
    '白菜',
    '土豆',
    '土豆',
  ])
})

test('narrows what was found by class and by size', async () => {
  const screen = await openSearch('餐馆买菜')
  await screen.tap('搜索')
  expect(screen.text).toContain('请输入搜索内容')

  await screen.type('商品名称', '豆')
  // The network fails for one tap and is back before the reload, which must send the same word
  // without new typing.
  screen.network.down = true
  await screen.tap('搜索')
  screen.network.down = false
  await screen.tap('重新加载')
  expect(screen.sentTo('search/productnew').at(-1)).toMatchObject({ keyword: '豆', operator: 1 })
  // The service marks the word as HTML.
  expect(screen.text).toContain('黄心土 豆')
  expect(screen.text).not.toContain('font')

  await screen.tap('豆制品')
  expect(screen.text).toContain('截单时间22:30')
  expect(screen.text).not.toContain('黄心土 豆')

  await screen.tap('全部')
  await screen.tap('10斤')
  expect(screen.sentTo('search/productnew').at(-1)).toMatchObject({ keyword: '豆', smgg: '10斤' })
  // 1斤 is no part of the text 10斤, so this finds another size that stays on offer.
  expect(screen.text).toContain('1斤')
  // A tap on the first button buys what was asked for.
  expect(screen.root.querySelector('article.goods')!.textContent).toMatch(/10斤.*立即加购.*5斤/)
  await screen.tap(screen.root.querySelectorAll('h3.name')[1]!)
  expect(screen.root.querySelector('.chips [aria-pressed=true]')?.textContent).toContain('10斤')
  await goBack()
  await screen.settle()

  await screen.type('商品名称', '没有的')
  await screen.tap('搜索')
  expect(screen.text).toContain('没有搜索到商品，换个商品试试')
})

test('a size that was bought on the page of its goods shows in the list', async () => {
  const screen = await openSearch()
  await screen.type('商品名称', '黄心土豆')
  await screen.tap('搜索')
  // The row is held across the visit to the goods page: the list has to be updated in place, as a
  // replaced element would keep its old text.
  const [row] = screen.root.querySelectorAll('article.goods')
  expect(row!.querySelector('.stepper')).toBeNull()
  await screen.tap(row!.querySelector('h3')!)
  await screen.tap('10斤')
  await screen.tap('立即加购')
  await goBack()
  await screen.settle()
  expect(row!.textContent).toMatch(/5斤.*立即加购.*10斤/)
  expect(row!.querySelectorAll('.stepper')).toHaveLength(1)
})

test('a search that a restaurant has passed on costs a member what members pay', async () => {
  const query = { hyid: 1, name: '餐馆买菜' }
  const screen = await openScreen('/pages/pinlei/sousuo', { as: 'member', query })
  await screen.type('商品名称', '豆')
  await screen.tap('搜索')
  expect(screen.text).toContain('会员价')
  await screen.tap('立即加购')
  for (const path of ['search/productnew', 'web/addcart'])
    expect(screen.sentTo(path).at(-1)).not.toHaveProperty('operator')
})

test('a friend of a restaurant finds the prices that the card names, of the size that was asked for', async () => {
  const share = vi.fn()
  vi.stubGlobal('navigator', { ...navigator, userAgent: '', share })
  const screen = await openSearch('餐馆买菜')
  await screen.type('商品名称', '豆')
  await screen.tap('搜索')
  await screen.tap('10斤')
  await screen.tap(screen.root.querySelector('[aria-label="分享"]')!)
  vi.unstubAllGlobals()
  const [{ text, url }] = share.mock.lastCall!
  expect(text).toMatch(/会员价.*\/10斤/)
  expect(new URLSearchParams(url.split('?')[1]).get('titleName')).toBe('生鲜')
})
