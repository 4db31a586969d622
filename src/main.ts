/*
 * Starts the app: the first visitor is greeted, a first page found on `globalThis` is waited for,
 * then the app is mounted. In development `prepare` has to end before any of this.
 */
import { type FirstPage, HomePage } from '@/fields/home'
import { keepScreen } from './app/screens'
import { greetFirstVisitor } from './app/signIn'
import { startApp } from './app/start'
import { afterPaint } from './common/afterPaint'
import { tabPages } from './common/navigation'
import { soon } from './components/soon'
import { followSystem } from './platform/system'

// Nearly everybody starts there, so its code comes with the app's own.
keepScreen(tabPages[0]!, HomePage)

followSystem()
soon(() => import('./app/keysAndKeyboard')).then(({ followKeys }) => followKeys())
async function start() {
  await greetFirstVisitor()
  const { firstPage } = globalThis as { firstPage?: FirstPage }
  // Without a first page this waits for nothing.
  await firstPage?.seen
  // Before the app, which may fail.
  if (firstPage) afterPaint(firstPage.leave)
  startApp().mount('#app')
}

/**
 * Runs five seconds after the start and again whenever the connection returns; failures are only
 * logged.
 */
const goOn = () =>
  import('@/fields/ordering/orders/goOn').then(one => one.goOn()).catch(console.warn)
setTimeout(goOn, 5000)
addEventListener('online', goOn)

if (import.meta.env.DEV) import('./development').then(({ prepare }) => prepare()).then(start)
else start()
