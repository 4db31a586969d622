/*
 * Runs the app's phone code in a page where the native plugins are replaced by a table of answers,
 * keyed by plugin and method. Functions are called in the page, and the test compares what they
 * return with what they asked of the phone, which is recorded in order. Events such as a resume, a
 * scan or a tapped notice are sent in from the test. Where timing matters, a test first waits
 * until the phone has been asked, and an answer of never stands for a plugin that stays silent.
 * The last tests start the whole app instead of single functions.
 */
import { expect, test } from 'vitest'
import { type Answers, never, type Options, openPhone } from './phone'

const wechatOrder = { partnerid: '1', prepay_id: 'p-1', timeStamp: 5 }
const wechat = { 'CapacitorWechat.initialize': () => ({}) }
/**
 * Kept apart from the answers above because the failed case has to say that WeChat is not
 * installed.
 */
const installed = { 'CapacitorWechat.isInstalled': () => ({ installed: true }) }
/**
 * Gives back a function, so the error is thrown when the plugin is called and not while the tables
 * of cases are built.
 */
const refused = (message: string) => () => {
  throw new Error(message)
}

// An error that is no clear cancellation counts as unknown, since money may have moved. Failed is
// left for the case in which WeChat is missing and no payment could begin.
test.each([
  ['paid', { ...installed, 'CapacitorWechat.sendPaymentRequest': () => ({}) }],
  ['cancelled', { ...installed, 'CapacitorWechat.sendPaymentRequest': refused('User cancelled') }],
  ['unknown', { ...installed, 'CapacitorWechat.sendPaymentRequest': refused('WeChat error (-1)') }],
  ['failed', { 'CapacitorWechat.isInstalled': () => ({ installed: false }) }],
])('a payment by WeChat ends as %s', async (outcome, answers) => {
  const { run } = await openPhone({ ...wechat, ...answers })
  expect(await run('platform/phone/pay.ts', 'payInApp', 'wxpay', wechatOrder)).toBe(outcome)
})

// Alipay reports the outcome as a status in a normal answer, where WeChat throws; both must end in
// the same words.
test.each([
  ['9000', 'paid'],
  ['6001', 'cancelled'],
  ['8000', 'unknown'],
])('Alipay says %s: %s', async (status, outcome) => {
  const { run, calls } = await openPhone({ 'Alipay.pay': () => ({ status }) })
  expect(await run('platform/phone/pay.ts', 'payInApp', 'alipay', 'out_trade_no=1')).toBe(outcome)
  expect(calls).toContainEqual(['Alipay.pay', { order: 'out_trade_no=1' }])
})

// Each row names the silent method, the file and function that call it, the values passed and the
// outcome. A payment left open is unknown, a login brings nothing, and a share counts as done.
test.each([
  ['Alipay.pay', 'pay.ts', 'payInApp', ['alipay', 'out_trade_no=1'], 'unknown'],
  ['CapacitorWechat.auth', 'wechat.ts', 'askWechat', [], undefined],
  ['CapacitorWechat.share', 'share.ts', 'share', [{ title: 'a', link: 'b' }], true],
])('who comes back from %s without an answer is not kept waiting', async (...row) => {
  const [method, file, name, values, outcome] = row
  const { run, emit, asked } = await openPhone({
    ...wechat,
    ...installed,
    [method]: () => never,
    'App.x': () => {},
  })
  const answer = run(`platform/phone/${file}`, name, ...values)
  // Resuming before the plugin was called would not be a return from it, so the event waits for
  // the call.
  await asked(method)
  await emit('App.resume')
  // The plugin never answers, so only the resume can have ended this wait.
  expect(await answer).toBe(outcome)
})

