/*
 * Checks how bank cards are edited, chosen for payouts and deleted. Each test opens a page as the
 * sales account and follows the calls sent and the cards shown.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('a card keeps all 19 digits of its number', async () => {
  const page = '/pages/addbank/addbank'
  const screen = await openScreen(page, { as: 'sales', query: { isupdate: true, id: 602 } })
  const number = screen.root.querySelector('input')!
  // 19 digits exceed what a JavaScript number holds exactly, so the value has to stay text
  // throughout.
  expect(number.value).toBe('6222021901234567890')

  // Without spaces and hyphens this has 20 digits, one too many; the next entry has 19.
  await screen.type('银行卡号', '6222 0219-0123-4567 8910')
  await screen.tap('确认修改')
  expect(screen.text).toContain('银行卡号最多19位')
  await screen.type('银行卡号', '6222 0219-0123-4567 891')
  await screen.tap('确认修改')
  expect(screen.sentTo('NewAllOrder/UpdateBankCard')).toEqual([
    { bankAccount: '6222021901234567891', id: '602' },
  ])
  expect(screen.text).toContain('修改成功')
})

test('earnings go to the tapped card, and only it is deleted', async () => {
  const screen = await openScreen('/pages/bindcard/bindcard', { as: 'sales' })
  const cards = () => [...screen.root.querySelectorAll('article')].map(card => card.textContent!)
  await screen.tap('•••• 3321')
  expect(screen.text).toContain('尾号 3321 吗？')
  // Nothing may be sent before the question is confirmed.
  expect(screen.sentTo('NewAllOrder/ChackeBankCard')).toEqual([])
  await screen.tap('确定')
  expect(cards().map(card => card.includes('收款卡'))).toEqual([false, true])
  await screen.tap('删除', 1)
  expect(screen.text).toContain('收益正打到这张卡')
  await screen.tap('确定')
  expect(cards()).toEqual([expect.stringContaining('7890')])
})
