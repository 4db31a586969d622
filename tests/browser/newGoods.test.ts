import { expect, test } from 'vitest'
import { openApp, told } from './app'

test('a supplier puts a new goods on the shelf once, and a restaurant buys it', async () => {
  const panel = JSON.stringify({ component: 'goodsshelvesnew', name: '商品货架' })
  const page = await openApp('supplier', `/pages/jinhuodan/yemian?componentDetail=${panel}`)
  await page.getByText('全部(212)').waitFor()
  await page.getByRole('button', { name: '新建商品' }).tap()

  const shown = page.locator('.page:not([inert])')
  const field = (label: string) =>
    shown.locator('.van-field', { has: page.getByText(label, { exact: true }) })
  const fill = (label: string, text: string) => field(label).locator('input').fill(text)
  const choose = async (label: string, text: string) => {
    await field(label).locator('input').tap()
    await page.locator('.van-popup li').getByText(text, { exact: true }).tap()
  }
  await fill('商品名称', '暖棚小油菜')
  await field('分类').locator('input').tap()
  await page.getByRole('button', { name: '确定' }).tap()
  await choose('品牌', '青禾')
  await choose('品级', '一级')
  await choose('规格型号', '1斤')
  await shown.getByText('冷藏').tap()
  await fill('保质期', '3')
  await fill('重量', '1')
  await fill('最低库存', '10')
  await shown.getByText('小规格').tap()
  await fill('规格', '5')
  await fill('结算价', '10')
  await fill('原价', '15')
  await shown.getByText('保存并上架').dblclick()
  await shown.getByText('已保存').waitFor()
  await page.goBack()
  await page.getByText('全部(213)').waitFor()
  expect(await shown.getByText('暖棚小油菜').count()).toBe(1)

  const buyer = await openApp('restaurant', '/pages/pinlei/fenlei2?hyid=1&name=餐馆买菜')
  await buyer.getByText('立即加购').first().waitFor()
  const goods = buyer.locator('article', { hasText: '暖棚小油菜' })
  await buyer.mouse.move(250, 500)
  await expect
    .poll(
      async () => {
        await buyer.mouse.wheel(0, 3000)
        return goods.count()
      },
      { timeout: 20_000 },
    )
    .toBe(1)
  await goods.getByText('立即加购').tap()
  await goods.getByLabel('数量').fill('10')
  await goods.getByLabel('数量').blur()
  await buyer.getByText('￥105.00').waitFor()
  await buyer.getByRole('button', { name: '去结算' }).tap()
  await buyer.getByText('明天送达').waitFor()
  await buyer.getByRole('button', { name: '去支付' }).tap()
  await buyer.getByRole('button', { name: '确认支付' }).tap()
  await told(buyer, '积分支付成功')
})