/** The files' functions with what the phone answers, what they make of it and what they ask for. */
test.each<{ call: string; answers: Answers; result?: unknown; asks?: object }>([
  {
    call: `album.saveToAlbum(new Blob(['x'], { type: 'image/png' }))`,
    answers: {
      'Media.getAlbumsPath': () => ({ path: '/media' }),
      'Media.createAlbum': refused('Album already exists'),
      'Media.savePhoto': () => ({}),
    },
    result: '已保存至手机相册',
    asks: { path: 'data:image/png;base64,eA==', albumIdentifier: '/media/Velmora' },
  },
  {
    call: `files.handOnFile(new Blob(['x']), 'a/b.pdf')`,
    answers: {
      'Filesystem.writeFile': () => ({ uri: 'file:///cache/a_b.pdf' }),
      'Share.share': refused('Share canceled'),
    },
    result: true,
    asks: { files: ['file:///cache/a_b.pdf'] },
  },
  {
    call: `position.position('wgs84')`,
    answers: {
      'Geolocation.requestPermissions': () => ({ coarseLocation: 'granted' }),
      'Geolocation.getCurrentPosition': ({ enableHighAccuracy }: Options) =>
        enableHighAccuracy ? never : { coords: { longitude: 113, latitude: 28 } },
    },
    result: { lon: 113, lat: 28 },
  },
  {
    call: 'locationOn.locationOn()',
    answers: { 'Geolocation.checkPermissions': refused('Location services are not enabled') },
    result: false,
  },
  {
    call: `permission.permission('CAMERA')`,
    answers: { 'Phone.permission': () => ({ answer: -1 }) },
    result: -1,
    asks: { name: 'CAMERA' },
  },
  {
    call: 'contacts.pickContact()',
    answers: { 'Phone.pickContact': () => ({}) },
    result: undefined,
  },
  {
    call: 'contacts.pickContact()',
    answers: { 'Phone.pickContact': () => ({ contact: { phone: '+86 138-0013\u00a08000' } }) },
    result: { name: '', phone: '+8613800138000' },
  },
  {
    call: `privateFiles.readPrivate('new.json')`,
    answers: { 'Filesystem.readFile': refused('File does not exist') },
    result: undefined,
  },
  {
    call: `receiptPlugin.receiptPlugin.sendPrintCommand(new Uint8Array([27, 64]))`,
    answers: { 'ReceiptPrinter.print': () => ({}) },
    result: {},
    asks: { commands: 'G0A=' },
  },
  {
    call: `upgrade.downloadApp('https://other.example/velmora.apk').catch(({ message }) => message)`,
    answers: { 'Filesystem.downloadFile': () => ({ path: 'x' }) },
    result: 'fail',
  },
  {
    call: `share.share({ title: 'a', link: 'b', picture: 'https://pictures.example/gone' })`,
    answers: {
      ...wechat,
      ...installed,
      'CapacitorWechat.share': ({ thumbUrl }: Options) =>
        thumbUrl ? refused('Unable to load media content')() : {},
    },
    result: true,
    asks: expect.not.objectContaining({ thumbUrl: expect.anything() }),
  },
  {
    call: `wechat.askWechat()`,
    answers: { ...wechat, 'CapacitorWechat.auth': () => ({ code: 'c', state: 'not ours' }) },
    result: undefined,
  },
])('$call', async ({ call, answers, result, asks }) => {
  const { evaluate, calls } = await openPhone(answers)
  // The word before the first dot serves as both file name and variable: album.saveToAlbum(...)
  // imports album.ts under the name album. A call such as
  // receiptPlugin.receiptPlugin.sendPrintCommand(...) then picks an export of that file.
  const [file] = call.split('.')
  // The call is text because it runs in the page, where Blobs and typed arrays can be made
  // directly; only its result has to cross back.
  expect(
    await evaluate(`import('/src/platform/phone/${file}.ts').then(${file} => ${call})`),
  ).toEqual(result)
  // The last request is the one compared, so cases with several steps are judged by their final
  // one. Sharing a picture that cannot be loaded must end in a second request without it. Bytes
  // travel as base64: 27 and 64 arrive as G0A=.
  if (asks) expect(calls.at(-1)![1]).toMatchObject(asks)
})

test('permissions that are wanted at once are asked for one after the other, and each once', async () => {
  const asked: unknown[] = []
  let busy = false
  const { evaluate } = await openPhone({
    // The answer takes 100 milliseconds, and a question asked meanwhile is refused, so asking in
    // parallel would make the whole call fail.
    async 'Phone.permission'({ name }) {
      if (busy) throw new Error('another question is open')
      busy = true
      asked.push(name)
      await new Promise(resolve => setTimeout(resolve, 100))
      busy = false
      return { answer: 1 }
    },
  })
  const answers = evaluate(`import('/src/platform/phone/permission.ts').then(({ permission }) =>
    Promise.all(['CAMERA', 'CAMERA', 'RECORD_AUDIO'].map(permission)))`)
  // Three wishes get three answers, though the phone is asked twice: the second CAMERA shares the
  // answer of the first.
  expect(await answers).toEqual([1, 1, 1])
  expect(asked).toEqual(['CAMERA', 'RECORD_AUDIO'])
})

