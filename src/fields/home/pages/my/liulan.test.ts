/*
 * Checks the browsing history: how entries are stored, filtered by day and kind, deleted, and
 * opened again. The last test visits the same item twice with different prices and then goes
 * through the history, which must lead to the later visit.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { openPage } from '@/common/navigation'
import { rememberView, viewed } from '@/common/viewed'

test('forgets the ticked entries of the shown day and kind', async () => {
  const view = (name: string, day: string, kind = 'goods') => {
    const query = { mcid: name }
    return { kind, address: '/pages/index/shangpinxiangqing', query, name, day }
  }
  // Three entries that differ in day or kind, so that day 22 among the goods leaves just 菜心.
  const liulan = [
    view('菜心', '2026-12-22'),
    view('牛腩', '2026-12-21'),
    view('青禾蔬菜', '2026-12-22', 'shop'),
  ]
  const screen = await openScreen('/pages/my/liulan', { as: 'restaurant', stored: { liulan } })
  await screen.tap('选择时间')
  await screen.tap('22')
  expect(screen.text).not.toContain('牛腩')
  await screen.tap('管理')
  await screen.tap('全选')
  // The count proves that selecting all took in the visible entry only, not the hidden 牛腩 or the
  // shop.
  await screen.tap('删除(1)')
  await screen.tap('确定')
  expect(screen.text).toContain('这一天没有浏览记录')
  // Without the day filter the entry of the 21st is back, so the deletion did not reach it.
  await screen.tap(screen.root.querySelector('[aria-label=清除]')!)
  expect(screen.text).toContain('牛腩')
  await screen.tap('商户')
  expect(screen.text).toContain('青禾蔬菜')
})

test('what is looked at again stands first, and once', () => {
  // Three views leave two entries: the second look at 菜心 replaces the first and moves it to the
  // front.
  for (const name of ['菜心', '牛腩', '菜心'])
    rememberView({ kind: 'goods', address: '/pages/my/liulan', query: { name }, name })
  expect(viewed().map(({ name }) => name)).toEqual(['菜心', '牛腩'])
})

test.each([
  ['商户', '青禾蔬菜', '/pages/jinhuodan/dianpuIndex', { shid: 2001 }],
  ['商品/服务', '菜心', '/pages/index/shangpinxiangqing', { mcid: 10003 }],
])(
  '%s: %s opens at the prices that a restaurant has chosen since',
  async (tab, name, address, query) => {
    const screen = await openScreen(address, { as: 'restaurant', query })
    expect(screen.text).toContain('会员价')
    openPage('/pages/pinlei/fenlei2', { hyid: 1, name: '生鲜' })
    await screen.settle()
    // Chooses the purchase prices, after which the same address is opened again with the industry
    // added to its query.
    await screen.tap('进货')
    openPage(address, { ...query, hyid: 1, titleName: '餐馆买菜' })
    await screen.settle()
    openPage('/pages/my/liulan')
    await screen.settle()
    await screen.tap(tab)
    // Splitting at a name that occurs once gives two parts. A length of three would mean that both
    // visits were listed.
    expect(screen.text.split(name)).toHaveLength(2)
    await screen.tap(name)
    expect(screen.text).toContain('进货价')
  },
)
