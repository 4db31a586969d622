/*
 * Opens the panel `tiaojiashijian` and checks what 保存 asks when the stored hours can't be taken as
 * they were shown. Each test disturbs the backend after the panel has been opened: by a
 * colleague's post, a refused repetition or a missing right. The expectations then compare the
 * text of the question and the requests that were sent.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { reportCalls } from '@/common/requests'

test("a colleague's new hours for prices are replaced only after a question", async () => {
  const screen = await openScreen('tiaojiashijian', { as: 'manager' })
  const path = 'offline/param/updateModifyPriceTime'
  const colleague = { week: 3, beginTime: '08:00:00', endTime: '09:00:00' }
  await reportCalls.post(`/${path}`, colleague)
  await screen.tap('保存')
  expect(screen.text).toContain('刚被改为 周三 08:00:00~09:00:00，仍改为 ')
  await screen.tap('取消')
  // The colleague's own post is on this list, too, so one entry means that 取消 has sent nothing.
  expect(screen.sentTo(path)).toEqual([colleague])

  await screen.tap('保存')
  await screen.tap('确定')
  await screen.tap('每周')
  await screen.tap('周五')
  await screen.tap('保存')
  expect(screen.text).toContain('确定保存吗')
})

test('hours that were asked for a moment ago are asked for again, not taken for none', async () => {
  let isBusy = false
  const screen = await openScreen('tiaojiashijian', {
    as: 'manager',
    answer(response, path) {
      if (!isBusy || !path.endsWith('modifyPriceShow')) return response
      isBusy = false
      return Response.json({ code: 500, msg: '操作已生效，请勿重复操作！' })
    },
  })
  // Set after the opening, so that the refusal meets the reading that 保存 starts.
  isBusy = true
  await screen.tap('保存')
  expect(isBusy).toBe(false)
  await screen.wait(1000)
  expect(screen.text).toContain('确定保存吗')
})

test('hours that can not be read again are not told as changed', async () => {
  const screen = await openScreen('tiaojiashijian', { as: 'manager' })
  screen.reply('offline/param/modifyPriceShow', { code: 500, msg: '没有权限', data: null })
  await screen.tap('保存')
  expect(screen.text).toContain('确定保存吗')
  expect(screen.text).not.toContain('undefined')
})
