/*
 * Drives the photo upload page as sales staff. A remark without a photo is turned down; two photos
 * then go out as one request each, and submitting again after a refusal sends only the refused
 * one.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('each photo of the menu is submitted; one that was refused can be sent again', async () => {
  const screen = await openScreen('/pages/index/shangchuancaidan', { as: 'sales' })
  await screen.type('添加备注', '冬季菜单')
  await screen.tap('提交')
  expect(screen.text).toContain('图片或备注不能为空！')
  await screen.tap(screen.root.querySelector('[aria-label=添加图片]')!)
  await screen.tap('从相册选择')
  await screen.pickFiles(new File(['a'], 'a.png'), new File(['b'], 'b.png'))

  const path = 'propaganda/addsccd'
  screen.reply(path, { code: 200, msg: '提交成功' })
  screen.reply(path, { code: 500, msg: '服务繁忙' })
  await screen.tap('提交')
  expect(screen.text).toContain('服务繁忙')
  await screen.tap('提交')
  // Three requests for two photos: the accepted first is not repeated, so the third carries the
  // second's picture.
  const [first, second, again] = screen.sentTo(path)
  expect(second.tp).not.toBe(first.tp)
  expect(again).toEqual({ bz: '冬季菜单', tp: second.tp })
  expect(screen.text).toContain('已提交 1 张菜单照片')
})
