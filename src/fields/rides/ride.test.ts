import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

const query = {
  ...{ jinweidu: '113.0655,28.1469', name: '长沙南站', address: '花侯路' },
  ...{ locjd: '28.2041', locwd: '112.9836', sname: '河畔花园', saddress: '林语路88号' },
  ...{ citycode: '0731', tel: '13800000001', weather: '{}', ordertype: '1' },
}

test('a ride from the call to its payment', async () => {
  const screen = await openScreen('/pages/webViewFives/chexingxuanze', { as: 'member', query })
  await screen.tap('立即呼叫')
  expect(screen.text).toContain('正在为您寻找司机')
  await screen.wait(4100)
  expect(screen.text).toContain('李师傅')
  await screen.wait(20_000)
  await screen.tap('去支付')
  await screen.tap('支付宝')
  await screen.tap('确认支付')
  expect(screen.text).toContain('支付成功')
  expect(screen.sentTo('taketaxi/usefeeconfirm')).toMatchObject([{ orderId: 'T700100' }])
})

test('the driver who has come in vain costs something', async () => {
  const screen = await openScreen('/pages/webViewFives/chexingxuanze', { as: 'member', query })
  await screen.tap('立即呼叫')
  await screen.wait(11_000)
  await screen.tap('取消用车')
  await screen.tap('有变化')
  expect(screen.text).toContain('会员价 ￥5.00')
})
