import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('a balance that paid without an answer is not charged again', async () => {
  let cut = false
  const till = await openScreen('/pages/shouyin/shouyin', {
    as: 'supplier',
    answer(response) {
      if (cut) throw new TypeError('Failed to fetch')
      return response
    },
  })
  const { memberId, phone } = till.backend.member('member')
  const buyer = till.backend.shop.buyers.find(one => one.memberId === memberId)!
  const before = buyer.balance
  await till.tap('请输入')
  await till.tap('9')
  await till.tap('确定')
  await till.tap('查找会员')
  await till.type('会员编号或手机号', phone)
  await till.tap('查找')
  cut = true
  await till.tap('收款')
  expect(buyer.balance).toBe(before - 9)

  cut = false
  await till.tap('收款')
  expect(buyer.balance).toBe(before - 9)
  expect(till.text).toContain('收款成功')
})
