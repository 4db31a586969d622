/*
 * Drives `followKeys` through dispatched events and checks what fields hear, what they hold and
 * whether the page counts as typing. It is called once, while the file loads, so all tests share
 * its listeners, the input `field` and the faked viewport. The spy on `addEventListener` records
 * what was registered, for removal at the end.
 */
import { Field } from 'vant'
import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { createApp, h, ref } from 'vue'
import { followKeys } from './keysAndKeyboard'

const viewport = Object.assign(new EventTarget(), { height: 800, scale: 1 })
beforeEach(() => {
  vi.stubGlobal('visualViewport', viewport)
  document.body.append(field)
})
const page = document.documentElement
const resize = (window: number, seen = window) => {
  Object.defineProperty(page, 'clientHeight', { configurable: true, value: window })
  viewport.height = seen
  viewport.dispatchEvent(new Event('resize'))
  return page.classList.contains('typing')
}
vi.stubGlobal('visualViewport', viewport)
// `followKeys` takes the height it finds as the one without a keyboard, so 800 must stand before
// the call.
resize(800)
const listening = vi.spyOn(globalThis, 'addEventListener')
followKeys()
// Other tests share this window.
afterAll(() => {
  for (const [event, follow, settings] of listening.mock.calls)
    removeEventListener(event, follow, settings)
  listening.mockRestore()
  Reflect.deleteProperty(page, 'clientHeight')
})
const field = document.createElement('input')

test('an Enter that ends a word of an input method reaches no field', () => {
  const heard = vi.fn()
  field.addEventListener('keydown', heard)
  const press = (more: KeyboardEventInit) =>
    field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, ...more }))
  press({ isComposing: true })
  press({ keyCode: 229 })
  expect(heard).not.toHaveBeenCalled()
  press({ keyCode: 13 })
  expect(heard).toHaveBeenCalledOnce()
})

test.each([
  ['１２。5', '12.5'],
  ['12,5', '12.5'],
  ['1,234,567.8', '1234567.8'],
])('the figure %s is %s, whatever keyboard it comes from', (text, figure) => {
  const typed = ref('')
  const render = () =>
    h(Field, { modelValue: typed.value, type: 'number', 'onUpdate:modelValue': setTyped })
  const setTyped = (text: string) => {
    typed.value = text
  }
  const root = document.body.appendChild(document.createElement('div'))
  createApp({ render }).mount(root)
  const input = root.querySelector('input')!
  input.value = text
  // This event doesn't bubble, yet a capturing listener on the window still gets it, and before
  // the field does.
  input.dispatchEvent(new Event('input'))
  expect(typed.value).toBe(figure)
})

test('a search loses what a pasted or spoken word has around it before it begins, not while somebody types', () => {
  const search = Object.assign(document.createElement('input'), { type: 'search' })
  document.body.append(search)
  const heard: string[] = []
  search.addEventListener('input', () => heard.push(search.value))
  const type = (value: string, event: Event) => {
    search.value = value
    search.dispatchEvent(event)
  }
  const key = (name: string) => new KeyboardEvent('keypress', { key: name, bubbles: true })
  type('上海青 ', key('精'))
  expect(heard).toEqual([])
  // The blank between the words stays; "。" and the blank after it go, and a second `input` event
  // tells the field.
  type('上海青 精选。 ', key('Enter'))
  type(' \u200b菜心', new FocusEvent('focusout', { bubbles: true }))
  expect(heard).toEqual(['上海青 精选', '菜心'])
  type('白菜 ', new InputEvent('input', { inputType: 'insertText' }))
  expect(heard.at(-1)).toBe('白菜 ')
  // Heard twice: the event sent after trimming comes first, then the paste itself, both with the
  // trimmed value.
  type('白菜 ', new InputEvent('input', { inputType: 'insertFromPaste' }))
  expect(heard.at(-1)).toBe('白菜')
})

test('a keyboard over the page or in place of its lower part means typing; a low window alone does not', () => {
  expect(resize(500)).toBe(false)
  field.focus()
  // With the field focused, 300 covered means typing, and so does a window of 500, below 800 - 120
  // = 680. One of 740 has only lost a browser's bar.
  expect([resize(800), resize(800, 500), resize(500), resize(740), resize(800)]).toEqual([
    false,
    true,
    true,
    false,
    false,
  ])
})
