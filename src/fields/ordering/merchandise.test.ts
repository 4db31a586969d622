/*
 * Opens the search and detail pages of general merchandise on simulated service replies and checks
 * the text they render. Both tests build their goods with `spec`, then drive the page through the
 * `screen` that `openScreen` returns.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { relaunch } from '@/common/navigation'

/**
 * Pack prices grow with `smsl` while unit prices stay: 4 包 give `ydvip` 8 and `ydvipmx` 2. `more`
 * is spread last, so it overrides any default.
 */
const spec = (cphtid: number, smsl: number, more: object = {}) => ({
  ...{ cphtid, smsl, smdw: '包', zxdw: '包', ydvip: 2 * smsl, ydvipmx: 2, sl: 0, buhuo: 9 },
  ...{ yuanjia: 3 * smsl, yuanjiamx: 3, mcid: 1, mcname: '抽纸' },
  ...more,
})

test('what is found tells how few are left, and what of its price is for the delivery', async () => {
  const list = [
    { mcid: 1, mcname: '抽纸', list: [spec(11, 4, { spjg: 20, byf: 2, buhuo: 5 })] },
    { mcid: 2, mcname: '卷纸', list: [spec(21, 1, { buhuo: 6 })] },
  ]
  const screen = await openScreen('/pages/baihuo/sousuo', {
    as: 'member',
    query: { hyid: 5 },
    stored: { wuliuban: true },
    data: { 'search/productnew': { list } },
  })
  await screen.tap('搜索')
  expect(screen.text).toContain('搜索内容不能为空')
  await screen.type('商品名称', '纸')
  await screen.tap('搜索')
  // Both parts are divided by the pack's 4 包: 20 / 4 = 5.000 and 2 / 4 = 0.500.
  expect(screen.text).toContain('商品价:￥5.000/包 包邮费:￥0.500/包 预订库存剩余:5份')
  expect(screen.text).not.toContain('剩余:6')
})

test('the largest pack of a goods stands first, and is chosen unless a campaign has another one', async () => {
  const address = '/pages/baihuo/shangpinxiangqing'
  const query = { mcid: 1, hyid: 5 }
  const screen = await openScreen(address, { as: 'member', query })
  for (const [hdname, chosen] of [
    ['', '10包'],
    ['限时秒抢', '5包'],
  ]) {
    // Sent as 1, 10, 5, so the expected 10, 5, 1 cannot come from the reply's own order.
    const goodsList = [spec(1, 1), spec(2, 10), spec(3, 5, { hdname })]
    screen.reply('web/item', { code: 200, result: { shid: 2206, goodsList } })
    // The reply is set before this, as the reopened page reads its goods anew.
    await relaunch(address, query)
    await screen.settle()
    const chips = [...screen.root.querySelectorAll('.chips button')]
    expect(chips.map(chip => chip.lastElementChild!.textContent)).toEqual(['10包', '5包', '1包'])
    expect(screen.text).toContain(`已选 ${chosen}`)
  }
})
