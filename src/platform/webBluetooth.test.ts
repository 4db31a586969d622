/*
 * Drives `webBluetooth` against fake devices, built from plain objects with the few members that
 * it uses. The module keeps the devices it has met in a map that outlives each test, so later
 * tests start with what earlier ones left there. The `Once` mocks cover a single call, after which
 * the defaults apply again.
 */
import { afterAll, expect, test, vi } from 'vitest'

const characteristic = (name: string, write: boolean) => ({
  properties: { write },
  writeValueWithResponse: vi.fn(async () => name),
})
const notify = characteristic('notify', false)
const first = characteristic('first', true)
const service = (...offered: object[]) => ({ getCharacteristics: async () => offered })

function printer(id: string, ...services: object[]) {
  const gatt = {
    connect: async () => gatt,
    disconnect: vi.fn(),
    getPrimaryServices: async () => services,
  }
  return { id, name: `打印机 ${id}`, gatt }
}
const bluetooth = {
  getAvailability: vi.fn(async () => true),
  requestDevice: vi.fn(),
  getDevices: async () => [printer('earlier', service(first)), printer('headset', service(notify))],
}
vi.stubGlobal('navigator', { ...navigator, bluetooth })
/**
 * The module reads `navigator.bluetooth` once, while loading, so it has to be imported after the
 * stub is in place; a static import would run before it.
 */
const { webBluetooth } = await import('./webBluetooth')
afterAll(() => void vi.unstubAllGlobals())

const { signal } = new AbortController()

test('what the user picks in the browser is found, and written to', async () => {
  // The search runs across services in order and takes the first characteristic with `write`: it
  // passes over notify and stops at first, before second.
  const picked = printer('1', service(notify), service(first, characteristic('second', true)))
  bluetooth.requestDevice.mockResolvedValueOnce(picked)
  const found = vi.fn()
  await webBluetooth.discover(found, signal)
  expect(found).toHaveBeenCalledWith({ name: '打印机 1', deviceId: '1' })

  const write = await webBluetooth.connect('1')
  await write(new Uint8Array([1, 2]))
  expect(first.writeValueWithResponse).toHaveBeenCalledWith(new Uint8Array([1, 2]))
  await webBluetooth.reset()
  expect(picked.gatt.disconnect).toHaveBeenCalled()
})

test('a user who picks nothing has found nothing; Bluetooth that is off is a failure', async () => {
  const found = vi.fn()
  bluetooth.requestDevice.mockRejectedValueOnce(new DOMException('', 'NotFoundError'))
  await webBluetooth.discover(found, signal)
  expect(found).not.toHaveBeenCalled()
  bluetooth.getAvailability.mockResolvedValueOnce(false)
  await expect(webBluetooth.discover(found, signal)).rejects.toThrow()
})

test('printers of earlier runs connect again; what takes no data does not', async () => {
  // Not in the map yet, so `connect` first fetches the browser's known devices, which keeps the
  // headset as well.
  expect(await webBluetooth.connect('earlier')).toBeTypeOf('function')
  await expect(webBluetooth.connect('headset')).rejects.toThrow()
  await expect(webBluetooth.connect('unknown')).rejects.toThrow()
})
