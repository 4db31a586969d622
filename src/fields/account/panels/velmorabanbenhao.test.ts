/*
 * Saves a new version number through the panel; an empty one is turned away, and the blank in
 * '8.1. 522' is gone from what is sent.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('a new online version is saved after a question, but not an empty one', async () => {
  const screen = await openScreen('velmorabanbenhao')
  await screen.tap('保存')
  expect(screen.text).toContain('请输入新版本号')
  await screen.type('请输入新版本号', '8.1. 522')
  await screen.tap('保存')
  await screen.tap('确定')
  expect(screen.sentTo('mobileversion')).toEqual([{ version: '8.1.522', enforcement: '0' }])
  expect(screen.text).toContain('当前线上版本为: 8.1.522')
})
