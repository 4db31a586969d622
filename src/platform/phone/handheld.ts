/*
 * Starts the handheld's scanner on Android and passes on its codes until the returned function is
 * called.
 */
import { xitong } from '@/common/config'
import { handheld } from './ownPlugins'

export function startScanner() {
  if (xitong !== 'Android') return
  handheld.start().catch(problem => console.error('Error sending broadcast:', problem))
}

export function sentCodes(read: (code: string) => void) {
  const listener = handheld.addListener('code', ({ code }) => read(code))
  // The handle arrives later, so its removal waits for it.
  return () => {
    listener.then(heard => heard.remove())
  }
}
