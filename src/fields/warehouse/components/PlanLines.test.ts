/*
 * Drives the page xiangqing as a supplier would and checks what finally goes out to
 * `plan/updatePlan` and `plan/updateScRq`. Seventeen goods are the answer, which makes pages of
 * eight, eight and one. Tests in which figures change meanwhile keep their own copy in `stored`
 * and alter it while the screen still shows the old rows. The answer is built anew at each call,
 * so the next reading brings the change.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { getStored } from '@/common/storage'
import { newMoment } from '@/components/useFresh'

/**
 * Ids begin at 1 and places at 0: `stored[1]` is 商品2 with id 2.
 */
const goods = Array.from({ length: 17 }, (_, index) => ({
  planDetailedId: index + 1,
  cpName: `商品${index + 1}`,
  bhQuantity: 10,
  manufacture_data: '2026-12-01',
}))

test('ticks on the second page belong to the goods that stand there', async () => {
  const screen = await openScreen('/pages/shanghu/ZengKu/xiangqing', {
    as: 'supplier',
    query: { planId: 1, planTime: '2026-12-22' },
    answer: () => Response.json({ code: 200, data: goods }),
  })
  await screen.tap('保存')
  expect(screen.text).toContain('必须勾选至少一条数据')
  // 4 lies past the last page, 0 before the first, and 1.5 between two. The first page has to
  // stay; the space after 商品1 keeps 商品10 to 商品17 from matching.
  for (const page of ['4', '0', '1.5']) {
    await screen.type('页码', page)
    await screen.tap('跳转')
    expect(screen.text).toContain('请输入正确的页码')
    expect(screen.text).toContain('商品1 ')
  }
  await screen.type('页码', '3')
  await screen.tap('跳转')
  expect(screen.text).not.toContain('商品16')
  // Typing ticks the line.
  await screen.type('数量', '')
  // The line is ticked but its quantity is empty, so nothing may go out.
  await screen.tap('保存')
  expect(screen.sentTo('plan/updatePlan')).toEqual([])
  await screen.type('数量', '4')
  await screen.tap('保存')
  expect(screen.sentTo('plan/updatePlan')).toEqual([{ planId: '1', planMxIds: '17', nums: '4' }])
})

test('another page begins with its first row, however far the last one was scrolled', async () => {
  const scroll = vi.spyOn(Element.prototype, 'scrollIntoView')
  const screen = await openScreen('/pages/shanghu/ZengKu/xiangqing', {
    as: 'supplier',
    query: { planId: 1, planTime: '2026-12-22' },
    answer: () => Response.json({ code: 200, data: goods }),
  })
  await screen.tap('下一页')
  // `contexts` holds the elements on which the spy was called: exactly one, the ninth goods, which
  // begins the second page.
  expect(scroll.mock.contexts.map(row => (row as Element).textContent)).toEqual([
    expect.stringContaining('商品9'),
  ])
})

test('a ticked line goes out as a colleague has left it, a typed one after a question', async () => {
  // Each line is copied, as changing `goods` itself would reach the tests that follow.
  const stored = goods.map(line => ({ ...line }))
  const screen = await openScreen('/pages/shanghu/ZengKu/xiangqing', {
    as: 'supplier',
    query: { planId: 1, planTime: '2026-12-22' },
    answer: () => Response.json({ code: 200, data: stored }),
  })
  // 商品2 is ticked without a typed quantity, while the 4 below goes into the first field, that of
  // 商品1. So the stored 40 is sent for 商品2 unasked, and only the 30 of 商品1 brings a question.
  await screen.tap('商品2')
  Object.assign(stored[0]!, { bhQuantity: 30 })
  Object.assign(stored[1]!, { bhQuantity: 40 })
  await screen.type('数量', '4')
  await screen.tap('保存')
  expect(screen.text).toContain('商品1刚被改为 30，仍改为 4 吗？')
  await screen.tap('确定')
  expect(screen.sentTo('plan/updatePlan')).toMatchObject([{ planMxIds: '1,2', nums: '4,40' }])

  // The user's own figure is nobody else's.
  Object.assign(stored[0]!, { bhQuantity: 4 })
  await screen.type('数量', '5')
  await screen.tap('保存')
  expect(screen.sentTo('plan/updatePlan')[1]).toMatchObject({ nums: '5,40' })
})

// 4 repeats the figure that was just held back, and 10 is what the page was opened with. Neither
// may pass as unchanged, because 30 is stored by then.
test.each(['4', '10'])(
  "whoever doesn't want to replace a colleague's quantity and then types %s is asked again",
  async next => {
    const stored = goods.map(line => ({ ...line }))
    const screen = await openScreen('/pages/shanghu/ZengKu/xiangqing', {
      as: 'supplier',
      query: { planId: 1, planTime: '2026-12-22' },
      answer: () => Response.json({ code: 200, data: stored }),
    })
    const type = async (quantity: string) => {
      // The second row's field is needed here, while `screen.type` with 数量 reaches the first.
      const field = screen.root.querySelectorAll<HTMLInputElement>('.row input')[1]!
      field.value = quantity
      field.dispatchEvent(new Event('input', { bubbles: true }))
      await screen.settle()
    }
    await type('4')
    Object.assign(stored[1]!, { bhQuantity: 30 })
    await screen.tap('保存')
    await screen.tap('取消')
    await type(next)
    await screen.tap('保存')
    expect(screen.text).toContain(`商品2刚被改为 30，仍改为 ${next} 吗？`)
    await screen.tap('确定')
    expect(screen.sentTo('plan/updatePlan')).toMatchObject([{ planMxIds: '2', nums: next }])
  },
)

test('the day on which a goods was made is changed for the tapped one', async () => {
  const screen = await openScreen('/pages/shanghu/ZengKu/xiangqing', {
    as: 'supplier',
    query: { planId: 1, planTime: '2026-12-22' },
    answer: () => Response.json({ code: 200, data: goods }),
  })
  await screen.tap(screen.root.querySelector('[aria-label=商品2的生产日期]')!)
  await screen.tap('确定')
  // Nothing is picked in the calendar, so the day that stood there goes out, with the id of the
  // tapped goods.
  expect(screen.sentTo('plan/updateScRq')).toEqual([{ scRq: '2026-12-01', planMxId: 2 }])
})

test('typed quantities outlast a saved day, rows that are read again, and the app', async () => {
  const stored = goods.map(line => ({ ...line }))
  // The drafts are read at each opening, so the second screen starts with what the first one left.
  const open = () =>
    openScreen('/pages/shanghu/ZengKu/xiangqing', {
      as: 'supplier',
      query: { planId: 1, planTime: '2026-12-22' },
      stored: { drafts: getStored('drafts') },
      answer: () => Response.json({ code: 200, data: stored }),
    })
  let screen = await open()
  await screen.type('数量', '4')
  await screen.tap(screen.root.querySelector('[aria-label=商品2的生产日期]')!)
  await screen.tap('确定')
  stored[1]!.manufacture_data = '2026-12-03'
  await screen.wait(60_000)
  newMoment()
  await screen.settle()
  // The new day proves that the rows were read again, which the typed 4 has to outlast.
  expect(screen.text).toContain('2026-12-03')
  expect(screen.root.querySelector<HTMLInputElement>('.row input')!.value).toBe('4')

  screen = await open()
  // The phone's way back closes the question only.
  await screen.wayBack()
  await screen.tap('保存')
  expect(screen.sentTo('plan/updatePlan')).toMatchObject([{ planMxIds: '1', nums: '4' }])
  // A draft is dropped once its quantity is saved, or it would come back at the next opening.
  expect(getStored('drafts')).toEqual({})
})
