/*
 * Covers the form for a module's route, switch and pictures, which is saved after a confirmation.
 * The tests choose a module, change it and compare the requests, so that values of another module,
 * an old draft or a lost answer cannot slip into what is stored.
 */
import type { Backend } from '@backend'
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { getStored } from '@/common/storage'

test('a module without pictures does not inherit those of the one chosen before', async () => {
  const screen = await openScreen('xitongshezhi')
  await screen.tap('保存')
  expect(screen.text).toContain('请先选择模块名称')
  // Two modules are chosen in turn, so pictures left over from the first would show up in photo or
  // img, which must be empty.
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

test('what was typed for a module outlives the screen', async () => {
  const choose = async (backend?: Backend, stored?: Record<string, unknown>) => {
    const screen = await openScreen('xitongshezhi', { backend, stored })
    await screen.tap('模块名称')
    await screen.tap('家政')
    return screen
  }
  const screen = await choose()
  await screen.tap('启用')
  await screen.tap('保存')
  await screen.tap('确定')
  await screen.type('模块路由', '/pages/new')
  // What has been saved is no longer the user's own.
  expect(JSON.stringify(getStored('drafts'))).not.toContain('isqiyong')
  // The second screen gets the same backend and the stored drafts, as if the app had been started
  // again.
  const next = await choose(screen.backend, { drafts: getStored('drafts') })
  await next.tap('继续填写')
  await next.tap('保存')
  await next.tap('确定')
  expect(next.sentTo('offline/UpdateSystem')).toMatchObject([{ moduleRoute: '/pages/new' }])
})

test('a route that is typed back after a lost answer is the one that counts', async () => {
  let isLost = true
  const screen = await openScreen('xitongshezhi', {
    answer(response, path) {
      // The backend has stored the route before the error hides its answer.
      if (isLost && path === '/offline/UpdateSystem') throw new TypeError('Failed to fetch')
      return response
    },
  })
  await screen.tap('模块名称')
  await screen.tap('家政')
  const save = async (route: string) => {
    await screen.type('模块路由', route)
    await screen.tap('保存')
    await screen.tap('确定')
  }
  await save('/pages/new')
  isLost = false
  // This is the route the module had at first. It seems unchanged to the form, yet it must be sent
  // because the backend now holds /pages/new.
  await save('/pages/module/5')
  expect(screen.sentTo('offline/UpdateSystem')).toMatchObject([
    { moduleRoute: '/pages/new' },
    { moduleRoute: '/pages/module/5' },
  ])
})
