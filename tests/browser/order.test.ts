import { expect, test } from 'vitest'
import { openApp, told } from './app'

test.each([
  { mode: '餐馆买菜', as: 'restaurant', paid: '积分支付成功' },
  // The balance covers a part; the simulated provider takes the rest.
  { mode: '生鲜', as: 'member', paid: '支付成功' },
] as const)(
  'from the shelf to a paid order, once more, paid again, and cancelled: $mode',
  async ({ mode, as, paid }) => {
    const page = await openApp(as, `/pages/pinlei/fenlei2?hyid=1&name=${mode}`)
    const button = (name: string | RegExp) => page.getByRole('button', { name })
    for (let goods = 0; goods < 3; goods++) {
      await button('立即加购').first().tap()
      await expect.poll(() => page.getByLabel('数量').count()).toBe(goods + 1)
    }
    await page.getByLabel('数量').first().fill('5')
    await page.getByLabel('数量').first().blur()
    await button('去结算').tap()

    await page.getByText('明天送达').waitFor()
    await page.getByText('优惠券、红包').tap()
    await page.getByLabel('新鲜到店券').tap()
    await button('使用 1 张').tap()
    await page.getByText('已用 1 张').waitFor()
    await button('去支付').tap()
    // A second tap of the same finger must not pay unseen.
    expect(await page.evaluate(hitWhileOpening, '确认支付')).toBe(false)
    await button('确认支付').tap()
    if (as === 'member') await page.getByText('付款成功').tap()
    await told(page, paid)
    await page.getByText('购物车还是空的').waitFor()

    await page.goBack()
    await button('订单').tap()
    const first = page.locator('.page:not([inert]) article').first()
    await first.getByText('待收货').waitFor()
    for (const again of ['再来一单', '去支付']) {
      await first.getByText(again).tap()
      // The order list has buttons of the cart's names too.
      await page.getByText('明天送达').waitFor()
      await button('去支付').tap()
      await button('确认支付').tap()
      await page.getByText('取消付款').tap()
      await button('查看订单').tap()
      await first.getByText('待付款').waitFor()
    }
    await first.getByText('取消订单').tap()
    await button('确定').tap()
    await told(page, '订单已取消')
  },
)

/** Runs in the page: whether a button takes a tap as soon as it has come into sight. */
async function hitWhileOpening(name: string) {
  for (;;) {
    await new Promise(requestAnimationFrame)
    const button = [...document.querySelectorAll('button')].find(one => one.textContent === name)
    const { x = 0, y = 0, width = 0, height = 0 } = button?.getBoundingClientRect() ?? {}
    const hit = width && document.elementFromPoint(x + width / 2, y + height / 2)
    if (hit) return button!.contains(hit)
  }
}
