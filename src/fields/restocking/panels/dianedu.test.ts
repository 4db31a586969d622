/*
 * Drives the quota panel from the outside: one test sets a quota for a single ticked store and
 * compares the inputs, the other lets saving and reloading both fail and reads the toast.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { feedback } from '@/common/feedback'

test('the ticked stores get the quota, and no other one', async () => {
  const screen = await openScreen('dianedu')
  const quotas = () =>
    [...screen.root.querySelectorAll<HTMLInputElement>('.store input')].map(({ value }) => value)
  const before = quotas()
  // `toEqual` below also demands exactly three stores, of which this second one changes.
  await screen.tap(screen.root.querySelectorAll('.van-checkbox')[1]!)
  await screen.tap('批量设置')
  await screen.type('额度', '800')
  await screen.tap('确定')
  expect(quotas()).toEqual([before[0], '800', before[2]])
})

test('why a quota is refused stays in sight when the list then fails to come', async () => {
  const screen = await openScreen('dianedu')
  const path = 'experienceshopreplenishmentv4'
  screen.reply(`${path}/saveStoreQuotas`, { code: 500, msg: '额度太高' })
  screen.reply(`${path}/restockSettings`, { code: 500, msg: '系统繁忙' })
  const [, second] = screen.root.querySelectorAll<HTMLInputElement>('.store input')
  await screen.type(second!.getAttribute('aria-label')!, '800')
  // Both reasons are needed: the reload's failure mustn't replace the refusal.
  expect(feedback.toast).toBe('额度太高\n页面没有更新：系统繁忙')
})
