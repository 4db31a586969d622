/*
 * Runs requestPermissions and the YkAuthpup popup against a faked system that takes a second to
 * answer, and checks what the user reads meanwhile, what the caller gets and whether the settings
 * open. `phone` opens a screen and then replaces the platform name and the system's question with
 * spies. The times the tests wait fit that one second and the 600 ms for which askSystem holds its
 * explanation back.
 */
import { openScreen } from '@tests/screen'
import { afterEach, expect, test, vi } from 'vitest'
import { createApp, h, toHandlers } from 'vue'
import * as config from '@/common/config'
import { feedback } from '@/common/feedback'
import YkAuthpup from '@/components/ykAuthpup.vue'
import * as system from '@/platform/permission'
import * as settings from '@/platform/settings'
import { requestPermissions } from './Permissions'

// The spies sit on modules that the tests share: a platform left mocked would decide the next
// test, and the iOS test begins without any mock.
afterEach(() => void vi.restoreAllMocks())

/** A phone whose user takes a while to answer. */
async function phone(xitong: 'Android' | 'IOS', answer: system.PermissionAnswer | Error) {
  const screen = await openScreen('/pages/nowhere')
  vi.spyOn(config, 'xitong', 'get').mockReturnValue(xitong)
  const openSettings = vi.spyOn(settings, 'openSettings')
  // Calling `asks` first starts askSystem's timer, so the 600 ms pass while the answer is still
  // 400 ms away. An Error is thrown rather than returned, to reach askSystem's catch.
  const asked = vi.spyOn(system, 'permission').mockImplementation(async (_, asks) => {
    asks?.()
    await new Promise(resolve => setTimeout(resolve, 1000))
    if (answer instanceof Error) throw answer
    return answer
  })
  return { screen, asked, openSettings }
}

test('while the system asks, the app explains; then the screen goes on', async () => {
  const { screen } = await phone('Android', 1)
  const answer = requestPermissions('CAMERA')
  // At 700 ms the explanation is up (600) and the answer not yet in (1000). The further 1500 lead
  // past 1600, when askSystem takes the explanation down.
  await screen.wait(700)
  expect(screen.text).toContain('Velmora对相机权限申请说明')
  await screen.wait(1500)
  expect(screen.text).not.toContain('Velmora')
  expect(await answer).toBe(1)
})

// The last column says whether the settings are offered: a plain 0 stays quiet, while a failing
// call counts as -1.
test.each<[system.PermissionAnswer | Error, system.PermissionAnswer, boolean]>([
  [0, 0, false],
  [-1, -1, true],
  [new Error('no such permission'), -1, true],
])('a system that answers %s', async (given, expected, told) => {
  const { screen, openSettings } = await phone('Android', given)
  const answer = requestPermissions('ACCESS_FINE_LOCATION')
  await screen.wait(1000)
  expect(await answer).toBe(expected)
  // Without a question the optional chain gives undefined, not false.
  expect(feedback.question?.message.includes('地理位置功能来查看位置、距离、定位等。')).toBe(
    told || undefined,
  )
  if (told) await screen.tap('去设置')
  expect(openSettings).toHaveBeenCalledTimes(told ? 1 : 0)
})

test('iOS and browsers ask by themselves', async () => {
  expect(await requestPermissions('CAMERA')).toBe(1)
  const { asked } = await phone('IOS', -1)
  // The system would answer -1, so a 1 here can only come from the early return.
  expect(await requestPermissions('CAMERA')).toBe(1)
  expect(asked).not.toHaveBeenCalled()
})

test.each<['Android' | 'IOS', system.PermissionAnswer, string, string[]]>([
  ['Android', 1, '', ['changeAuth']],
  ['Android', 0, '', ['oncePermission']],
  ['Android', -1, '去设置', ['startDeny', 'determinePermissions']],
  ['Android', -1, '取消', ['startDeny', 'denyPermissions']],
  ['IOS', -1, '取消', ['startDeny', 'denyPermissions']],
])('the popup on %s, answered %i and then "%s", emits %j', async (xitong, answer, tap, events) => {
  const { screen } = await phone(xitong, answer)
  const heard: string[] = []
  const names = [
    'changeAuth',
    'oncePermission',
    'startDeny',
    'determinePermissions',
    'denyPermissions',
  ]
  // toHandlers turns each name into its listener prop, such as onChangeAuth, and `heard` keeps the
  // order in which they fire.
  const listeners = Object.fromEntries(names.map(name => [name, () => heard.push(name)]))
  const popup = createApp({
    render: () =>
      h(YkAuthpup, { ref: 'popup', permissionID: 'CALL_PHONE', ...toHandlers(listeners) }),
  }).mount(document.createElement('div'))
  ;(popup.$refs.popup as { open(): void }).open()
  await screen.wait(1000)
  if (tap) {
    expect(feedback.question?.message).toContain(
      xitong === 'IOS' ? '还没有该权限' : '拨打/管理电话',
    )
    await screen.tap(tap)
  }
  // Order counts: startDeny comes before the user's choice.
  expect(heard).toEqual(events)
})
