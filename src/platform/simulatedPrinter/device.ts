import { reactive } from 'vue'
import type { Ble } from '../ble'
import { type PrintedLabel, tsplReader } from './tspl'

/** A label printer without a printer: it takes what a real one would, and can be made to fail. */
export const device = reactive({
  connected: false,
  /** Newest last. */
  labels: [] as PrintedLabel[],
  /** How many of the next writes get lost. */
  dropping: 0,
  /** Switched off, or out of reach. */
  gone: false,
  /** Reported twice by the search for devices. */
  twice: false,
})

const PRINTER = { name: '模拟标签打印机', deviceId: 'simulated-printer' }
const OTHERS = [
  { name: '', deviceId: 'simulated-headset' },
  { name: '未知设备', deviceId: 'simulated-unknown' },
]

export const simulatedBle: Ble = {
  async reset() {
    device.connected = false
  },

  async discover(found) {
    const printers = device.gone ? [] : device.twice ? [PRINTER, PRINTER] : [PRINTER]
    for (const each of [...OTHERS, ...printers]) found({ ...each })
  },

  async connect() {
    if (device.gone) throw new Error('nothing answers')
    device.connected = true
    // What an earlier connection has left half-sent is forgotten.
    const read = tsplReader(label => device.labels.push(label))
    return async slice => {
      if (device.gone) device.connected = false
      if (!device.connected || slice.length > 20) throw new Error('nothing taken')
      if (device.dropping) {
        device.dropping--
        throw new Error('the write got lost')
      }
      read(slice)
    }
  },
}
