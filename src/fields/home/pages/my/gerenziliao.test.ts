/*
 * Edits the phone number in the profile dialog and checks that a bad one is held back with its
 * text intact, while a good one is normalised and sent as a string.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('a refused phone number stays in the dialog and is not shown as saved', async () => {
  const screen = await openScreen('/pages/my/gerenziliao', { as: 'restaurant' })
  await screen.tap('手机号')
  await screen.type('请输入', '12')
  await screen.tap('确定')
  expect(screen.text).toContain('手机号格式不正确')
  expect(screen.root.querySelector<HTMLInputElement>('[placeholder=请输入]')!.value).toBe('12')

  // The spaces are dropped before the check, so this counts as the eleven digits 13900000000.
  await screen.type('请输入', '139 0000 0000')
  await screen.tap('确定')
  expect(screen.text).toContain('手机号 13900000000')
})

test('a phone number that comes as a number can be confirmed as it stands', async () => {
  // The profile delivers a number here. Confirming it untouched must neither fail on string
  // handling nor send it back as a number.
  const data = { 'web/myhome/profile/info': { phone: 13800000001 } }
  const screen = await openScreen('/pages/my/gerenziliao', { as: 'restaurant', data })
  await screen.tap('手机号')
  await screen.tap('确定')
  expect(screen.sentTo('web/myhome/profile/account/update')).toEqual([{ phone: '13800000001' }])
})