test('a label printer nearby is found, connected and written to', async () => {
  const device = { deviceId: 'd-1', name: 'Printer' }
  const uuid = '0000ff02-0000-1000-8000-00805f9b34fb'
  // The characteristic is marked as writable, which is what a printer needs to offer before data
  // can be sent to it.
  const services = [{ uuid, characteristics: [{ uuid, properties: { write: true } }] }]
  const { evaluate, emit, calls, asked } = await openPhone({
    'BluetoothLe.initialize': () => ({}),
    'BluetoothLe.isEnabled': () => ({ value: true }),
    'BluetoothLe.requestLEScan': () => ({}),
    'BluetoothLe.getDevices': () => ({ devices: [device] }),
    'BluetoothLe.connect': () => ({}),
    'BluetoothLe.getServices': () => ({ services }),
    'BluetoothLe.write': () => ({}),
  })
  // The printer object is kept on the window, because its functions cannot be handed to the test
  // and the later connect needs the same object.
  const found = evaluate(`import('/src/platform/phone/ble.ts').then(async ({ ble }) => {
    window.printer = await ble()
    return new Promise(found => printer.discover(found, new AbortController().signal))
  })`)
  // A device reported before the scan has begun would not be a find of this scan.
  await asked('BluetoothLe.requestLEScan')
  await emit('BluetoothLe.onScanResult', { device })
  expect(await found).toEqual(device)
  // Connecting resolves to a function that writes to the device, so the bytes go out through the
  // connection just made.
  await evaluate(`printer.connect('d-1').then(write => write(new Uint8Array([1, 255])))`)
  expect(calls.at(-1)).toMatchObject(['BluetoothLe.write', { service: uuid, characteristic: uuid }])
})

test('a handheld hands its codes to the app, without the line end that some add', async () => {
  const { evaluate, emit } = await openPhone({ 'Handheld.start': () => ({}) })
  // The listener is set before the scanner starts, so that no code can arrive without one.
  const code =
    evaluate(`import('/src/platform/hardwareCodes.ts').then(({ hardwareCodes, startScanner }) =>
    new Promise(hit => { hardwareCodes(hit); startScanner() }))`)
  // The digits end in a carriage return and a line feed here; a code passed on with them would not
  // match the plain one.
  await emit('Handheld.code', { code: '6901234567892\r\n' })
  expect(await code).toBe('6901234567892')
})

test('a service call leaves by the phone, and one that gets no answer ends in time', async () => {
  // The address picks the behaviour: whatever ends in slow never gets a reply, the rest get a JSON
  // answer at once.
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
  // The phone stays silent, so the rejection has to come from the caller's own limit of 500
  // milliseconds.
  await expect(call('slow')).rejects.toThrow('no answer in time')
  // The fast call was awaited first, so it is the first one recorded.
  expect(calls[0]![1]).toMatchObject({ method: 'POST', url: 'https://services/fast' })
})

test('a socket brings its login as a header, and its frames arrive', async () => {
  const { evaluate, emit, calls, asked } = await openPhone({ 'Sockets.open': () => ({}) })
  const heard =
    evaluate(`import('/src/common/websocket.ts').then(({ SocketClient }) => new Promise(hear => {
    const wscallback = ({ data }) => hear(data)
    new SocketClient({ wsurl: 'wss://services/1', wstoken: 'token', wscallback }).connectSocket()
  }))`)
  await asked('Sockets.open')
  // The app picks the id when it opens the socket, and the frame sent below must carry the same
  // one to find its way to this client.
  const [, { id, authorization }] = calls[0]!
  expect(authorization).toBe('token')
  await emit('Sockets.socket', { id, type: 'message', text: '{"type":2005}' })
  // The callback gets the frame as the text it was, not as a parsed object.
  expect(await heard).toBe('{"type":2005}')
})

/**
 * The question for permission stays open for good here, so anything that waited for its answer
 * would hang.
 */
const push: Answers = {
  'JPush.startJPush': () => ({}),
  'JPush.getRegistrationID': () => ({ registrationId: 'cid-1' }),
  'JPush.setAlias': () => ({}),
  'JPush.deleteAlias': () => ({}),
  'Phone.makeChannel': () => ({}),
  'Phone.permission': () => never,
}

