/// <reference types="capacitor-plugin-jpush" />
import process from 'node:process'
import type { CapacitorConfig } from '@capacitor/cli'

/** The push service would write what it does into every phone's log; the types lack this setting. */
const quiet = { debugMode: false }

/** How the packaged apps host the web build; the settings of the build stand in the README. */
const config: CapacitorConfig = {
  appId: 'com.velmora.app',
  appName: 'Velmora',
  webDir: 'dist',
  plugins: {
    // The services need not admit the address that the app's pages have on the phone.
    CapacitorHttp: { enabled: true },
    SystemBars: { style: 'LIGHT' },
    JPush: { appKey: process.env.VITE_PUSH_APP_KEY ?? '', channel: 'velmora', ...quiet },
  },
}
export default config
