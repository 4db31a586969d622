/*
 * Changes a password through the form, is sent to the login page, and signs in again with the new
 * one to see the drafts return.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { topPage } from '@/common/navigation'
import { getStored } from '@/common/storage'
import { loginByPassword } from '../../logins'

test('a new password travels sealed and is asked for at once; what was typed elsewhere waits', async () => {
  const drafts = { 1: 'half a goods' }
  const screen = await openScreen('/pages/xiugaimima/xiugaimima', { stored: { drafts } })
  // The default holds two blanks, yet matches 'newsecret' below: blanks are dropped before the
  // comparison.
  const fill = async (old: string, repeated: string, fresh = 'new  secret') => {
    await screen.type('旧密码', old)
    await screen.type('新密码', fresh)
    await screen.type('确认新密码', repeated)
    await screen.tap('确认')
  }
  await fill('123456', 'newsecre')
  expect(screen.text).toContain('两次密码不一致')
  // 21 characters, one more than allowed.
  const long = 'a-secret-of-21-letter'
  await fill('123456', long, long)
  expect(screen.text).toContain('新密码最多20位')
  await fill('1234567', 'newsecret')
  expect(screen.text).toContain('旧密码不正确')
  await fill('123456', 'newsecret')
  expect(JSON.stringify(screen.sentTo('member/modify/password'))).not.toMatch(/123456|secret/)
  expect(screen.text).toContain('3秒后自动返回登录页')
  await screen.wait(3000)
  expect(topPage.value!.address).toBe('/pages/login/login')
  // The drafts leave the storage along with the login, but are not lost.
  expect([getStored('cookie'), getStored('drafts')]).toEqual([undefined, undefined])

  // Called directly instead of through the form. It is the same person, so the drafts come back.
  loginByPassword(screen.backend.member('manager').phone, 'newsecret')
  await screen.wait(3000)
  expect(topPage.value!.address).toBe('/pages/index/index_xinban')
  expect(getStored('drafts')).toEqual(drafts)
})
