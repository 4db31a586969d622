import { App } from '@capacitor/app'

/** The way back closes what is open, then page after page; the last one only leaves the screen. */
export function followSystem() {
  App.addListener('backButton', ({ canGoBack }) => {
    if (canGoBack) history.back()
    else App.minimizeApp()
  })
}
