export interface FoundDevice {
  name: string
  deviceId: string
}

/** Hands a connected device at most 20 bytes; rejects when it did not take them. */
export type Write = (slice: Uint8Array<ArrayBuffer>) => Promise<void>

/** Bluetooth LE, as far as printers need it. */
export interface Ble {
  /** What to do instead where there is no Bluetooth at all. */
  lacking?: string
  /** Ends every connection. */
  reset(): Promise<void>
  /** Reports devices nearby until the signal; rejects while Bluetooth is off. */
  discover(found: (device: FoundDevice) => void, end: AbortSignal): Promise<void>
  /** Rejects when the device does not answer or has nothing to write to. */
  connect(deviceId: string): Promise<Write>
}

/** The development build has a simulated printer; for a real one, preview a build. */
export async function ble(): Promise<Ble> {
  if (import.meta.env.DEV) return (await import('./simulatedPrinter')).simulatedBle
  return (await import('./webBluetooth')).webBluetooth
}
