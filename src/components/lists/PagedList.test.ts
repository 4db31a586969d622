/*
 * Draws rows that keep a state of their own, removes the first one and reads the list again. Each
 * `p` shows the id that the row has now and the one it was set up with: they differ as soon as a
 * component is reused for another row.
 */
import { expect, test, vi } from 'vitest'
import { type Component, createApp, h, nextTick, ref } from 'vue'
import PagedList from './PagedList.vue'
import { usePagedList } from './usePagedList'

test('what is open in a row stays with it when a row above has gone', async () => {
  // The id 2 comes twice, so ids alone would give two rows the same key.
  let rows = [{ id: 1 }, { id: 2 }, { id: 2 }, { id: 3 }]
  const Row = {
    props: ['id'],
    setup(props: { id: number }) {
      const opened = ref(props.id)
      return () => h('p', `${props.id} ${opened.value}`)
    },
  }
  const root = document.createElement('div')
  let list!: ReturnType<typeof usePagedList<{ id: number }>>
  createApp({
    setup() {
      list = usePagedList(async () => rows)
      const slots = { default: ({ row }: { row: { id: number } }) => h(Row, { id: row.id }) }
      return () => h(PagedList as Component, { list, keyOf: ({ id }: { id: number }) => id }, slots)
    },
  }).mount(root)
  const texts = () => [...root.querySelectorAll('p')].map(({ textContent }) => textContent)
  await vi.waitUntil(() => list.state === 'ended')
  rows = rows.slice(1)
  await list.reload()
  await nextTick()
  // Rows matched by their place would show `2 1`, `2 2` and `3 2`.
  expect(texts()).toEqual(['2 2', '2 2', '3 3'])
})
