/*
 * Walks through the change of a bound number, which takes a code for the old number and then one
 * for the new. The `answer` hook sees each response after the backend has made it, so throwing
 * there loses the answer and not the deed.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { eventBus } from '@/common/events'
import { topPage } from '@/common/navigation'

test('a new number is bound once the old one and the new one are proved', async () => {
  let isWeak = false
  const screen = await openScreen('/pages/login/xiugaishouji', {
    as: 'driver',
    answer(response, path) {
      // Affects returnOldTel alone; the other calls go on as usual.
      if (isWeak && path.includes('returnOldTel')) throw new TypeError('Failed to fetch')
      return response
    },
  })
  const heard: unknown[] = []
  await screen.tap('验证')
  expect(screen.text).toContain('请输入验证码！')
  await screen.tap('获取验证码')
  await screen.type('验证码', '1234')
  await screen.tap('验证')
  expect(screen.text).toContain('绑定新手机号')
  expect(screen.text).toContain('获取验证码')

  eventBus.on('zhuangtai', number => heard.push(number))
  await screen.type('手机号', '13800000001')
  await screen.tap('获取验证码')
  await screen.type('验证码', '1234')
  // Set after the old number was proved: the binding must still reach its own verdict without that
  // call.
  isWeak = true
  await screen.tap('绑定')
  expect(screen.text).toContain('该手机号已绑定其他账号')

  await screen.type('手机号', '13911112222')
  await screen.tap('获取验证码')
  // The code field is not filled again, so 1234 typed for the refused number still stands.
  await screen.tap('绑定')
  await screen.wait(1000)
  expect(heard).toEqual(['13911112222'])
  expect(topPage.value!.address).toBe('/pages/my/my')
  // The first went to the driver's present number, which nobody typed.
  expect(screen.sentTo('message/send/captcha').map(({ telephone }) => telephone)).toEqual([
    '13800000005',
    '13800000001',
    '13911112222',
  ])
})

test('a number that was bound without an answer is not somebody else’s at the next try', async () => {
  let isLost = false
  const screen = await openScreen('/pages/login/xiugaishouji', {
    as: 'driver',
    answer(response, path) {
      if (isLost && path.includes('/modify/')) throw new TypeError('Failed to fetch')
      return response
    },
  })
  await screen.tap('获取验证码')
  await screen.type('验证码', '1234')
  await screen.tap('验证')
  await screen.type('手机号', '13911112222')
  await screen.tap('获取验证码')
  await screen.type('验证码', '1234')
  // The backend binds the number during this try, but the page sees a failed call. The second try
  // therefore meets a number already bound to the same member.
  isLost = true
  await screen.tap('绑定')
  isLost = false
  await screen.tap('绑定')
  expect(screen.text).toContain('绑定新手机号成功')
})
