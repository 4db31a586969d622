/*
 * Follows a listing through its review, from the administrator's switch over the supplier's
 * request to the decision and what buyers are offered. The backend is prepared before a screen
 * opens where the screen must find listings waiting, and changed afterwards where a colleague
 * interferes. In `review` 101 stands for waiting, 100 for approved and 102 for rejected, and the
 * tests compare these values to see which listings a decision has reached.
 */
import { createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { openPage } from '@/common/navigation'
import { shelve } from '@/fields/prices'
import { supplierGoodsOf } from '../../../backend/records/supplierGoods'

test('while listings are reviewed, buyers see a goods only once it is approved', async () => {
  const screen = await openScreen('freshparameters')
  const { shop } = screen.backend
  const goods = shop.goods.find(({ name }) => name === '小白菜')!
  const { cphtid } = goods.specs[0]!
  // Asks the backend anew each time, so the same question can be put before and after the
  // approval.
  const isOffered = () =>
    shop.offered(1).some(({ specs }) => specs.some(spec => spec.cphtid === cphtid))
  const turn = () => screen.tap(screen.root.querySelector('[aria-label=开启上架商品审核]')!)
  await turn()
  expect(screen.text).toContain('已开启上架商品审核')
  // Everything would come onto the shelf unseen by one stray tap.
  await turn()
  await screen.tap('取消')
  for (const state of [1, 2]) await shelve({ cphtid, state }, 2001)
  expect(isOffered()).toBe(false)

  await openPage('/pages/addaMerchant/goodsreviews')
  await screen.settle()
  await screen.tap('审核通过')
  expect(screen.text).toContain('请先选择商品')
  // Pages opened earlier stay in the document as inert, so the selector takes the article from the
  // page in use.
  await screen.tap(screen.root.querySelector('.page:not([inert]) article') ?? '小白菜 5斤')
  await screen.tap('驳回')
  await screen.tap('确认')
  expect(screen.text).toContain('请填写驳回原因')
  // The refused rejection leaves its dialog open, which has to go before the approval can be
  // tapped.
  await screen.tap(screen.root.querySelector('[aria-label=关闭]')!)
  await screen.tap('审核通过')
  await screen.tap('确定')
  // Comparing the whole list also proves that neither the approval without a selection nor the
  // rejection without a reason was sent.
  expect(screen.sentTo('FreshFoodReview/GetN15069examine')).toEqual([
    { cphtidList: [cphtid], wordKey: '', type: 100 },
  ])
  expect(screen.sentTo('merchant/checkMerchant')).toEqual([])
  expect(isOffered()).toBe(true)
})

test.each([
  ['goodsshelvesnew', '上架'],
  ['productmanager', '上架'],
  ['HuoJiaIndex', '全部上架'],
])('a goods that waits for its review is not told to be on the shelf: %s', async (name, button) => {
  const backend = createBackend()
  supplierGoodsOf(backend).review.on = true
  // Puts all specs into state 2 before the screen reads them, so that the button has something to
  // bring onto the shelf.
  for (const { specs } of backend.shop.fresh) for (const spec of specs) spec.state = 2
  const screen = await openScreen(name, { as: 'supplier', backend })
  await screen.tap(button)
  await screen.tap('确定')
  expect(screen.text).toContain('已提交审核，通过后上架')
})

test('all listings that are ticked are rejected, and no other', async () => {
  const backend = createBackend()
  const specs = backend.shop.fresh.slice(0, 4).map(goods => goods.specs[0]!)
  for (const spec of specs) spec.review = 101
  const screen = await openScreen('goodsreview', { backend })
  await screen.tap('审核')
  const rows = screen.root.querySelectorAll('article')
  // Ticks the two in the middle of four, so a decision that reached too far on either side would
  // show in the result.
  for (const place of [1, 2]) await screen.tap(rows[place]!)
  await screen.tap('驳回')
  await screen.type('请输入驳回理由', '图片不清楚')
  await screen.tap('确认')
  expect(specs.map(({ review }) => review)).toEqual([101, 102, 102, 101])
})

test('a listing that was decided without an answer does not wait any longer', async () => {
  const screen = await openScreen('goodsreview', {
    answer(response, path) {
      // The backend has already handled the request when this hook runs. The decision is stored,
      // and only its answer is lost.
      if (path.endsWith('GetN15069examine')) throw new TypeError('Failed to fetch')
      return response
    },
  })
  const names = () => [...screen.root.querySelectorAll('article')].map(row => row.textContent)
  const [first, second, ...others] = names()
  await screen.tap('审核')
  await screen.tap(screen.root.querySelectorAll('article')[1]!)
  await screen.tap('审核通过')
  await screen.tap('确定')
  // Needed for the next comparison to mean anything: with a single row `others` would be empty,
  // and the list would match although nothing had gone.
  expect(second).toBeTruthy()
  expect(names()).toEqual([first, ...others])
})

test('what a colleague has rejected meanwhile does not come onto the shelf', async () => {
  const backend = createBackend()
  const specs = backend.shop.fresh.slice(0, 2).map(goods => goods.specs[0]!)
  for (const spec of specs) spec.review = 101
  const screen = await openScreen('goodsreview', { backend })
  await screen.tap('审核')
  for (const row of screen.root.querySelectorAll('article')) await screen.tap(row)
  // Rejected after both rows were ticked, so the selection on the screen is out of date when it is
  // approved.
  specs[1]!.review = 102
  await screen.tap('审核通过')
  expect(screen.text).toContain('有商品已经由同事审核')
  expect(specs.map(({ review }) => review)).toEqual([101, 102])
  // The first tap only reported the colleague's decision and changed nothing. This one approves
  // what is still waiting: 101 becomes 100, while 102 stays.
  await screen.tap('审核通过')
  await screen.tap('确定')
  expect(specs.map(({ review }) => review)).toEqual([100, 102])
})

test('who reviews together what a search has found reads that the others are listed, too', async () => {
  const screen = await openScreen('goodsreview')
  await screen.type('商品名称或商户', '麦香烘焙')
  await screen.tap('批量审核')
  // This listing does not match the search, so its presence shows that the batch view has dropped
  // the filter, which the hint then explains.
  expect(screen.text).toContain('快印图文')
  expect(screen.text).toContain('这里显示全部待审核商品')
})
