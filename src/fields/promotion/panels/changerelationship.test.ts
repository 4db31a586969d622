import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('the fee of an order goes to its new promoter once, and comes back once', async () => {
  const screen = await openScreen('changerelationship')
  const { buyers } = screen.backend.shop
  const account = () => buyers.find(({ memberId }) => memberId === 1008)!
  const before = account().balance

  await screen.tap('修改')
  const change = () => screen.root.querySelector('.sheet .van-button--primary')!
  await screen.tap(change())
  expect(screen.text).toContain('请输入推荐人会员号')
  await screen.type('推荐人会员号', 'VM999999')
  await screen.tap(change())
  await screen.tap('确定')
  expect(screen.text).toContain('没有这个会员号')

  await screen.type('推荐人会员号', 'VM100008')
  await screen.tap(change())
  await screen.tap('确定')
  expect(screen.text).toContain('推荐人:VM100008')
  expect(account().balance).toBe(before)

  async function act(name: string) {
    await screen.tap(name)
    await screen.tap('确定')
  }
  await act('重发')
  await act('重发')
  expect(screen.text).toContain('该订单的推广费已发放')
  const fee = account().movements[0]!.amount
  expect(fee).toBeGreaterThan(0)
  expect(account().balance).toBeCloseTo(before + fee, 5)

  await act('撤回')
  await act('撤回')
  expect(account().balance).toBe(before)
  expect(
    account()
      .movements.slice(0, 2)
      .map(({ amount }) => amount),
  ).toEqual([-fee, fee])
})
