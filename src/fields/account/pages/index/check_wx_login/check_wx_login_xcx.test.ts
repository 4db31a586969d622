/*
 * Opens the sign-in page for the mini program on top of a page with a query, and looks at both
 * what the mini program is sent and what is stored for the return.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { openPage } from '@/common/navigation'
import { getStored } from '@/common/storage'

test('the mini program learns which device wants to sign in, and where they came from waits', async () => {
  const navigateTo = vi.fn()
  vi.stubGlobal('wx', { miniProgram: { navigateTo } })
  const page = '/pages/index/check_wx_login/check_wx_login_xcx'
  const query = { companyId: 7, organizeId: 9 }
  const screen = await openScreen('/pages/management/addcompany', {
    as: 'nobody',
    query,
    stored: { xuniID: 'D1' },
  })
  await openPage(page)
  await screen.settle()
  // Opening the page is enough for the first call; the button makes the second.
  expect(navigateTo).toHaveBeenCalledWith({ url: '/pages/index/index?fenxiangkapian=D1' })
  await screen.tap('去登录')
  expect(navigateTo).toHaveBeenCalledTimes(2)
  // The numbers 7 and 9 come back as text.
  expect(getStored('interrupted')).toMatchObject({
    address: '/pages/management/addcompany',
    query: { companyId: '7', organizeId: '9' },
  })
})
