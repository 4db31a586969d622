/*
 * Importing this mounts PrintedLabels in an aside of its own, beside exporting the simulated
 * printer.
 */
import { createApp } from 'vue'
import PrintedLabels from './PrintedLabels.vue'

createApp(PrintedLabels).mount(document.body.appendChild(document.createElement('aside')))

export { device, simulatedBle } from './device'
export { unreadable } from './tspl'
