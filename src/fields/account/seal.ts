import type { CallSettings, Reply } from '@/common/requests'
import { askAsDevice } from './calls'
import { type Key, strEnc } from './strEnc'

interface Keys {
  key1: Key
  key2?: Key
  key3?: Key
}

/** Passwords travel sealed, each time under keys that are fetched for it. */
export async function seal(passwords: string[], settings: CallSettings = {}) {
  const { data } = await askAsDevice<Keys>(
    'member/desKey',
    {},
    {
      success: reply => Number(reply.code) === 200 && Boolean((reply as Reply<Keys>).data?.key1),
      ...settings,
    },
  )
  return passwords.map(password => strEnc(password, data.key1, data.key2, data.key3))
}
