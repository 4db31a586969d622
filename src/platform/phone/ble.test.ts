/*
 * Runs the printer code against a fake Bluetooth client that reaches a device only if it was found
 * or looked up since the last start. The one test connects to a printer that no search has found,
 * then searches, then writes.
 */
import { expect, test, vi } from 'vitest'

/** As on an iPhone: each start forgets the devices, and only those found or looked up since can be reached. */
const known = new Set<string>()
const printer = { uuid: 'ff00', characteristics: [{ uuid: 'ff02', properties: { write: true } }] }
const client = {
  initialize: vi.fn(async () => known.clear()),
  isEnabled: async () => true,
  requestLEScan: async (_: object, found: (one: object) => void) => {
    known.add('near')
    found({ device: { deviceId: 'near' } })
  },
  stopLEScan: async () => {},
  getDevices: async ([id]: string[]) => known.add(id!),
  connect: async (id: string) => {
    if (!known.has(id)) throw new Error('Device not found.')
  },
  getServices: async () => [printer],
  write: vi.fn(async () => {}),
}
vi.mock('@capacitor-community/bluetooth-le', () => ({ BleClient: client }))

test('the printer of an earlier run connects again, and a search leaves its connection alone', async () => {
  // Loaded only now, since the mock hands out `client`, which must have its value by then.
  const { ble } = await import('./ble')
  const { connect, discover } = await ble()
  const write = await connect('earlier')
  await discover(() => {}, new AbortController().signal)
  // A second initialize during the search would have emptied the set.
  expect(known).toContain('earlier')
  await write(new Uint8Array([1, 2]))
  // The device, its service and the first characteristic that can be written.
  const place = ['earlier', 'ff00', 'ff02']
  expect(client.write).toHaveBeenCalledWith(...place, expect.any(DataView), expect.anything())
})
