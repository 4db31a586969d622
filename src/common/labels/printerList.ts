import { ref } from 'vue'

/** The list of the printers nearby is open; DeviceHost shows it. */
export const printerList = ref(false)
