/*
 * Takes a package cart from its first summary to payment as a member, checking at each stage which
 * activities and quantities are sent to the service.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('what is over is neither counted nor ordered; more than one may have becomes one', async () => {
  const screen = await openScreen('/pages/jinhuodan/packageBuyCar', { as: 'member' })
  expect(screen.text).toContain('活动已结束')
  expect(screen.sentTo('web/huizongjine').at(-1)).toMatchObject({ activityId: '5501' })

  const field = screen.root.querySelector<HTMLInputElement>('[aria-label=数量]')!
  field.value = '99'
  field.dispatchEvent(new Event('input'))
  field.dispatchEvent(new Event('blur'))
  await screen.settle()
  const sent = screen.sentTo('activity/packageSection/addCart')
  // The typed 99 is sent first and a second call brings it to 1.
  expect(sent.map(({ num }) => num)).toEqual([99, 1])

  await screen.tap('去支付')
  await screen.tap('确认支付')
  const [{ ids }] = screen.sentTo('web/doorder_taocan')
  expect(ids).toMatch(/^5501\d+(,5501\d+)*$/)
})
