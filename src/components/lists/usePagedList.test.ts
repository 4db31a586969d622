/*
 * Checks which pages `usePagedList` asks for, and what its rows and state become as replies come,
 * fail or overtake one another. With `asked` every question stays open until the test answers it
 * by its index; the list puts the first one as soon as it is made. The other tests use loaders
 * that answer by themselves and wait for the state instead.
 */
import { expect, test, vi } from 'vitest'
import { CallError } from '@/common/requests'
import { usePagedList } from './usePagedList'

const rows = (from: number, count: number) =>
  Array.from({ length: count }, (_, i) => ({ id: from + i }))

/** Each question waits until the test answers it. */
function asked(options = {}) {
  const questions: { page: number; answer(rows: object[]): void; fail(why: Error): void }[] = []
  const list = usePagedList(
    page =>
      new Promise<object[]>((answer, fail) => {
        questions.push({ page, answer, fail })
      }),
    { size: 2, ...options },
  )
  // A timer fires only after the pending promise steps, so the awaits inside the list are through
  // by then.
  const settle = () => new Promise(resolve => setTimeout(resolve))
  return { list, questions, settle }
}

test('asks page by page until a short page', async () => {
  const { list, questions, settle } = asked()
  questions[0]!.answer(rows(1, 2))
  await settle()
  expect(list.state).toBe('more')
  // This sets `loading` before anything is awaited, which is why the second call returns without a
  // question.
  list.more()
  // The table is still at its end while the page is coming.
  list.more()
  questions[1]!.answer(rows(3, 1))
  await settle()
  expect(questions.map(({ page }) => page)).toEqual([1, 2])
  expect([list.rows, list.state]).toEqual([rows(1, 3), 'ended'])
  list.more()
  expect(questions).toHaveLength(2)
})

test('a row that new ones have moved to the next page is not listed twice', async () => {
  const { list, questions, settle } = asked({ size: 3 })
  questions[0]!.answer(rows(1, 3))
  await settle()
  list.more()
  // Page one ended with 2, 3 and this one begins with them, so two rows are cut and only 4 is
  // added. The uncut page is full, so the state stays `more`.
  questions[1]!.answer(rows(2, 3))
  await settle()
  expect([list.rows, list.state]).toEqual([rows(1, 4), 'more'])
})

test('a reload reads all pages that are shown and puts them in place together', async () => {
  const { list, questions, settle } = asked()
  questions[0]!.answer(rows(1, 2))
  await settle()
  list.more()
  questions[1]!.answer(rows(3, 2))
  await settle()
  list.reload()
  expect(questions.slice(2).map(({ page }) => page)).toEqual([1, 2])
  // The second page answers first, but the rows are replaced only once both are here.
  questions[3]!.answer(rows(13, 1))
  await settle()
  expect(list.rows).toEqual(rows(1, 4))
  questions[2]!.answer(rows(11, 2))
  await settle()
  expect([list.rows, list.state]).toEqual([rows(11, 3), 'ended'])
})

test('what is typed between two pages counts from the next question', async () => {
  const load = vi.fn(async (..._asked: [page: number, size: number, filter: object]) => rows(1, 2))
  const filter = { word: '鸡蛋' }
  const list = usePagedList((page, size, asked) => load(page, size, asked), {
    size: 2,
    // A fresh copy each time: the list holds on to the object it got, and a shared one would
    // change along with the word.
    filter: () => ({ ...filter }),
  })
  await vi.waitFor(() => expect(list.state).toBe('more'))
  filter.word = '鸭蛋'
  await list.more()
  await list.reload()
  await list.restart()
  expect(load.mock.calls).toEqual([
    [1, 2, { word: '鸡蛋' }],
    [2, 2, { word: '鸡蛋' }],
    [1, 2, { word: '鸡蛋' }],
    [2, 2, { word: '鸡蛋' }],
    [1, 2, { word: '鸭蛋' }],
  ])
})

test('a page whose rows were all left out does not end a list without a known total', async () => {
  const pages = [rows(1, 1), [], rows(5, 1)]
  const list = usePagedList(async page => ({
    rows: pages[page - 1]!,
    total: page < 3 ? Number.POSITIVE_INFINITY : 0,
  }))
  await vi.waitFor(() => expect(list.state).toBe('more'))
  // One call reads two pages: the empty second one has an endless total, so the third follows at
  // once. Its total of 0 ends the list.
  await list.more()
  expect([list.rows, list.state]).toEqual([[{ id: 1 }, { id: 5 }], 'ended'])
})

test('an older reply never overwrites a newer one', async () => {
  const { list, questions, settle } = asked()
  // Raises the question count, so the late reply to `questions[0]` no longer matches and is
  // dropped.
  list.restart()
  questions[1]!.answer(rows(10, 1))
  questions[0]!.answer(rows(1, 2))
  await settle()
  expect(list.rows).toEqual(rows(10, 1))
})

test.each([
  ['a lost connection', 'offline'],
  ['a refusal', 'refused'],
] as const)('after %s the page that is missing is asked for again', async (_, kind) => {
  const { list, questions, settle } = asked()
  questions[0]!.fail(new CallError(kind, ''))
  await settle()
  expect(list.state).toBe('failed')
  // The failed first page left the page count at 0, so `more` reloads from page 1 instead of going
  // on to 2.
  list.more()
  expect(questions[1]!.page).toBe(1)
})
