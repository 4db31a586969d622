import { createApp } from 'vue'
import { afterPaint } from '@/common/afterPaint'
import * as config from '@/common/config'
import { openFirst } from '@/common/navigation'
import { awaitLogin, CallError, tell, tellBelow } from '@/common/requests'
import { tabBar } from '@/common/tabBar'
import textJiage from '@/components/text-jiage.vue'
import '@/theme.css'
import App from './App.vue'
import { fetchNames } from './screens'
import { signIn } from './signIn'

/** Its code follows the first drawing. */
const application = async () => (await import('./application')).application

/** What templates may read without an import. */
const onEveryScreen = {
  baseUrl: config.baseUrl,
  baseUrl_pc: config.baseUrl_pc,
  zhifu: config.zhifu,
  baseImgUrl: config.baseImgUrl,
  baseImgUrl2: config.baseImgUrl2,
  baseImgUrl3: config.baseImgUrl3,
  baseScImgUrl: config.baseScImgUrl,
  sid: config.sid,
  url_2: config.url_2,
  version: config.version,
  xiazaidizhi: config.xiazaidizhi,
  xitong: config.xitong,
  baseUrl_2: config.baseUrl_2,
  websocket1: config.websocket1,
  websocket2: config.websocket2,
  systemVersion: config.systemVersion,
  dazheUrl: config.dazheUrl,
  dachewebsocket: config.dachewebsocket,
  sendliaotian: async (frame: string) => (await application()).sendliaotian(frame),
  connectliaotian: async () => (await application()).connectliaotian(),
  connectall: async () => (await application()).connectall(),
  connectdache: async (order: string) => (await application()).connectdache(order),
  closedache: async () => (await application()).closedache(),
}

declare module 'vue' {
  interface ComponentCustomProperties extends OnEveryScreen {}
  interface GlobalComponents {
    'text-jiage': typeof textJiage
  }
}
type OnEveryScreen = typeof onEveryScreen

/** Templates have it where a field has a name of its own (tools/vite/named.ts). */
const nameField = (row: HTMLElement, { value }: { value: string }) =>
  row.querySelector('input, textarea')?.setAttribute('aria-label', value)

// A call that has failed and that nobody has caught is told here. Of the app's own faults browsers write themselves.
addEventListener('unhandledrejection', event => {
  if (!(event.reason instanceof CallError)) return
  event.preventDefault()
  // Nobody waits for it: it follows from something else.
  tellBelow(event.reason)
})

export function startApp() {
  openFirst()
  const app = createApp(App)
  Object.assign(app.config.globalProperties, onEveryScreen)
  app.config.errorHandler = problem => tell(problem)
  app.component('text-jiage', textJiage).directive('named', nameField)
  const login = awaitLogin(signIn)
  afterPaint(() => {
    tabBar.icons = true
    login()
    setTimeout(fetchNames, 2000)
  })
  return app
}
