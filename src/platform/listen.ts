interface Recognition {
  lang: string
  interimResults: boolean
  onresult: (event: { results: ArrayLike<ArrayLike<{ transcript: string }>> }) => void
  onerror: (event: { error: string }) => void
  onend: () => void
  start(): void
  stop(): void
}
declare global {
  interface Window {
    SpeechRecognition?: new () => Recognition
    webkitSpeechRecognition?: new () => Recognition
  }
}

const recognition = () => window.SpeechRecognition ?? window.webkitSpeechRecognition

/** Whether speech can become text here. */
export const canListen = () => Boolean(recognition())

/**
 * Turns what the user says into text, until `stop` or a silence; `hear` gets each interim text. The
 * outcome is empty when nothing was understood.
 */
export function listen(hear: (text: string) => void) {
  const speech = new (recognition()!)()
  speech.lang = 'zh-CN'
  speech.interimResults = true
  let heard = ''
  speech.onresult = ({ results }) => {
    heard = Array.from(results, best => best[0]!.transcript).join('')
    hear(heard)
  }
  speech.onerror = ({ error }) => console.warn('Nothing was understood:', error)
  const text = new Promise<string>(resolve => {
    speech.onend = () => resolve(heard)
  })
  speech.start()
  return { text, stop: () => speech.stop() }
}
