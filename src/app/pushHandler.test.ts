/*
 * Pushes simulated notices into an opened screen and checks what is left on top: the page and its
 * query, the answer to a pending question, or the toast. Control runs from the push through
 * handlePushMessage to openPage, and the settling in between lets that finish before anything is
 * read.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { confirm, feedback, toast } from '@/common/feedback'
import { topPage } from '@/common/navigation'
import { simulated } from '@/platform/simulated'

/**
 * The id carries & and = on purpose: pasted unescaped into an address, it would end at 7 and bring
 * a second preview of 9.
 */
const order = { type: 1, data: { orderId: '7&preview=9', preview: 100 } }

test.each([
  ['click', order, { orderId: '7&preview=9', preview: '100' }],
  ['click', { type: '1' }, { orderId: '', preview: '' }],
  ['click', { ...order, type: 2 }, null],
  ['click', undefined, null],
  ['receive', order, null],
  ['constructor', order, null],
])('the push notice "%s" with %j', async (type, payload, opened) => {
  const screen = await openScreen('/pages/nowhere')
  simulated.push({ type, data: payload && { payload } })
  await screen.settle()
  if (!opened) return expect(topPage.value!.address).toBe('/pages/nowhere')
  expect(topPage.value!.address).toBe('/pages/verificationDetail/verificationDetail')
  expect(topPage.value!.query).toEqual(opened)
})

test('what the page below has asked does not stand over the order of a notice', async () => {
  const screen = await openScreen('/pages/nowhere')
  const agreed = confirm('确定删除菜心吗？')
  await screen.settle()
  // Following the notice answers the open question without consent, so its promise resolves to
  // false instead of hanging.
  simulated.push({ type: 'click', data: { payload: order } })
  expect(await agreed).toBe(false)
})

test('that the order of a notice does not come is told alone, whatever the last tap has done', async () => {
  const screen = await openScreen('/pages/nowhere')
  toast('接单成功')
  screen.network.down = true
  simulated.push({ type: 'click', data: { payload: order } })
  await screen.settle()
  expect(feedback.toast).toMatch(/^未能连接/)
})
