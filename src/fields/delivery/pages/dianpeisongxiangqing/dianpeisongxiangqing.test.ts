/*
 * Drives the page of one store delivery through refused, lost and outdated answers, and compares
 * what it sends with what it then shows. The first test goes step by step from pick-up over ticks
 * and note to the delivery, which is tried again after a refusal. The second stores the delivery
 * through `reportCalls`, past the page, so only reading again can bring it.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { reportCalls } from '../../roadCalls'

test('goods for a store are picked up, ticked there and delivered with the whole note', async () => {
  const page = '/pages/dianpeisongxiangqing/dianpeisongxiangqing'
  let lost = false
  const screen = await openScreen(page, {
    as: 'driver',
    query: { n000077Id: 770005 },
    // With `lost` set, answers without `data` arrive as an empty body while the others pass. A
    // body can be read only once, hence the `clone`.
    answer: async response =>
      lost && !(await response.clone().json()).data ? new Response('') : response,
  })
  await screen.tap('取货完成')
  await screen.tap('送达')
  expect(screen.text).toContain('请填写备注')

  const goods = () => [...screen.root.querySelectorAll('.goods')]
  // The first goods stay without a tick, and the extra tap after the loop sends nothing: of 4
  // goods 3 are ticked, and the count stays 3.
  for (const line of goods().slice(1)) await screen.tap(line)
  await screen.tap(goods()[1]!)
  expect(screen.sentTo('offline/delivery/packageTick')).toHaveLength(goods().length - 1)

  const note = '冷藏 & 冻品=冰柜'
  await screen.type('货放在哪里，少了什么', note)
  await screen.tap('已到店')
  expect(screen.text).toMatch(/已到店 12-22 \d\d:\d\d 送达/)
  screen.reply('offline/delivery/finalDriverArrived', { code: 500, msg: '请稍后再试', data: null })
  await screen.tap('送达')
  expect(screen.text).toContain('还有 1 种商品没有点')
  await screen.tap('确定')
  expect(screen.text).toContain('请稍后再试')

  await screen.tap('送达')
  lost = true
  await screen.tap('确定')
  const sent = { n000077Id: '770005', notes: note }
  expect(screen.sentTo('offline/delivery/finalDriverArrived')).toEqual([sent, sent])
  // The answer got lost, but the goods tell that the store has them: nothing is offered any more.
  expect(screen.text).toContain(`备注信息 ${note}`)
  expect(screen.text).not.toContain('已到店')
})

test('what a colleague has delivered meanwhile is not delivered again, though a search hides its goods', async () => {
  const page = '/pages/dianpeisongxiangqing/dianpeisongxiangqing'
  const screen = await openScreen(page, { as: 'driver', query: { n000077Id: 770005 } })
  await screen.tap('取货完成')
  await screen.type('请输入商品名称搜索', '没有的商品')
  await screen.tap('搜索')
  const sent = { n000077Id: '770005', notes: '冷藏' }
  await reportCalls.post('/offline/delivery/finalDriverArrived', sent, { send: 'query' })
  await screen.tap('搜索')
  expect(screen.text).toContain('没有找到商品')
  expect(screen.text).not.toContain('送达')
})
