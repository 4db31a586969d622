import { TextToSpeech } from '@capacitor-community/text-to-speech'
import { speechService } from '@/common/config'
import { speak as speakOnline } from '../speak'

/** Web views have no voice of their own. */
export function speak(text: string) {
  if (speechService) return speakOnline(text)
  // One announcement waits for the other.
  const queueStrategy = 1
  TextToSpeech.speak({ text, lang: 'zh-CN', queueStrategy }).catch(console.warn)
}
