import { startApp } from './app/start'

const start = () => startApp().mount('#app')

if (import.meta.env.DEV) import('./development').then(({ prepare }) => prepare()).then(start)
else start()
