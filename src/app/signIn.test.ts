import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { getStored, removeStored, setStored } from '@/common/storage'
import { huoquuuid, loginByCache, saveAccount } from './signIn'

test.each([
  ['the repeated login', loginByCache],
  ['the login of the device', huoquuuid],
])('%s gives way to what the user did meanwhile', async (_, signIn) => {
  const screen = await openScreen('/pages/nowhere', { as: 'member' })
  await saveAccount({ type: 'onekey', data: { telephone: '13800000005' } })

  const late = signIn()
  while (!screen.sentTo('member/login/uuid').length) await Promise.resolve()
  removeStored('cookie')
  await screen.settle()
  await late
  expect(getStored('cookie')).toBeUndefined()

  setStored('cookie', 'old')
  await signIn()
  await screen.settle()
  expect(getStored('cookie')).not.toBe('old')
})
