/*
 * Checks switching, unbinding and binding of stores, with refused and unreadable answers in
 * between. The contract of the current store is stored as `htid`, and it may change only after the
 * server has agreed. Replies are queued just before the tap that uses them, so the same tap
 * repeated afterwards succeeds.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { feedback } from '@/common/feedback'
import { getStored } from '@/common/storage'

test('a switch remembers the contract of the new store, and nothing when it is refused', async () => {
  const screen = await openScreen('qiehuanmendian', { as: 'restaurant' })
  screen.reply('web/myhome/store/switch', { code: 500, msg: '该门店已停用' })
  await screen.tap('切换')
  expect(screen.text).toContain('该门店已停用')
  expect(getStored('htid')).toBeUndefined()
  await screen.tap('切换')
  expect(screen.sentTo('web/myhome/store/switch').at(-1)).toEqual({ rid: 802 })
  // The request names the store by its `rid` 802, while the contract 4011 is what gets stored.
  expect(getStored('htid')).toBe(4011)
  expect(screen.text).toMatch(/湘味小馆\(五一店\) 正常/)
})

test('after a lost answer a switch names its store: the list may have come back in another order', async () => {
  const screen = await openScreen('qiehuanmendian', { as: 'restaurant' })
  // An answer that is no JSON leaves open whether the switch took place, so the list may no longer
  // be what the user saw.
  screen.reply('web/myhome/store/switch', 'no JSON')
  await screen.tap('切换')
  await screen.tap('切换', 1)
  expect(screen.text).toContain('切换到陈静吗？')
  // The second tap asks with the store's name first. The count stays at one until the user
  // confirms.
  expect(screen.sentTo('web/myhome/store/switch')).toHaveLength(1)
})

test('no tap reaches the next store while one is being unbound', async () => {
  const masks: number[] = []
  const answer = (response: Response, path: string) => {
    // Counts the masks at the very moment the request is answered, since they are gone again by
    // the time the tap has settled.
    if (path.endsWith('store/unbind')) masks.push(feedback.masks.length)
    return response
  }
  const screen = await openScreen('qiehuanmendian', { as: 'restaurant', answer })
  await screen.tap('解绑', 1)
  expect(masks).toEqual([1])
  expect(screen.text).not.toContain('五一店')
})

test('a store is found by its phone number and remembered once it is bound', async () => {
  const isLocked = () => document.querySelector<HTMLInputElement>('.van-search input')!.readOnly
  const answer = async (response: Response, path: string) => {
    if (!path.endsWith('store/search')) return response
    // The stores of one number must not come to stand under another one.
    expect(isLocked()).toBe(true)
    const { data } = await response.json()
    // Puts a second store in front of the real one, so that a choice is needed and taking the
    // first hit would bind 4012.
    return Response.json({ code: 200, data: [{ ...data[0], id: 4012, a3: '别的地方' }, ...data] })
  }
  const screen = await openScreen('qiehuanmendian', { as: 'restaurant', answer })
  await screen.tap('绑定地址')
  // Ten digits, one too few, so the page refuses it without a request.
  await screen.type('请输入手机号码', '1390000401')
  await screen.tap('搜索')
  expect(screen.text).toContain('请输入11位手机号')
  expect(screen.sentTo('web/myhome/store/search')).toEqual([])

  await screen.type('请输入手机号码', '13900004013')
  await screen.tap('搜索')
  expect(isLocked()).toBe(false)
  await screen.tap('绑定')
  expect(screen.text).toContain('请先选择要绑定的门店')
  await screen.tap('详细位置: 雨花区洞井路 45 号')
  screen.reply('web/myhome/store/bind', { code: 500, msg: '门店正在审核' })
  await screen.tap('绑定')
  expect(screen.text).toContain('门店正在审核')
  // The refused binding has stored nothing. The choice is still there, so the next tap can bind
  // 4013 without searching again.
  expect(getStored('htid')).toBeUndefined()
  await screen.tap('绑定')
  expect(getStored('htid')).toBe(4013)
  expect(screen.text).toContain('周师傅 13900004013 切换 解绑')
})
