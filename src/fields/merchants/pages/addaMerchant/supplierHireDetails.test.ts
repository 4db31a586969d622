import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('a driver whose papers are refused is still shown, and the papers do not pass for missing', async () => {
  const shDetail = { merchantId: 3105, driverId: 8004, status: '待处理', types: '招商' }
  const screen = await openScreen('/pages/addaMerchant/supplierHireDetails', {
    query: { shDetail, index: 1 },
    answer: (response, path) =>
      path.endsWith('driverDetail')
        ? Response.json({ code: 500, msg: '司机资料正在整理' })
        : response,
  })
  expect(screen.text).toContain('驾驶证：没有加载出来')
  expect(screen.text).toContain('合同附件：未上传')
  expect(screen.text).toContain('驳回 通过')
})
