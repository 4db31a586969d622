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

/** What was heard, or why nothing could be. */
export interface Heard {
  text: string
  problem?: string
}

const recognition = () => window.SpeechRecognition ?? window.webkitSpeechRecognition

/** Whether speech can become text here. */
export const canListen = () => Boolean(recognition())

/**
 * Turns what the user says into text, until `stop` or a silence; `hear` gets each interim text. The
 * outcome's text is empty when nothing was understood.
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
  let problem: string | undefined
  speech.onerror = ({ error }) => {
    console.warn('Nothing was understood:', error)
    if (error.endsWith('not-allowed')) problem = '没有麦克风权限'
    // Some browsers have speech read by a service that can't be reached from everywhere.
    if (error === 'network') problem = '这里用不了语音输入，请打字搜索'
  }
  const outcome = new Promise<Heard>(resolve => {
    speech.onend = () => resolve({ text: heard, problem })
  })
  speech.start()
  return { outcome, stop: () => speech.stop() }
}
