/*
 * Drives `askReason` through the shared `feedback.question`: each step notes the text offered,
 * types, then confirms or backs out, and finds stored what the steps before it left.
 */
import { expect, test, vi } from 'vitest'
import { feedback } from './feedback'
import { askReason, reasonSent } from './reasons'

async function answer(asked: Promise<string | null>, typed: string, backsOut = false) {
  await vi.waitFor(() => expect(feedback.question).toBeTruthy())
  const { input: offered, type, answer: end } = feedback.question!
  if (typed) type!(typed)
  end(backsOut ? null : typed)
  return [offered, await asked]
}

test('a reason is offered again until it has been accepted, and only where it belongs', async () => {
  const ask = (about: string) => askReason(about, '驳回')
  expect(await answer(ask('菜心'), '图片不清', true)).toEqual(['', null])
  expect(await answer(ask('菜心'), ' 图片不清楚 ')).toEqual(['图片不清', '图片不清楚'])
  expect(await answer(ask('冬瓜'), '', true)).toEqual(['', null])
  // Typing is kept as it came, so the blanks are offered again; only the returned reason is
  // trimmed.
  expect(await answer(ask('菜心'), '', true)).toEqual([' 图片不清楚 ', null])
  reasonSent('菜心')
  expect(await answer(ask('菜心'), '', true)).toEqual(['', null])
})
