/*
 * Checks that the page for reviewing a driver's application tells papers that could not be loaded
 * from papers that were never handed in.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test.each([
  { code: 500, msg: '司机资料正在整理' },
  { code: 200, data: [] },
])(
  'a driver without an answer about the papers is still shown, and they do not pass for missing: %j',
  async nothing => {
    const shDetail = { merchantId: 3105, driverId: 8004, status: '待处理', types: '招商' }
    const screen = await openScreen('/pages/addaMerchant/supplierHireDetails', {
      query: { shDetail, index: 1 },
      // Only the request for the papers fails, so the contract can still be reported as missing.
      answer: (response, path) =>
        path.endsWith('driverDetail') ? Response.json(nothing) : response,
    })
    expect(screen.text).toContain('驾驶证：没有加载出来')
    expect(screen.text).toContain('合同附件：未上传')
    expect(screen.text).toContain('驳回 通过')
  },
)

test('the identity card of a driver whom a recruiter has filed without papers does not pass for missing', async () => {
  // There is no `driverId`, so the picture in the merchant's own detail is the only sign of an
  // identity card.
  const shDetail = { merchantId: 3105, status: '待处理', types: '招商' }
  const screen = await openScreen('/pages/addaMerchant/supplierHireDetails', {
    query: { shDetail, index: 1 },
    data: { 'merchant/merchantDetail/3105': { imgs: [{ type: 2, img: '🪪' }] } },
  })
  expect(screen.text).toContain('驾驶证：未上传')
  expect(screen.text).not.toContain('身份证：未上传')
})
