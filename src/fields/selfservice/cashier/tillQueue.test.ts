import { expect, test } from 'vitest'
import { tillQueue } from './tillQueue'

test('each change goes to the order of its tap, and where none comes the till is empty', async () => {
  const queue = tillQueue<{ id: number }>(() => {})
  const sent: string[] = []
  const scan = (code: string) =>
    queue
      .send(
        queue.place.value!,
        async ({ id }) => sent.push(`${id} ${code}`),
        async () => {},
      )
      .catch(() => sent.push(`no ${code}`))
  const coming = () => {
    let answer = (_id?: number) => {}
    const order = new Promise<{ id: number }>((resolve, reject) => {
      answer = id => (id ? resolve({ id }) : reject(new Error()))
    })
    queue.bring(order)
    return answer
  }
  queue.put(queue.placeOf({ id: 1 }))
  scan('a')
  const second = coming()
  scan('b')
  const third = coming()
  scan('c')
  const fourth = coming()
  scan('d')
  // Their answers come out of turn.
  fourth()
  third()
  second(2)
  expect(await queue.ended()).toBe(false)
  expect(sent).toEqual(['1 a', '2 b', 'no c', 'no d'])
  expect(queue.place.value).toBeUndefined()
})
