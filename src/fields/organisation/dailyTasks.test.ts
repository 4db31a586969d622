/*
 * Tables of cases pin down how a day's state and start time give its stage, and how task counts
 * become text.
 */
import { expect, test } from 'vitest'
import { completion, stageOf } from './dailyTasks'

// A closed day stays closed despite its start time, while 3 only keeps a day from being started.
test.each([
  [{ ableOpenStore: 1, startTime: '' }, '未开工', true, false],
  [{ ableOpenStore: 3, startTime: '' }, '未开工', false, false],
  [{ ableOpenStore: 1, startTime: '07:00' }, '已开工', false, true],
  [{ ableOpenStore: '2', startTime: '07:00' }, '已打烊', false, false],
])('a day of %j is %s', (state, text, starts, runs) => {
  const day = { storeId: 1, storeTemplateId: 1, ...state }
  expect(stageOf(day, '已打烊')).toEqual({ text, starts, runs })
})

test.each([
  [0, 0, '100%'],
  [0, 5, '0.00 %'],
  [1, 3, '33.33%'],
  ['3', '4', '75.00%'],
  [null, null, '—'],
])('%s of %s tasks are %s', (done, all, text) => {
  expect(completion(done, all).text).toBe(text)
})
