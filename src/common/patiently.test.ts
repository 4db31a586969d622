/*
 * Lets a service refuse a read as repeated and checks that the answer still arrives after a pause.
 * The first test does so with whole screens on a simulated backend, where one reply is swapped for
 * the refusal. The other two give useLoad and usePagedList mocks that refuse and then answer, for
 * the first load as well as for peek.
 */
import { createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { usePagedList } from '@/components/lists/usePagedList'
import { useLoad } from '@/components/useLoad'
import { tillRecords } from '../../backend/records/till'
import { CallError } from './requests'

const store = { communityId: 6001, communityName: '河畔自助店', shopid: 2101 }

/** What a service says to a question that it has only just answered is no answer to it. */
test.each([
  ['offlineStore1', 'tiyandiangouwuche', '河畔自助店 到店自提', '暂未选择自助店'],
  ['myCommunity', '/pages/index/index_xinban', '换一家 河畔自助店', '选择门店'],
  ['memberinfo', '/pages/pinlei/selfServiceStore', '会员 剩120天', '未开通'],
  ['vipwaitorder', '/pages/shouyinqindan/shouyinqindan', '用余额支付', '暂无'],
  ['getExperienceStoreList', '/pages/jinhuodan/jinhuodan', '河畔自助店', '没有加载出来'],
  ['listorderDetailMember', '/pages/shouyinqindan/shouyinqindan', '用余额支付', '重试'],
])('%s, asked twice within a moment, is asked once more', async (path, page, told, mistaken) => {
  const backend = createBackend()
  const till = tillRecords(backend)
  const member = backend.member('member')
  till.carts.push({ id: 1, memberId: member.memberId, storeId: 6001, n000069: 68_010, sl: 1 })
  till.open(6001, { member, lines: [{ id: 1, n000069: 68_010, sl: 1 }] })
  // Lowered by the first call whose path matches, so that only this one is refused and the retry
  // gets the backend's own reply.
  let isBusy = true
  const screen = await openScreen(page, {
    as: 'member',
    backend,
    query: { dpId: JSON.stringify(store) },
    answer(response, asked) {
      if (!isBusy || !asked.endsWith(path)) return response
      isBusy = false
      // The refusal is in the code of the body; the HTTP status stays 200.
      return Response.json({ code: 500, msg: '操作已生效，请勿重复操作！' })
    },
  })
  // patiently pauses for 1000 ms before it asks again: a refusal mistaken for an answer would show
  // now, the right text only after the wait.
  expect(screen.text).not.toContain(mistaken)
  await screen.wait(1000)
  expect(screen.text).toContain(told)
  expect(screen.text).not.toContain('重复操作')
})

test('so it is with every load and list, by themselves', async () => {
  const refusal = new CallError('refused', '操作已生效，请勿重复操作！')
  const rows = [{ id: 1 }]
  // A verdict reads the list again, and the next one looks into it at once.
  const ask = () =>
    vi
      .fn()
      .mockRejectedValueOnce(refusal)
      .mockResolvedValueOnce(rows)
      .mockRejectedValueOnce(refusal)
      .mockResolvedValue(rows)
  // Each gets a mock of its own, since calls from the other would use up the queued outcomes.
  const load = useLoad(ask(), [])
  const list = usePagedList(ask())
  // The retry starts only after a second, which is all that waitFor allows by default.
  await vi.waitFor(() => expect([load.state, list.state]).toEqual(['here', 'ended']), 3000)
  expect([load.value, list.rows]).toEqual([rows, rows])
  expect(await Promise.all([load.peek(), list.peek()])).toEqual([rows, rows])
})

test('so is what stands there by now, which is asked beside a reload', async () => {
  const refusal = new CallError('refused', '操作已生效，请勿重复操作！')
  const ask = vi.fn().mockResolvedValue([{ id: 1 }])
  const load = useLoad(ask, [])
  const list = usePagedList(ask)
  await vi.waitFor(() => expect([load.state, list.state]).toEqual(['here', 'ended']))
  // Queued only now, or the first loads would use them up. The two peeks share this mock, so there
  // is a refusal for each, and the retries fall back to the rows.
  ask.mockRejectedValueOnce(refusal).mockRejectedValueOnce(refusal)
  expect(await Promise.all([load.peek(), list.peek()])).toEqual([[{ id: 1 }], [{ id: 1 }]])
})
