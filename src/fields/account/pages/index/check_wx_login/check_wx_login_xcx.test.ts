import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'

test('the mini program learns which device wants to sign in', async () => {
  const navigateTo = vi.fn()
  vi.stubGlobal('wx', { miniProgram: { navigateTo } })
  const page = '/pages/index/check_wx_login/check_wx_login_xcx'
  await openScreen(page, { as: 'member', stored: { xuniID: 'D1' } })
  expect(navigateTo).toHaveBeenCalledWith({ url: '/pages/index/index?fenxiangkapian=D1' })
})
