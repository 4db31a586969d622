import { SpeechRecognition } from '@capgo/capacitor-speech-recognition'
import { toast } from '@/common/feedback'

/** Whether this phone has a recogniser shows when it is used; many have none. */
export const canListen = () => true

export function listen(hear: (text: string) => void) {
  let heard = ''
  let over: (text: string) => void
  const text = new Promise<string>(resolve => {
    over = resolve
  })
  const listeners = [
    SpeechRecognition.addListener('partialResults', ({ accumulatedText, matches }) => {
      heard = accumulatedText || matches?.[0] || heard
      hear(heard)
    }),
    SpeechRecognition.addListener('listeningState', ({ status }) => {
      if (status === 'stopped') over(heard)
    }),
  ]
  async function begin() {
    const { available } = await SpeechRecognition.available()
    if (!available) return fail('这部手机不支持语音输入')
    const { speechRecognition } = await SpeechRecognition.requestPermissions()
    if (speechRecognition !== 'granted') return fail('没有麦克风权限')
    await SpeechRecognition.start({ language: 'zh-CN', partialResults: true, popup: false })
  }
  function fail(reason: string) {
    toast(reason)
    over('')
  }
  const begun = begin().catch(problem => {
    console.warn('Nothing was understood:', problem)
    over(heard)
  })
  text.then(() => {
    for (const listener of listeners) listener.then(one => one.remove())
  })
  return {
    text,
    /** A tap may end what has not begun yet. */
    stop: () => {
      begun.then(() => SpeechRecognition.stop()).catch(() => over(heard))
    },
  }
}
