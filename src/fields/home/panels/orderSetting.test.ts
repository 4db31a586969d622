/*
 * Checks the settings for automatic receipt: an empty time is refused, and values are brought into
 * one form before they are sent. A save sends all four values, so those the user did not touch
 * have to come from a fresh read.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('sends both switches as 100 or 101, however the service writes them', async () => {
  const screen = await openScreen('orderSetting')
  await screen.type('自动收货时间', '')
  await screen.tap('保存')
  expect(screen.text).toContain('请输入正确接单时间')

  await screen.type('自动收货时间', '36')
  // Switches and hours arrive as strings, numbers or null but leave as strings; the null switch
  // becomes '101', so it counts as off.
  const data = {
    id: 7,
    freshMerchantSwitch: '100',
    freshMerchantDuration: 36,
    unionMerchantSwitch: null,
    unionMerchantDuration: 48,
  }
  screen.reply('offline/param/autoReceiveOrderDuration', { code: 200, msg: '', data })
  await screen.tap('保存')
  await screen.tap('保存')
  expect(screen.sentTo('offline/param/saveAutoReceiveOrderDuration').at(-1)).toEqual({
    freshMerchantSwitch: '100',
    freshMerchantDuration: '36',
    unionMerchantSwitch: '101',
    unionMerchantDuration: '48',
  })
})

test('of two who change different hours neither undoes the other', async () => {
  const screen = await openScreen('orderSetting')
  await screen.type('自动收货时间', '36')
  const theirs = { freshMerchantSwitch: 100, freshMerchantDuration: 24, unionMerchantSwitch: 100 }
  const data = { ...theirs, unionMerchantDuration: 72 }
  screen.reply('offline/param/autoReceiveOrderDuration', { code: 200, msg: '', data })
  await screen.tap('保存')
  expect(screen.sentTo('offline/param/saveAutoReceiveOrderDuration')).toEqual([
    {
      freshMerchantSwitch: '100',
      freshMerchantDuration: '36',
      unionMerchantSwitch: '100',
      unionMerchantDuration: '72',
    },
  ])
})
