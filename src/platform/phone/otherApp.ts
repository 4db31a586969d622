import { App } from '@capacitor/app'

/** Other apps answer within this time of the user's return, if at all. */
const PATIENCE = 2000

/**
 * The answer of an app that the user has been sent to; `silence` when they are back without one, since
 * they may return by the phone's own ways.
 */
export async function answerOf<Answer, Silence>(answer: Promise<Answer>, silence: Silence) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let end: (silence: Silence) => void
  const silent = new Promise<Silence>(resolve => {
    end = resolve
  })
  const listeners = [
    App.addListener('resume', () => {
      timer = setTimeout(end, PATIENCE, silence)
    }),
    // Somebody who only took a look is over there again.
    App.addListener('pause', () => clearTimeout(timer)),
  ]
  try {
    return await Promise.race([answer, silent])
  } finally {
    clearTimeout(timer)
    for (const listener of listeners) listener.then(one => one.remove())
  }
}
