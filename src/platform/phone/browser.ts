/*
 * Opens a link through the system; a rejected launch answers false too.
 */
import { AppLauncher } from '@capacitor/app-launcher'

export const openBrowser = (url: string) =>
  AppLauncher.openUrl({ url }).then(
    ({ completed }) => completed,
    () => false,
  )
