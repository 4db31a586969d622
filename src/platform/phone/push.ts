import { JPush } from 'capacitor-plugin-jpush'
import { pushAppKey, xitong } from '@/common/config'
import type { PushNotice } from '../push'
import { phone } from './ownPlugins'
import { permission } from './permission'

export type { PushNotice } from '../push'

/** Shown as the phone's own notices, and with the app's sound. */
const channels = [
  { id: 'test1234', name: 'test1234渠道描述', description: '描述', importance: 4 },
  {
    id: 'pushsound',
    name: '通知渠道描述',
    description: '通知渠道描述',
    importance: 3,
    sound: 'pushsound',
  },
]

export async function registerPush(hear: (notice: PushNotice) => void) {
  if (!pushAppKey) {
    console.warn('VITE_PUSH_APP_KEY is not set: no notices reach this phone')
    return undefined
  }
  const pass = (type: string, extras: unknown) =>
    hear({ type, data: { payload: read(read<{ payload: unknown }>(extras)?.payload) } })
  await JPush.addListener('notificationReceived', ({ rawData }) => pass('receive', rawData.extra))
  await JPush.addListener('notificationOpened', ({ rawData }) => pass('click', rawData.extra))
  await phone.addListener('notice', ({ extras }) => pass('click', extras))
  await JPush.startJPush()
  // The id need not wait for the user.
  askToNotify().catch(console.warn)
  if (xitong === 'Android') for (const channel of channels) await phone.makeChannel(channel)
  return clientId()
}

/** The push service takes a name only once it knows the phone. */
let known: () => void
const knowsPhone = new Promise<void>(resolve => {
  known = resolve
})
let addressed: Promise<unknown> = knowsPhone

export function addressNotices(member?: string) {
  addressed = addressed
    .then(() => (member ? JPush.setAlias({ alias: member }) : JPush.deleteAlias()))
    .catch(problem => console.warn('addressNotices', problem))
}

async function askToNotify() {
  const answer = xitong === 'IOS' ? JPush.requestPermissions() : permission('POST_NOTIFICATIONS')
  console.log('POST_NOTIFICATIONS', await answer)
}

/** A new phone gets its id from the push service, which takes a moment. */
async function clientId(looks = 10, pause = 1000) {
  for (let look = 0; look < looks; look++) {
    if (look) await new Promise(resolve => setTimeout(resolve, pause))
    const { registrationId } = await JPush.getRegistrationID()
    if (registrationId) {
      known()
      return registrationId
    }
  }
  // Without a network it comes later, and with it the notices.
  clientId(Number.POSITIVE_INFINITY, 10_000).catch(console.warn)
  throw new Error('：推送服务没有回应')
}

/** On some phones the platform's record arrives as text. */
function read<T>(record: unknown): T | undefined {
  if (typeof record !== 'string') return record as T
  try {
    return JSON.parse(record)
  } catch {
    return undefined
  }
}
