/*
 * Turns speech into text with the phone's recogniser, keeping the latest text in `heard`. The
 * first call of `over` settles the outcome, be it for a stop, a missing recogniser, a refused
 * microphone or an error; later calls change nothing. Once settled, both listeners are removed.
 */
import { SpeechRecognition } from '@capgo/capacitor-speech-recognition'
import type { Heard } from '../listen'

/** Whether this phone has a recogniser shows when it is used; many have none. */
export const canListen = () => true

export function listen(hear: (text: string) => void) {
  let heard = ''
  // Has its value before the listeners exist, since a promise runs its function at once.
  let over: (text: string, problem?: string) => void
  const outcome = new Promise<Heard>(resolve => {
    over = (text, problem) => resolve({ text, problem })
  })
  const listeners = [
    SpeechRecognition.addListener('partialResults', ({ accumulatedText, matches }) => {
      // An update without any text keeps what was heard before.
      heard = accumulatedText || matches?.[0] || heard
      hear(heard)
    }),
    SpeechRecognition.addListener('listeningState', ({ status }) => {
      if (status === 'stopped') over(heard)
    }),
  ]
  async function begin() {
    const { available } = await SpeechRecognition.available()
    if (!available) return over('', '这部手机不支持语音输入')
    const { speechRecognition } = await SpeechRecognition.requestPermissions()
    if (speechRecognition !== 'granted') return over('', '没有麦克风权限')
    await SpeechRecognition.start({ language: 'zh-CN', partialResults: true, popup: false })
  }
  const begun = begin().catch(problem => {
    console.warn('Nothing was understood:', problem)
    over(heard)
  })
  outcome.then(() => {
    for (const listener of listeners) listener.then(one => one.remove())
  })
  return {
    outcome,
    /** A tap may end what has not begun yet. */
    stop: () => {
      // `begun` has caught its own errors, so the stop is tried in every case; if that fails, the
      // outcome still settles.
      begun.then(() => SpeechRecognition.stop()).catch(() => over(heard))
    },
  }
}
