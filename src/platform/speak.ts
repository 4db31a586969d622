import { speechService } from '@/common/config'

const voice = { lan: 'ZH', ctp: '1', pdt: '301', vol: '100', rate: '32' }

const SILENCE = 'data:audio/wav;base64,UklGRiQAAABXQVZFZm10IBAAAAABAAEARKwAAIhYAQACABAAZGF0YQAAAAA='

/** Plays one text after the other. iPhones let a player speak by itself once a tap has started it. */
function makePlayer() {
  const player = new Audio()
  const waiting = [SILENCE]
  function next() {
    const address = waiting.shift()
    if (!address) return
    player.src = address
    player.play().catch(console.warn)
  }
  const start = () => player.paused && next()
  player.onended = next
  player.onerror = next
  addEventListener('click', start, { once: true, capture: true })
  return (address: string) => {
    waiting.push(address)
    start()
  }
}
const play = speechService ? makePlayer() : undefined

/** Says a text aloud. Announcements are a courtesy: a device that stays silent is no failure. */
export function speak(text: string) {
  if (play) play(`${speechService}?${new URLSearchParams({ tex: text, ...voice })}`)
  else if ('speechSynthesis' in window) {
    const utterance = new SpeechSynthesisUtterance(text)
    utterance.lang = 'zh-CN'
    speechSynthesis.speak(utterance)
  }
}
