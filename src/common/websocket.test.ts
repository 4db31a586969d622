/*
 * Drives `SocketClient` against a server that the tests play, on a fake clock, so that pauses of
 * minutes pass at once. The global WebSocket is replaced by a class that enters every new socket
 * in `sockets`; a test then accepts the last one, ends it or leaves it hanging. The length of that
 * list shows how often the client has connected. List and clock start afresh before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { SocketClient } from './websocket'

/** A browser's socket whose server the test plays. */
class Socket {
  /**
   * The client compares `readyState` with these constants of the global WebSocket, so this class
   * has to carry them.
   */
  static OPEN = 1
  static CLOSING = 2
  readyState = 0
  sent: string[] = []
  onopen?: () => void
  onclose?: () => void
  onmessage?: (frame: { data: string }) => void
  constructor(readonly address: string) {
    sockets.push(this)
  }
  send(text: string) {
    this.sent.push(text)
  }
  /**
   * The closing stays unfinished until a test calls `end`, as with a server that is slow to
   * answer.
   */
  close() {
    this.readyState = Socket.CLOSING
  }
  accept() {
    this.readyState = Socket.OPEN
    this.onopen?.()
  }
  end() {
    this.readyState = 3
    this.onclose?.()
  }
}

let sockets: Socket[]
const last = () => sockets.at(-1)!

beforeEach(() => {
  sockets = []
  vi.useFakeTimers()
  vi.stubGlobal('WebSocket', Socket)
  vi.spyOn(console, 'log').mockImplementation(() => {})
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

function connected(options = {}) {
  const heard: string[] = []
  const client = new SocketClient({
    wsurl: 'wss://velmora.example/websocket/token',
    wstoken: 'token',
    wscallback: ({ data }) => heard.push(data),
    ...options,
  })
  client.connectSocket()
  sockets[0]?.accept()
  return { client, heard }
}

test('an open socket hears frames and sends its heartbeat', async () => {
  const { client, heard } = connected()
  last().onmessage?.({ data: '{"type":2005}' })
  expect(heard).toEqual(['{"type":2005}'])

  await client.sendSocketMessage('hello')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(last().sent).toEqual(['hello', '{"type":1000}', '{"type":1000}'])
})

test('a lost connection comes back however often it is lost', async () => {
  connected()
  // Each accept sets the count of reconnects back to 0, so 5 seconds are enough every time: the
  // first socket and 7 more make 8.
  for (let loss = 0; loss < 7; loss++) {
    last().end()
    await vi.advanceTimersByTimeAsync(5000)
    last().accept()
  }
  expect(sockets).toHaveLength(8)
})

test('a service that is away is asked less and less often, and at once when somebody wakes it', async () => {
  const { client } = connected()
  // The sockets opened in this loop are not accepted, so the pause doubles from 5 seconds up to 40
  // and then stops at 60 instead of 80.
  const pauses: number[] = []
  for (let loss = 0; loss < 6; loss++) {
    last().end()
    const [count, from] = [sockets.length, Date.now()]
    while (sockets.length === count) await vi.advanceTimersByTimeAsync(1000)
    pauses.push((Date.now() - from) / 1000)
  }
  expect(pauses).toEqual([5, 10, 20, 40, 60, 60])

  last().end()
  client.wake()
  last().accept()
  client.wake()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(sockets).toHaveLength(8)
})

test('a socket that hangs while closing is replaced once', async () => {
  const { client } = connected({ wshearttime: 2000 })
  const hanging = last()
  hanging.readyState = Socket.CLOSING
  // The heartbeat at 2 seconds fails and plans a reconnect for 5 seconds later; those at 4 and 6
  // find it pending and add none.
  await vi.advanceTimersByTimeAsync(7000)
  expect(sockets).toHaveLength(2)

  last().accept()
  // The late close of the old socket must not stop the heartbeat of the new one: 10 seconds at 2
  // each give 5 texts.
  hanging.end()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(sockets).toHaveLength(2)
  expect(last().sent).toHaveLength(5)
  await expect(client.sendSocketMessage('still here')).resolves.toBeUndefined()
})

test('a client that was closed stays closed', async () => {
  const { client } = connected()
  client.closeSocket()
  last().end()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(sockets).toHaveLength(1)
  expect(last().sent).toEqual([])
  await expect(client.sendSocketMessage('hello')).rejects.toThrow()
})

test('closing cancels a reconnect that is pending', async () => {
  const { client } = connected()
  last().end()
  client.closeSocket()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(sockets).toHaveLength(1)
})

test('nothing is opened without a login', async () => {
  const { client } = connected({ wstoken: '' })
  expect(sockets).toEqual([])
  await expect(client.sendSocketMessage('hello')).rejects.toThrow()
  client.closeSocket()
})
