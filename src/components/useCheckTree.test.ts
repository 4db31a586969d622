/*
 * Taps nodes of a small tree by key and compares the two lists that `useCheckTree` derives,
 * `ticked` and `partly`. Each case of the table starts with a fresh tree, and its expected keys
 * stand in tree order, not in the order of the taps. The last test lets a field of the entries
 * supply the ticks and then replaces the entries.
 */
import { expect, test } from 'vitest'
import { nextTick, ref } from 'vue'
import { useCheckTree } from './useCheckTree'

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
  const tap = (...keys: number[]) => {
    for (const key of keys) tree.toggle(tree.shown.find(node => node.key === key)!)
  }
  return { entries, tree, tap }
}

// Node 12 is disabled, so a tap on it does nothing, but it still counts: 111 and 112 together fill
// 11 yet leave 1 partly ticked, whereas a tap on 1 takes 12 along.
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
  expect([tree.shown.map(({ key }) => key), tree.ticked.length]).toEqual([[1, 2], 5])
  // Status 1 made node 2 partly ticked; status 2 makes node 1 ticked. The five ticks of before go
  // with their entries.
  entries.value = [{ id: 1, name: '商品', status: 2 }]
  await nextTick()
  expect([tree.ticked, tree.partly]).toEqual([[1], []])
})
