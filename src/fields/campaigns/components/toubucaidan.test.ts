/*
 * Mounts the category menu with two groups and taps through it as a user would, recording what its
 * two callbacks receive.
 */
import { expect, test, vi } from 'vitest'
import { createApp, h, nextTick } from 'vue'
import Toubucaidan from './toubucaidan.vue'

test('the bar chooses one, the unfolded menu one of each group', async () => {
  const entries = (...ids: number[]) => ids.map(id => ({ id, name: `类${id}` }))
  const tabListAll = [
    { name: '蔬菜', list: entries(1, 2) },
    { name: '水果', list: entries(3, 4) },
  ]
  const [onInput, onOnClick] = [vi.fn(), vi.fn()]
  const root = document.body.appendChild(document.createElement('div'))
  createApp(() => h(Toubucaidan, { value: [1], tabListAll, onInput, onOnClick })).mount(root)
  const tap = async (text: string) => {
    const buttons = [...document.querySelectorAll('button')]
    buttons
      .find(button =>
        [button.textContent.trim(), button.getAttribute('aria-label')].includes(text),
      )!
      .click()
    // The menu must have rendered again before the next button is looked up.
    await nextTick()
  }
  await tap('类2')
  await tap('全部')
  await tap('类4')
  await tap('确认')
  // onInput gets the whole selection, with 0 for the group where no entry was chosen; onOnClick
  // gets just the tapped id.
  expect(onInput.mock.calls).toEqual([[[2]], [[0, 4]]])
  expect(onOnClick.mock.calls).toEqual([[2], [4]])
})
