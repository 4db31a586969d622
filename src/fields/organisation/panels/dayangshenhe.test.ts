import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('a decision is about what is ticked, and says so', async () => {
  const screen = await openScreen('dayangshenhe')
  expect(screen.text).toContain('待审核 2')
  await screen.tap(screen.root.querySelector('[aria-label="麓谷自助店"]')!)
  await screen.tap('审核', 0)
  expect(screen.text).toContain('已选 1 条')
  await screen.tap('通过')
  expect(screen.sentTo('storemanager/handlerapprovablerecord')).toMatchObject([
    { status: '1', storeStaskFlowIds: '1001' },
  ])
  expect(screen.text).toContain('待审核 1')
  expect(screen.text).toContain('已选 0')
})
