/*
 * Files an application to sell and loses the first answer to it, to show that a repeated tap does
 * not file it twice. A quantity such as 1,5 is refused before that, because nothing may be sent
 * with a comma in it.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('a quantity with a comma moves no other one, and an application without an answer is filed once', async () => {
  let lost = true
  const screen = await openScreen('shoumaishenqingIndex', {
    as: 'supplier',
    answer(response, path) {
      // The backend has already handled the request when this runs, so the application is filed
      // although the supplier sees a failure. Later answers pass.
      if (!lost || path !== '/apply/submitSellApply') return response
      lost = false
      return new Response('', { status: 502 })
    },
  })
  const filed = () => screen.sentTo('apply/submitSellApply')
  const second = screen.root.querySelectorAll('article')[1]!
  const least = [...second.querySelectorAll('input.boxed')].at(-1) as HTMLInputElement
  async function submit(quantity: string) {
    least.value = quantity
    for (const event of ['input', 'blur']) least.dispatchEvent(new Event(event))
    await screen.tap('提交申请')
  }
  await screen.tap(second.querySelector('[role=checkbox]')!)
  await submit('1,5')
  expect(screen.text).toContain(`${second.querySelector('b')!.textContent}：请输入正确的数量`)
  await submit('15')
  await screen.tap('确定')
  expect(filed()).toMatchObject([{ lowSellNum: '15' }])
  await screen.tap('提交申请')
  await screen.tap('确定')
  await screen.tap('先核对')
  expect(filed()).toHaveLength(1)
})
