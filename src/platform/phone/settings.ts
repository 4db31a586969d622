import { AndroidSettings, IOSSettings, NativeSettings } from 'capacitor-native-settings'

const pages = {
  app: AndroidSettings.ApplicationDetails,
  wifi: AndroidSettings.Wifi,
  location: AndroidSettings.Location,
}

/** iPhones open none but the app's own page. */
export function openSettings(page: keyof typeof pages) {
  NativeSettings.open({ optionAndroid: pages[page], optionIOS: IOSSettings.App }).catch(
    console.warn,
  )
}
