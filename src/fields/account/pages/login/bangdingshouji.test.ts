/*
 * Fills in the page that binds a number and a name together, up to what the backend then holds for
 * the member.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('a member chooses a name with the number', async () => {
  const query = { hyid: 1002, flag: 1 }
  const screen = await openScreen('/pages/login/bangdingshouji', { as: 'member', query })
  await screen.tap('绑定并修改用户昵称')
  expect(screen.text).toContain('请输入用户昵称')
  await screen.type('用户昵称', '静静')
  await screen.type('手机号', '13911112222')
  await screen.tap('获取验证码')
  for (const code of ['9999', '1234']) {
    await screen.type('验证码', code)
    await screen.tap('绑定并修改用户昵称')
  }
  // Two taps but one renaming: the try with 9999 ends before the name is sent.
  expect(screen.sentTo('member/modify/updateUsername')).toHaveLength(1)
  expect(screen.text).toContain('绑定成功')
  expect(screen.backend.member('member')).toMatchObject({ uname: '静静', phone: '13911112222' })
})
