/*
 * Checks that questions to the system wait for each other, and that two requests for the same
 * permission share one question.
 */
import { expect, test, vi } from 'vitest'

const { phone } = vi.hoisted(() => ({ phone: { permission: vi.fn() } }))
vi.mock('./ownPlugins', () => ({ phone }))

test('what the system asks next is told once it does, not while the question before waits', async () => {
  const { permission } = await import('./permission')
  const answers: ((answer: object) => void)[] = []
  phone.permission.mockImplementation(() => new Promise(resolve => answers.push(resolve)))
  const asked: string[] = []
  const ask = (name: string) => permission(name, () => asked.push(name))
  ask('POST_NOTIFICATIONS')
  const position = [ask('ACCESS_FINE_LOCATION'), ask('ACCESS_FINE_LOCATION')]
  await vi.waitFor(() => expect(asked).toEqual(['POST_NOTIFICATIONS']))
  // Ends the first question; the second then begins and tells both of its callers, which makes
  // three names.
  answers[0]!({ answer: 0 })
  await vi.waitFor(() => expect(asked).toHaveLength(3))
  // One answer has to serve both position requests.
  answers[1]!({ answer: 1 })
  expect(await Promise.all(position)).toEqual([1, 1])
})
