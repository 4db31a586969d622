import { speechService } from '@/common/config'

const voice = { lan: 'ZH', ctp: '1', pdt: '301', vol: '100', rate: '32' }

/** Says a text aloud. Announcements are a courtesy: a device that stays silent is no failure. */
export function speak(text: string) {
  if (speechService) {
    const request = new URLSearchParams({ tex: text, ...voice })
    new Audio(`${speechService}?${request}`).play().catch(console.warn)
  } else if ('speechSynthesis' in window) {
    const utterance = new SpeechSynthesisUtterance(text)
    utterance.lang = 'zh-CN'
    speechSynthesis.speak(utterance)
  }
}
