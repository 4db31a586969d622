import { BleClient } from '@capacitor-community/bluetooth-le'
import type { Ble } from '../ble'

const PATIENCE = { timeout: 10_000 }
const connected = new Set<string>()

let started: Promise<void> | undefined
/** Once only: on iPhones a further start ends the connections and the search of the one before. */
function start() {
  // The position is no matter of printers: Android need not ask for it.
  started ??= BleClient.initialize({ androidNeverForLocation: true }).catch(problem => {
    started = undefined
    throw problem
  })
  return started
}

const phoneBle: Ble = {
  async reset() {
    for (const device of connected) await BleClient.disconnect(device).catch(() => {})
    connected.clear()
  },

  async discover(found, end) {
    await start()
    if (!(await BleClient.isEnabled())) throw new Error('Bluetooth is off')
    if (end.aborted) return
    await BleClient.requestLEScan({}, ({ device }) =>
      found({ name: device.name ?? '', deviceId: device.deviceId }),
    )
    const stop = () => BleClient.stopLEScan().catch(() => {})
    if (end.aborted) await stop()
    else end.addEventListener('abort', stop, { once: true })
  },

  async connect(device) {
    await start()
    // An iPhone connects to a device of an earlier run only once it was looked up.
    await BleClient.getDevices([device])
    await BleClient.connect(device, () => connected.delete(device), PATIENCE)
    connected.add(device)
    const services = await BleClient.getServices(device)
    const [place] = services.flatMap(({ uuid, characteristics }) =>
      characteristics
        .filter(({ properties }) => properties.write)
        .map(found => [uuid, found.uuid] as const),
    )
    if (!place) throw new Error('the device takes no data')
    return slice =>
      BleClient.write(
        device,
        ...place,
        new DataView(slice.buffer, slice.byteOffset, slice.byteLength),
        PATIENCE,
      )
  },
}

export const ble = async () => phoneBle
