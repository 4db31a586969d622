import { requestPermissions } from '@/state/Permissions'

export interface Recording {
  file: File
  seconds: number
}

const kinds = ['audio/mp4', 'audio/webm', 'audio/ogg']

/**
 * Records until `stop`. Nothing when the user refuses the microphone, or has let go before it was
 * there: `wanted` is asked then.
 */
export async function startRecording(wanted: () => boolean) {
  if ((await requestPermissions('RECORD_AUDIO')) !== 1 || !wanted()) return undefined
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true })
  const end = () => {
    for (const track of stream.getTracks()) track.stop()
  }
  if (!wanted()) {
    end()
    return undefined
  }
  const mimeType = kinds.find(kind => MediaRecorder.isTypeSupported(kind))
  const recorder = new MediaRecorder(stream, { mimeType })
  const parts: Blob[] = []
  recorder.ondataavailable = ({ data }) => void parts.push(data)
  const started = Date.now()
  recorder.start()
  return {
    stop: () =>
      new Promise<Recording>(resolve => {
        recorder.onstop = () => {
          end()
          const type = recorder.mimeType.split(';')[0]!
          const name = `voice.${type.split('/')[1]}`
          const seconds = Math.floor((Date.now() - started) / 1000)
          resolve({ file: new File(parts, name, { type }), seconds })
        }
        recorder.stop()
      }),
  }
}

let player: HTMLAudioElement | undefined

/** Plays one sound at a time; `ended` hears when it is over or could not be played. */
export function playSound(address: string, ended: () => void) {
  player?.pause()
  player = new Audio(address)
  player.onended = ended
  player.onerror = ended
  return player.play()
}

export const stopSound = () => player?.pause()
