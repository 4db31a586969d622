import { openScreen } from '@tests/screen'
import { wechatMenu } from '@tests/wechatMenu'
import { expect, test, vi } from 'vitest'
import { openPage } from '@/common/navigation'
import { share } from '@/platform/share'

const FRONT = '/pages/dinedianpuIndex/dianpuIndex'

test('a class shows its goods, an emptied search all of them again, each question asked once', async () => {
  const screen = await openScreen(FRONT, { as: 'member', query: { hyid: 2, shid: 2202 } })
  const names = () => [...screen.root.querySelectorAll('.goods h3')].map(name => name.textContent)
  const all = names()
  const search = async (text: string) => {
    await screen.type('搜索商品', text)
    const field = screen.root.querySelector('input[placeholder=搜索商品]')!
    field.dispatchEvent(new KeyboardEvent('keypress', { keyCode: 13 } as KeyboardEventInit))
    await screen.settle()
  }
  await search('红烧')
  expect(names()).toHaveLength(1)
  await search('')
  expect(names()).toEqual(all)
  expect(screen.sentTo('search/product/shnew').map(({ keyword }) => keyword)).toEqual([
    '',
    '红烧',
    '',
  ])
  await screen.tap('饮品')
  expect(names()).toEqual(['冰酸梅汤'])
  // The service refuses what it has only just answered.
  screen.reply('search/product/shnew', { code: 500, msg: '请勿重复操作！' })
  await screen.tap('小吃')
  await screen.wait(1000)
  expect(names()).toHaveLength(2)
  await screen.tap('饮品')
  // The class that was shown before a search, too.
  await search('红烧')
  await screen.tap('饮品')
  expect(names()).toEqual(['冰酸梅汤'])
  // A word that was never searched for would seem to have found them.
  await screen.type('搜索商品', '牛肉粉')
  await screen.tap('小吃')
  expect(screen.root.querySelector('input')!.value).toBe('')
})

test('a shop that was found by another name of its own shows what it sells', async () => {
  const query = { hyid: 2, shid: 2202, keywords: '长沙米粉店' }
  const screen = await openScreen(FRONT, { as: 'member', query })
  expect(screen.text).toContain('牛肉粉')
  expect(screen.root.querySelector('input')!.value).toBe('')
})

test('whoever pulls to the class before asks for it once', async () => {
  const screen = await openScreen(FRONT, { as: 'member', query: { hyid: 2, shid: 2202 } })
  await screen.tap('饮品')
  const asked = screen.sentTo('search/product/shnew').length
  const pull = screen.root.querySelector('.van-pull-refresh') as unknown as {
    __vueParentComponent: { emit(event: string): void }
  }
  pull.__vueParentComponent.emit('refresh')
  await screen.settle()
  expect(screen.sentTo('search/product/shnew').slice(asked)).toHaveLength(1)
})

test('a shop that no longer has the class that is shown shows all of its goods', async () => {
  const screen = await openScreen(FRONT, { as: 'member', query: { hyid: 2, shid: 2202 } })
  await screen.tap('饮品')
  screen.reply('web/dpweb', { code: 200, bean: { n163list: [] } })
  vi.setSystemTime(Date.now() + 120_000)
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  expect(screen.text).toMatch(/全部.*牛肉粉/)
})

test('after a lost answer the heart shows what the service has kept', async () => {
  let lost = false
  const screen = await openScreen(FRONT, {
    as: 'member',
    query: { hyid: 2, shid: 2202 },
    answer(response, path) {
      if (lost && path === '/mine/favorites') throw new TypeError('Failed to fetch')
      return response
    },
  })
  const heart = () => screen.root.querySelector('[aria-label$=收藏]')!
  lost = true
  await screen.tap(heart())
  expect(heart().getAttribute('aria-label')).toBe('取消收藏')
  lost = false
  await screen.tap(heart())
  expect(heart().getAttribute('aria-label')).toBe('收藏')
})

test('a goods opens with the size that was asked for', async () => {
  const query = { hyid: 1, shid: 2001, titleName: '生鲜' }
  const screen = await openScreen('/pages/jinhuodan/dianpuIndex', { as: 'member', query })
  await screen.tap('规格')
  await screen.tap('大规格')
  await screen.tap(screen.root.querySelectorAll('.goods h3')[1]!)
  expect(screen.text).toMatch(/已选 1[箱件]/)
})

test('a choice that hides all that a search has found stays in sight', async () => {
  const query = { hyid: 1, shid: 2001, titleName: '生鲜' }
  const screen = await openScreen('/pages/jinhuodan/dianpuIndex', { as: 'member', query })
  await screen.tap('规格')
  await screen.tap('大规格')
  const [row] = screen.backend.shop.offered()
  const list = [{ ...row, list: [{ ...row, smdw: '斤' }] }]
  screen.reply('search/product/shnew', { code: 200, data: { list } })
  await screen.type('搜索商品', '菜')
  const field = screen.root.querySelector('input[placeholder=搜索商品]')!
  field.dispatchEvent(new KeyboardEvent('keypress', { keyCode: 13 } as KeyboardEventInit))
  await screen.settle()
  expect(screen.text).toMatch(/大规格.*没有符合筛选的商品/)
})

test("WeChat's own menu passes on the shop again once a goods of it was looked at", async () => {
  const card = wechatMenu()
  const screen = await openScreen('/pages/jinhuodan/dianpuIndex', {
    as: 'member',
    query: { hyid: 1, shid: 2001 },
  })
  await openPage('/pages/index/shangpinxiangqing', { mcid: 10002, hyid: 1 })
  await screen.settle()
  expect(card.mock.lastCall![0].title).toBe('小白菜')
  await screen.wayBack()
  expect(card.mock.lastCall![0].link).toContain('shid=2001')
  // Neither goes on from a page without a card.
  await openPage('/pages/nowhere')
  await screen.settle()
  expect(card.mock.lastCall![0].link).toContain('/pages/nowhere')
  // Nor does what was shared from there.
  await share({ title: '帮我付款', text: '', link: 'friendpay', picture: '' })
  expect(card.mock.lastCall![0].link).toBe('friendpay')
  await openPage('/pages/elsewhere')
  await screen.settle()
  expect(card.mock.lastCall![0].link).toContain('/pages/elsewhere')
})
