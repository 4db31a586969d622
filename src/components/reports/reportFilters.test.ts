/*
 * Checks how words match a text and what filter lists do when replies fail, overlap or come late.
 * Replies are held back as stored functions and released in a set order, so that a race between a
 * list and the user runs the same way each time.
 */
import { expect, test, vi } from 'vitest'
import { chain, holds, searched, stores } from './reportFilters'

test.each([
  ['青禾蔬菜', '青菜', true],
  ['青禾蔬菜', '菜青', false],
  ['A-B 商行', 'ab', true],
  ['banana', 'aaaa', false],
  ['青禾蔬菜', '', true],
  [null, '青', false],
])('"%s" holds "%s": %s', (text, word, found) => {
  expect(holds(text, word)).toBe(found)
})

test('a late reply to a store search replaces neither a newer one nor the user’s own choice', async () => {
  const replies: (() => void)[] = []
  vi.stubGlobal('fetch', async (_: string, { body }: RequestInit) => {
    const { keyword } = JSON.parse(String(body))
    await new Promise<void>(resolve => void replies.push(resolve))
    return Response.json({ code: 200, data: [{ communityName: keyword }] })
  })
  const found = vi.fn()
  const store = stores('stores', { found })
  const searches = ['河', '河畔', '麓谷'].map(word => store.find(word))
  await vi.waitFor(() => expect(replies).toHaveLength(3))
  // The newer two answer first. The third search alone still equals the counter in `stores`, so
  // `found` hears 麓谷 and neither 河畔 nor the late 河.
  for (const reply of replies.slice(1)) reply()
  await searches[2]
  replies[0]!()
  await searches[0]
  expect(found.mock.calls).toEqual([[[{ communityName: '麓谷' }]]])

  const last = store.find('洋湖')
  await vi.waitFor(() => expect(replies).toHaveLength(4))
  // The search for 洋湖 is the newest, but the choice differs from the one it remembered at its
  // start.
  store.chosen = { communityName: '河畔' }
  replies[3]!()
  await last
  expect(found).toHaveBeenCalledOnce()
})

test('a list that has failed is asked for again, whatever is typed by then', async () => {
  const load = vi
    .fn()
    .mockRejectedValueOnce('offline')
    .mockResolvedValue([{ name: '青禾蔬菜' }])
  const find = searched(load, 'name')
  // The failure clears the kept list; otherwise 青 would be looked up in the same rejected promise.
  await expect(find('')).rejects.toBe('offline')
  expect(await find('青')).toHaveLength(1)
})

test('choices below begin anew with the one above, whatever was asked before', async () => {
  const replies: Record<string, () => void> = {}
  const [city, major, sub] = chain([
    { id: 'id', title: '城市', text: 'name', list: async () => [] },
    {
      id: 'id',
      title: '大类',
      text: 'name',
      first: 12,
      list: above =>
        new Promise(resolve => {
          // Above 1 the ids are 11 and 12, so `first: 12` finds the second.
          replies[above] = () =>
            resolve([{ id: above && `${above}1` }, { id: above && `${above}2` }])
        }),
    },
    { id: 'id', title: '小类', text: 'name', list: async above => [{ id: `${above}x` }] },
  ])
  city.chosen = { id: 1 }
  replies['1']!()
  await vi.waitFor(() => expect(major.value).toBe('12'))
  expect(await sub.find('')).toEqual([{ id: '', name: '全部' }, { id: '12x' }])
  sub.chosen = { id: '12x' }

  city.chosen = { id: 2 }
  city.chosen = { id: 3 }
  expect([major.value, sub.value]).toEqual(['', ''])
  // Were this late list taken, 21 would be chosen and 31 could not replace it. Below 3 there is no
  // 12, so the first entry, 31, counts.
  replies['2']!()
  await new Promise(resolve => setTimeout(resolve))
  replies['3']!()
  await vi.waitFor(() => expect(major.value).toBe('31'))
})
