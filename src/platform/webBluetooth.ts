import type { Ble } from './ble'

// The type library does not know Web Bluetooth.
interface Bluetooth {
  getAvailability(): Promise<boolean>
  requestDevice(wanted: object): Promise<Device>
  getDevices?(): Promise<Device[]>
}
interface Device {
  id: string
  name?: string
  gatt: Server
}
interface Server {
  connect(): Promise<Server>
  disconnect(): void
  getPrimaryServices(): Promise<{ getCharacteristics(): Promise<Characteristic[]> }[]>
}
interface Characteristic {
  properties: { write: boolean }
  writeValueWithResponse(value: Uint8Array<ArrayBuffer>): Promise<void>
}

const { bluetooth } = navigator as Navigator & { bluetooth?: Bluetooth }

/** A browser opens only services that were named when the user chose the device. */
const PRINTER_SERVICES = [
  0x18f0,
  0xff00,
  0xffe0,
  0xfff0,
  '49535343-fe7d-4ae5-8fa9-9fafd205e455',
  'e7810a71-73ae-499d-8c15-faa9aef0c3f2',
]
const PATIENCE = 10_000

/** What the user has chosen in this run, or in earlier ones. */
const devices = new Map<string, Device>()
const keep = (device: Device) => devices.set(device.id, device)

export const webBluetooth: Ble = {
  // Safari has none, whatever is switched on.
  lacking: bluetooth ? undefined : '这个浏览器不能连接打印机，请在手机App里打印标签',

  async reset() {
    for (const { gatt } of devices.values()) gatt.disconnect()
  },

  /** The browser shows a list of its own: what the user picks there is the one device found. */
  async discover(found) {
    if (!(await bluetooth?.getAvailability())) throw new Error('Bluetooth is off')
    const device = await bluetooth!
      .requestDevice({ acceptAllDevices: true, optionalServices: PRINTER_SERVICES })
      .catch(nothingPicked)
    if (!device) return
    keep(device)
    found({ name: device.name ?? '', deviceId: device.id })
  },

  async connect(deviceId) {
    if (!devices.has(deviceId)) for (const device of await bluetooth!.getDevices!()) keep(device)
    const { gatt } = devices.get(deviceId)!
    const limit = setTimeout(() => gatt.disconnect(), PATIENCE)
    try {
      const services = await (await gatt.connect()).getPrimaryServices()
      const offered = await Promise.all(
        services.map(service => service.getCharacteristics().catch(() => [])),
      )
      const writable = offered.flat().find(({ properties }) => properties.write)
      if (!writable) throw new Error('the device takes no data')
      return slice => writable.writeValueWithResponse(slice)
    } finally {
      clearTimeout(limit)
    }
  },
}

function nothingPicked(problem: Error) {
  if (problem.name !== 'NotFoundError') throw problem
}
