import { expect, test, vi } from 'vitest'
import { feedback } from '@/common/feedback'
import { CallError } from '@/common/requests'
import { useAction } from './useAction'

test('taps that come while an action runs send nothing', async () => {
  let answer!: (reply: { msg: string }) => void
  const call = vi.fn(() => new Promise<{ msg: string }>(resolve => (answer = resolve)))
  const done = vi.fn()
  const save = useAction({ call, done })

  const first = save()
  await save()
  expect(call).toHaveBeenCalledOnce()
  expect([save.running, feedback.masks.length]).toEqual([true, 1])
  answer({ msg: '已保存' })
  await first
  expect([save.running, feedback.masks.length, feedback.toast]).toEqual([false, 0, '已保存'])
  expect(done).toHaveBeenCalledOnce()
})

test('after a failure the button works again, and what it acts on is read again', async () => {
  const [done, failed] = [vi.fn(), vi.fn()]
  const save = useAction({ call: () => Promise.reject(new CallError('refused', '')), done, failed })
  await expect(save()).rejects.toThrow(CallError)
  expect([save.running, feedback.masks.length]).toEqual([false, 0])
  expect([done.mock.calls.length, failed.mock.calls.length]).toEqual([0, 1])
})

test('what may have been done already is asked about before it is sent again', async () => {
  const call = vi.fn(() => Promise.reject(new CallError('offline', '')))
  const send = useAction({ call, again: '再提交一次吗？' })
  await expect(send()).rejects.toThrow(CallError)
  const second = send()
  await vi.waitFor(() => expect(feedback.question?.message).toBe('再提交一次吗？'))
  feedback.question!.answer(null)
  await second
  expect(call).toHaveBeenCalledOnce()
})

test('an answer that can not be read does not end in silence', async () => {
  const save = useAction({ call: async () => (null as unknown as { id: number }).id })
  await expect(save()).rejects.toThrow(TypeError)
  expect(feedback.toast).toContain('请核对后再试')
})