test('notices bring the record of the platform; the id does not wait for leave to show them', async () => {
  const { evaluate, emit, calls, asked } = await openPhone(push)
  // The alias is set before registering and cleared after it. The callback stores the notice on
  // the window, where a later step of the test can read it.
  const id = await evaluate(`import('/src/platform/phone/push.ts').then(async push => {
    push.addressNotices('VM1')
    const id = await push.registerPush(notice => { window.heard = notice })
    push.addressNotices()
    return id
  })`)
  expect(id).toBe('cid-1')
  // Clearing the alias is not awaited in the page, so the record may be incomplete until this call
  // has come in.
  await asked('JPush.deleteAlias')
  const names = calls.map(([name]) => name).filter(name => /Registration|Alias/.test(name))
  // Although the alias was given first, it reaches the phone after the registration id is known,
  // and its removal comes last.
  expect(names).toEqual(['JPush.getRegistrationID', 'JPush.setAlias', 'JPush.deleteAlias'])
  expect(calls.filter(([name]) => name === 'Phone.makeChannel')).toHaveLength(2)
  await emit('JPush.notificationOpened', { rawData: { extra: { payload: '{"type":1}' } } })
  // The payload is JSON text inside the raw notice and reaches the app parsed, with the kind of
  // event beside it.
  expect(await evaluate('heard')).toEqual({ type: 'click', data: { payload: { type: 1 } } })
})

test('the app starts, and its last page is left by the way back', async () => {
  const { page, emit, asked } = await openPhone({ 'App.minimizeApp': () => ({}) }, '')
  // Waiting for a usable button shows that the app is up and its home page is on top; the long
  // limit leaves time for loading all of it.
  await page.locator('.industries button:not([inert] *)').first().waitFor({ timeout: 40_000 })
  await emit('App.backButton', { canGoBack: false })
  // With nothing left to go back to, the app asks the phone to put it into the background.
  await asked('App.minimizeApp')
})

test('a tapped notice that starts the app leads to its order, and the way back home', async () => {
  const permission = { 'Phone.permission': () => ({ answer: 1 }) }
  // The later entry wins, so permission is granted here in place of the question that stays open.
  const { page, emit } = await openPhone({ ...push, ...permission }, '')
  const payload = JSON.stringify({ type: 1, data: { orderId: 7 } })
  // The order is wrapped twice, as JSON text inside JSON text, and has to be unpacked in both
  // steps to find orderId 7.
  await emit('Phone.notice', { extras: JSON.stringify({ payload }) })
  await expect.poll(() => page.url()).toContain('verificationDetail?orderId=7')
  // The notice opened the order straight away, yet home must lie beneath it, or going back would
  // leave the app.
  await page.goBack()
  await expect.poll(() => page.url()).toMatch(/#\/$/)
})

test('a newer version is offered at the start, once', async () => {
  const { page, evaluate } = await openPhone({})
  const reply = { code: 200, data: { version: '8.1.1000' } }
  await page.route('**/vlm-ecology-member/getversion*', route => route.fulfill({ json: reply }))
  // The same reply stands ready under both addresses, as Capacitor can send web requests through
  // an interceptor path of its own.
  await page.route('**/_capacitor_http_interceptor_*', route => route.fulfill({ json: reply }))
  // Two starts are played in one page, so what the module remembers from the first reaches the
  // second. Each round waits for a question or for the end of the look; without the second
  // condition, a round that offers nothing would wait forever. Answering null closes the offer,
  // and only then can the look finish.
  const offered = await evaluate(`(async () => {
    const { lookForUpdate } = await import('/src/common/newVersion.ts')
    const { feedback } = await import('/src/common/feedback.ts')
    const offers = []
    for (const start of [1, 2]) {
      let over = false
      const look = lookForUpdate().then(() => { over = true })
      while (!feedback.question && !over) await new Promise(resolve => setTimeout(resolve, 50))
      offers.push(feedback.question?.title)
      feedback.question?.answer(null)
      await look
    }
    return offers
  })()`)
  // The second start brings no question, although the first offer was not taken up and the version
  // is still newer.
  expect(offered).toEqual(['当前有新版本可以更新', undefined])
})
