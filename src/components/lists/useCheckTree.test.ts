/*
 * Taps through small trees of rights and compares what `useCheckTree` makes of it. `ticked` and
 * `partly` tell what the user sees, `held` what would be saved. The later tests replace the
 * entries under existing ticks, as a new answer from the service does, and check which taps
 * outlast that.
 */
import { expect, test } from 'vitest'
import { nextTick, ref } from 'vue'
import { feedback } from '@/common/feedback'
import { useCheckTree } from './useCheckTree'

/**
 * Entry 12 takes no tap of its own but goes along with its parent: a tap on 1 ticks it too, while
 * 111 and 112 together complete only 11 and leave 1 partly ticked.
 */
const rights = () => [
  {
    id: 1,
    name: '商品',
    children: [
      {
        id: 11,
        name: '上架',
        children: [
          { id: 111, name: '批量' },
          { id: 112, name: '单个' },
        ],
      },
      { id: 12, name: '改价', disabled: true },
    ],
  },
  { id: 2, name: '订单', status: 1 },
]
type Right = { id: number; name: string; status?: number; children?: Right[]; disabled?: boolean }

function openTree(settings: Parameters<typeof useCheckTree<Right>>[1] = {}) {
  const entries = ref<Right[]>(rights())
  const tree = useCheckTree<Right>(() => entries.value, settings)
  // Each key is looked up in `shown` just before its tap, so an entry that is folded away can't be
  // tapped.
  const tap = (...keys: number[]) => {
    for (const key of keys) tree.toggle(tree.shown.find(node => node.key === key)!)
  }
  return { entries, tree, tap }
}

// The columns are the keys tapped in turn, the settings, then what is ticked and what is partly
// ticked afterwards.
test.each([
  ['part of a branch', [111], {}, [111], [1, 11]],
  ['all of it', [111, 112], {}, [11, 111, 112], [1]],
  ['what is partly ticked', [111, 1], {}, [1, 11, 111, 112, 12], []],
  ['the same twice', [1, 1], {}, [], []],
  ['a disabled one', [12], {}, [], []],
  ['one alone', [1], { strict: true }, [1], []],
  ['one after another, one counts', [111, 2], { one: true }, [2], []],
  ['a branch where leaves are wanted', [112, 11], { one: true, leavesOnly: true }, [112], [1, 11]],
])('ticks %s', (_, keys, settings, ticked, partly) => {
  const { tree, tap } = openTree(settings)
  tap(...keys)
  expect([tree.ticked, tree.partly]).toEqual([ticked, partly])
})

test('new entries come with their own ticks, and folded ones stay ticked', async () => {
  const { entries, tree, tap } = openTree({ ticked: 'status' })
  expect(tree.partly).toEqual([2])
  tap(1)
  tree.fold(tree.shown[0]!)
  // The five are 1, 11, 111, 112 and 12: all but the first are folded away and count all the same.
  // Entry 2 is only partly ticked by its status 1; status 2 below is a full tick.
  expect([tree.shown.map(({ key }) => key), tree.ticked.length]).toEqual([[1, 2], 5])
  entries.value = [{ id: 1, name: '商品', status: 2 }]
  await nextTick()
  expect([tree.ticked, tree.partly]).toEqual([[1], []])
})

/**
 * `below` holds one status for each child, whose ids run from 11: `report(1, 2, 0)` is a half
 * ticked 1 with 11 ticked and 12 not. Entry 2 has status 1 throughout and no children.
 */
const report = (status: number, ...below: number[]): Right[] => [
  {
    id: 1,
    name: '查看报表',
    status,
    children: below.map((status, place) => ({ id: 11 + place, name: `导出${place}`, status })),
  },
  { id: 2, name: '订单', status: 1 },
]
// The columns are the first entries, the taps, what the service gives later, and what is held in
// the end. A half ticked 1 is held by itself if nothing below it is ticked, as in `report(1, 0)`.
// In `report(1, 2, 0)` it is half ticked only because of 11, so moving the tick from 11 to 12
// leaves just 12.
test.each<[string, Right[], number[], Right[], number[]]>([
  ['taken away, though nothing below it was held', report(2, 0), [1], report(2, 0), []],
  ['taken away with what was held below it', report(2, 2, 0), [1], report(2, 2, 0), []],
  ['held, and something new came below it', report(1, 0), [2], report(1, 0), [1, 2]],
  ['held, with a tick below it tried and undone', report(1, 0, 0), [11, 11], report(1, 0, 0), [1]],
  ['held, and given up by its own tick', report(1, 0), [1, 1], report(1, 0), []],
  ['half ticked for something below it only', report(1, 2, 0), [11, 12], report(1, 2, 0), [12]],
  ['granted, and a colleague adds something below it', report(0, 0), [1], report(0, 0, 0), [11]],
  ['half ticked without anything below it, taken away', report(0, 0), [2, 2], report(0, 0), []],
])('what is saved after a look at the service: %s', async (_, first, taps, later, held) => {
  const { entries, tree, tap } = openTree({ ticked: 'status' })
  entries.value = first
  tap(...taps)
  const reload = () => {
    entries.value = later
  }
  // A second look brings the same entries again and must not change what the taps have led to.
  for (const _ of [1, 2]) await tree.catchUp({ state: 'here', reload, tellWhy() {} })
  expect(tree.held).toEqual(held)
})

test('of entries without their ids none is ticked for another, and none is sent', () => {
  const entries = [
    { name: '商品', children: [{ id: 1, name: '上架' }] },
    { name: '订单', children: [{ name: '退款' }, { name: '改价' }] },
  ]
  const tree = useCheckTree<object>(() => entries)
  // In `shown`, place 0 is 商品 and place 3 is 退款. The first tap ticks 上架 below it, whose id 1 is
  // the only one there is to send; the second finds no id and must leave 退款 and 改价 alone, which
  // would otherwise share one missing key.
  for (const place of [0, 3]) tree.toggle(tree.shown[place]!)
  expect(tree.shown.map(tree.stateOf)).toEqual([2, 2, 0, 0, 0])
  expect([tree.ticked, tree.held]).toEqual([[1], [1]])
  expect(feedback.toast).toContain('没有收到编号')
})
