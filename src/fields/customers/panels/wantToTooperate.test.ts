/*
 * Handles cooperation requests as sales staff, tapping and typing as they would, then checks the
 * text on the screen and what was sent. Both tests prepare a reply just before the tap that is to
 * meet it.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('what waits comes second, and a handled request leaves it with its explanation', async () => {
  const screen = await openScreen('wantToTooperate', { as: 'sales' })
  expect(screen.text).toMatch(/全部 6 待处理 3 已处理 3/)
  await screen.tap('待处理 3')

  await screen.tap('处理')
  await screen.type('情况说明', '下周来签约')
  await screen.tap('取消')
  // What was typed for one request must not reach another.
  await screen.tap('处理', 1)
  // Only the first 确定 meets this refusal. The form stays open, the second one succeeds, and both
  // calls carry id 502 with an empty beizhu.
  screen.reply('cooperate/UpdateCooperate', { code: 500, msg: '请稍后再试' })
  await screen.tap('确定')
  expect(screen.text).toContain('处理情况')
  await screen.tap('确定')
  expect(screen.sentTo('cooperate/UpdateCooperate')).toEqual([
    { beizhu: '', id: 502 },
    { beizhu: '', id: 502 },
  ])
  expect(screen.text).toMatch(/全部 6 待处理 2 已处理 4/)
  expect(screen.text).not.toContain('谭丽')
})

test('a request that a colleague has just handled keeps what was written about it', async () => {
  const screen = await openScreen('wantToTooperate', { as: 'sales' })
  await screen.tap('处理')
  await screen.type('情况说明', '下周来签约')
  // The panel asks for the request again before it sends anything, and 501 now comes back as
  // handled.
  screen.reply('cooperate/GetCooperate', { code: 200, data: [{ id: 501, ischuli: 100 }] })
  await screen.tap('确定')
  expect(screen.text).toContain('刚被处理')
  expect(screen.sentTo('cooperate/UpdateCooperate')).toEqual([])
})
