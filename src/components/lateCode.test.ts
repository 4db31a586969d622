/*
 * Makes the code fail to load and checks what the user is told: a question if the page that
 * `fetch` gives names another script than the document, a toast if it names the same one.
 */
import { expect, test, vi } from 'vitest'
import { feedback } from '@/common/feedback'
import { lateCode } from './lateCode'

test.each([
  ['<script type="module" src="/new.js">', '重新加载后才能导出', ''],
  ['<script type="module" src="/old.js">', undefined, '加载失败，请检查网络或者稍后再试'],
])('code that does not come: %s', async (page, question, told) => {
  document.head.innerHTML = '<script type="module" src="/old.js"></script>'
  vi.stubGlobal('fetch', async () => new Response(page))
  const outcome = lateCode('导出', () => Promise.reject(new Error('gone'))).catch(
    ({ kind }) => kind,
  )
  // `outcome` isn't awaited yet: while a question is open, `lateCode` waits for its answer.
  await vi.waitFor(() =>
    expect([feedback.question?.message, feedback.toast]).toEqual([question, told]),
  )
  feedback.question?.answer(null)
  // No other words follow.
  expect(await outcome).toBe('refused')
})
