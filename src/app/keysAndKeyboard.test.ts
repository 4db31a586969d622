import { beforeEach, expect, test, vi } from 'vitest'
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
resize(800)
followKeys()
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

test('a keyboard over the page or in place of its lower part means typing; a low window alone does not', () => {
  expect(resize(500)).toBe(false)
  field.focus()
  expect([resize(800), resize(800, 500), resize(500), resize(740), resize(800)]).toEqual([
    false,
    true,
    true,
    false,
    false,
  ])
})
