import { expect, test } from 'vitest'
import { never, openPhone } from './phone'

const wechatOrder = { partnerid: '1', prepay_id: 'p-1', timeStamp: 5 }
const wechat = { 'CapacitorWechat.initialize': () => ({}) }
const installed = { 'CapacitorWechat.isInstalled': () => ({ installed: true }) }
const refused = (message: string) => () => {
  throw new Error(message)
}

test.each([
  ['paid', { ...installed, 'CapacitorWechat.sendPaymentRequest': () => ({}) }],
  ['cancelled', { ...installed, 'CapacitorWechat.sendPaymentRequest': refused('User cancelled') }],
  ['unknown', { ...installed, 'CapacitorWechat.sendPaymentRequest': refused('WeChat error (-1)') }],
  ['failed', { 'CapacitorWechat.isInstalled': () => ({ installed: false }) }],
])('a payment by WeChat ends as %s', async (outcome, answers) => {
  const { run } = await openPhone({ ...wechat, ...answers })
  expect(await run('platform/phone/pay.ts', 'payInApp', 'wxpay', wechatOrder)).toBe(outcome)
})

test.each([
  ['9000', 'paid'],
  ['6001', 'cancelled'],
  ['8000', 'unknown'],
])('Alipay says %s: %s', async (status, outcome) => {
  const { run, calls } = await openPhone({ 'Alipay.pay': () => ({ status }) })
  expect(await run('platform/phone/pay.ts', 'payInApp', 'alipay', 'out_trade_no=1')).toBe(outcome)
  expect(calls).toContainEqual(['Alipay.pay', { order: 'out_trade_no=1' }])
})

test('who comes back from a payment app that says nothing is not kept waiting', async () => {
  const { run, emit, asked } = await openPhone({
    'Alipay.pay': () => never,
    'App.x': () => {},
  })
  const payment = run('platform/phone/pay.ts', 'payInApp', 'alipay', 'out_trade_no=1')
  await asked('Alipay.pay')
  await emit('App.resume')
  expect(await payment).toBe('unknown')
})

test('a service call leaves by the phone, and one that gets no answer ends in time', async () => {
  const { run, calls } = await openPhone({
    'CapacitorHttp.request': ({ url }) =>
      String(url).endsWith('slow')
        ? never
        : { status: 200, headers: { 'Content-Type': 'application/json' }, data: { code: 200 } },
  })
  const call = (path: string) =>
    run(
      'common/requests.ts',
      'call',
      `https://services/${path}`,
      { a: 1 },
      { anonymous: true, timeout: 500 },
    )
  expect(await call('fast')).toMatchObject({ code: 200 })
  await expect(call('slow')).rejects.toThrow('no answer in time')
  expect(calls[0]![1]).toMatchObject({ method: 'POST', url: 'https://services/fast' })
})

test('a socket brings its login as a header, and its frames arrive', async () => {
  const { page, emit, calls, asked } = await openPhone({ 'Sockets.open': () => ({}) })
  const heard =
    page.evaluate(`import('/src/common/websocket.ts').then(({ SocketClient }) => new Promise(hear => {
    const wscallback = ({ data }) => hear(data)
    new SocketClient({ wsurl: 'wss://services/1', wstoken: 'token', wscallback }).connectSocket()
  }))`)
  await asked('Sockets.open')
  const [, { id, authorization }] = calls[0]!
  expect(authorization).toBe('token')
  await emit('Sockets.socket', { id, type: 'message', text: '{"type":2005}' })
  expect(await heard).toBe('{"type":2005}')
})

test('notices bring the record of the platform; a phone with leave is not asked again', async () => {
  const { page, emit, calls } = await openPhone({
    'JPush.startJPush': () => ({}),
    'JPush.checkPermissions': () => ({ permission: 'granted' }),
    'JPush.requestPermissions': () => never,
    'JPush.getRegistrationID': () => ({ registrationId: 'cid-1' }),
    'Phone.makeChannel': () => ({}),
  })
  const id = await page.evaluate(`import('/src/platform/phone/push.ts').then(({ registerPush }) =>
    registerPush(notice => { window.heard = notice }))`)
  expect(id).toBe('cid-1')
  expect(calls.filter(([name]) => name === 'Phone.makeChannel')).toHaveLength(2)
  await emit('JPush.notificationOpened', { rawData: { extra: { payload: '{"type":1}' } } })
  expect(await page.evaluate('heard')).toEqual({ type: 'click', data: { payload: { type: 1 } } })
})

test('the app starts, and its last page is left by the way back', async () => {
  const { page, emit, asked } = await openPhone({ 'App.minimizeApp': () => ({}) }, '')
  await page.locator('.industries button:not([inert] *)').first().waitFor({ timeout: 40_000 })
  await emit('App.backButton', { canGoBack: false })
  await asked('App.minimizeApp')
})
