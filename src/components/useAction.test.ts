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

test('after a failure the button works again and nothing follows', async () => {
  const done = vi.fn()
  const save = useAction({ call: () => Promise.reject(new CallError('refused', '')), done })
  await expect(save()).rejects.toThrow(CallError)
  expect([save.running, feedback.masks.length]).toEqual([false, 0])
  expect(done).not.toHaveBeenCalled()
})
