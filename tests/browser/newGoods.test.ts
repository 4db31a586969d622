/*
 * Covers what a supplier does to the goods on the shelf. The first test fills in the form for a
 * new goods, saves it with a double tap and then buys it as a restaurant, so the saved goods has
 * to travel from one role to the other. The second replaces a picture and measures the result that
 * comes back.
 */
import { expect, test } from 'vitest'
import { openApp, told } from './app'

test('a supplier puts a new goods on the shelf once, and a restaurant buys it', async () => {
  const panel = JSON.stringify({ component: 'goodsshelvesnew', name: '商品货架' })
  const page = await openApp('supplier', `/pages/jinhuodan/yemian?componentDetail=${panel}`)
  await page.getByText('全部(213)').waitFor()
  await page.getByRole('button', { name: '新建商品' }).tap()

  // The locator is looked up anew at each use, so after going back it means the shelf and no
  // longer the form.
  const shown = page.locator('.page:not([inert])')
  // Exact text keeps 规格 from also matching the field 规格型号.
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
  // Two quick taps must save one goods: the total goes from 213 to 214, and the name is found
  // once.
  await shown.getByText('保存并上架').dblclick()
  await shown.getByText('已保存').waitFor()
  await page.goBack()
  await page.getByText('全部(214)').waitFor()
  expect(await shown.getByText('暖棚小油菜').count()).toBe(1)

  const buyer = await openApp('restaurant', '/pages/pinlei/fenlei2?hyid=1&name=餐馆买菜')
  await buyer.getByText('立即加购').first().waitFor()
  const goods = buyer.locator('article', { hasText: '暖棚小油菜' })
  // The wheel turns whatever lies under the mouse, so the pointer has to be over the list first.
  await buyer.mouse.move(250, 500)
  // Each poll scrolls 3000 pixels further before it counts, until the goods has come into the
  // document.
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

test('a new picture of a goods goes up as its frame shows it, however wide it is', async () => {
  const page = await openApp('supplier', '/pages/goodsshelves/updatepicture?cpid=10001')
  const change = page.getByRole('button', { name: '更换图片' })
  await change.waitFor()
  // The picture is drawn in the page, 2400 by 1600, which is twice as wide for its height as the
  // frame of 0.75.
  const data = await page.evaluate(() => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 2400, height: 1600 })
    canvas.getContext('2d')!.fillRect(0, 0, 2400, 1600)
    return canvas.toDataURL('image/jpeg').split(',')[1]!
  })
  await change.tap()
  // The wait starts before the tap, or the event could pass unheard.
  const chooser = page.waitForEvent('filechooser')
  await page.getByText('从相册选择').tap()
  const file = { name: 'wide.jpg', mimeType: 'image/jpeg', buffer: Buffer.from(data, 'base64') }
  await (await chooser).setFiles(file)
  // Pulling the left handle to the middle narrows the crop, and the upload must still keep its
  // proportions.
  await page.locator('.point-w').dragTo(page.locator('.cropper-face'))
  await page.getByRole('button', { name: '确定' }).tap()
  await told(page, '上传成功')
  const [width, height] = await page
    .locator('.pictures img')
    .first()
    .evaluate(async (image: HTMLImageElement) => {
      // Before decoding, the natural size may still read as 0.
      await image.decode()
      return [image.naturalWidth, image.naturalHeight]
    })
  // One digit of precision allows a difference below 0.05, enough for rounding to whole pixels.
  expect(width! / height!).toBeCloseTo(0.75, 1)
})
