import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { openPage } from '@/common/navigation'
import { placeChoice } from '@/platform/place'

test('a shop is filed, completed and approved without losing what it has filed', async () => {
  const screen = await openScreen('/pages/addaMerchant/FillintheInformation')
  await screen.tap('下一步')
  expect(screen.text).toContain('请选择行业')
  await tapField(screen, '请选择行业')
  await screen.tap('咖啡茶吧')
  await tapField(screen, '请选择店铺分类')
  await screen.tap('咖啡')
  await screen.type('企业全称', '橘子咖啡有限公司')
  await screen.type('店铺名称', '橘子咖啡')
  await screen.type('联系人', '小橘')
  await screen.type('联系电话', '13912345678')
  await tapField(screen, '省 / 市 / 区')
  for (const name of ['湖南省', '长沙市', '岳麓区', '选好了']) await screen.tap(name)
  await tapField(screen, '在地图上选择')
  // Nobody could name the point.
  placeChoice.value!.choose({ lat: 28.2, lon: 112.9, address: '' })
  await screen.settle()
  await screen.type('详细地址', '麓谷大道 27 号')
  await screen.tap('下一步')

  await addPicture(screen, '营业执照')
  await screen.tap('提交审核')
  expect(screen.text).toContain('请上传食品许可证')
  await addPicture(screen, '食品许可证')
  await screen.tap('提交审核')
  const [filed] = screen.sentTo('merchant/submitMerchant')
  expect(filed).toMatchObject({ hyid: '9', city_id: '430100', county_id: '430104', type: 1 })

  await screen.tap('知道了')
  expect(screen.text).toContain('1.橘子咖啡 审核中')

  // The first application after those of the demonstration.
  const shDetail = { merchantId: 3201, types: '我要开店', status: '待处理' }
  await openPage('/pages/addaMerchant/supplierDetails', { shDetail, index: 1 })
  await screen.settle()
  await screen.tap('通过')
  await screen.type('推广费', '5')
  await screen.type('会员折扣', '100')
  for (const field of ['开户名', '开户行', '银行卡号', '联行号']) await screen.type(field, '1')
  await screen.tap('保存并通过审核')
  expect(screen.text).toContain('请上传合同附件')
  await addPicture(screen, '合同附件')
  await addPicture(screen, '身份证')
  await screen.tap('保存并通过审核')
  expect(screen.sentTo('merchant/modifyMerchant')).toEqual([
    expect.objectContaining({
      yyzz: filed.yyzz,
      discount: '1.00',
      hzfsz: '0.05',
      county_id: '430104',
    }),
  ])
  expect(screen.sentTo('merchant/checkMerchant')).toHaveLength(1)
})

test('a form that was left without sending it is gone on with', async () => {
  const form = '/pages/addaMerchant/addShopMerchart'
  const screen = await openScreen(form, { as: 'sales' })
  await screen.type('企业全称', '岳麓鲜果有限公司')
  await openPage(form)
  await screen.settle()
  await screen.tap('继续填写')
  const field = '.page:not([inert]) [placeholder="与营业执照一致"]'
  expect(screen.root.querySelector<HTMLInputElement>(field)!.value).toBe('岳麓鲜果有限公司')
})

const tapField = (screen: OpenedScreen, placeholder: string) =>
  screen.tap(
    [...screen.root.querySelectorAll(`[placeholder="${placeholder}"]`)].find(
      field => !field.closest('[inert], [style*="display: none"]'),
    )!,
  )

async function addPicture(screen: OpenedScreen, label: string) {
  const field = [...screen.root.querySelectorAll('.pictures')].find(
    one => !one.closest('[inert]') && one.textContent!.includes(label),
  )!
  await screen.tap(field.querySelector('button')!)
  await screen.tap('从相册选择')
  await screen.pickFiles(new File(['x'], `${label}.png`, { type: 'image/png' }))
}
