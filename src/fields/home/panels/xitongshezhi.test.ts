import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('a module without pictures does not inherit those of the one chosen before', async () => {
  const screen = await openScreen('xitongshezhi')
  await screen.tap('保存')
  expect(screen.text).toContain('请先选择模块名称')
  for (const name of ['生鲜', '家政']) {
    await screen.tap('模块名称')
    await screen.tap(name)
  }
  await screen.tap('保存')
  await screen.tap('确定')
  expect(screen.sentTo('offline/UpdateSystem')).toEqual([
    { moduleId: 5, moduleRoute: '/pages/module/5', isqiyong: '101', photo: '', img: '' },
  ])
})
