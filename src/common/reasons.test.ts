import { expect, test, vi } from 'vitest'
import { feedback } from './feedback'
import { askReason, reasonSent } from './reasons'

async function answer(asked: Promise<string | null>, typed: string | null) {
  await vi.waitFor(() => expect(feedback.question).toBeTruthy())
  const offered = feedback.question!.input
  feedback.question!.answer(typed)
  return [offered, await asked]
}

test('a reason is offered again until it has been accepted, and only where it belongs', async () => {
  const ask = (about: string) => askReason(about, '驳回')
  expect(await answer(ask('菜心'), ' 图片不清楚 ')).toEqual(['', '图片不清楚'])
  expect(await answer(ask('冬瓜'), null)).toEqual(['', null])
  expect(await answer(ask('菜心'), null)).toEqual(['图片不清楚', null])
  reasonSent('菜心')
  expect(await answer(ask('菜心'), null)).toEqual(['', null])
})
