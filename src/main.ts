import { startApp } from './app/start'

if (import.meta.env.DEV) await (await import('./development')).prepare()
startApp().mount('#app')
