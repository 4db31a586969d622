import { HomePage } from '@/fields/home'
import { followKeys } from './app/keysAndKeyboard'
import { keepScreen } from './app/screens'
import { startApp } from './app/start'
import { tabPages } from './common/navigation'

// Nearly everybody starts there, so its code comes with the app's own.
keepScreen(tabPages[0]!, HomePage)

followKeys()
const start = () => startApp().mount('#app')

if (import.meta.env.DEV) import('./development').then(({ prepare }) => prepare()).then(start)
else start()
