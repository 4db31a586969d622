import { openScreen } from '@tests/screen'
import { afterEach, expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { keepScreen } from '@/app/screens'
import { goBack, openPage } from '@/common/navigation'
import { getStored } from '@/common/storage'
import { commit } from '@/state'

/**
 * Shared by the panels and the tests, in order of events.
 */
const happened: string[] = []
const panels = {
  list: defineComponent({
    emits: ['updateBakGround', 'updateFontColor'],
    setup(_, { emit, expose }) {
      happened.push('list created')
      // The host calls this exposed method to make a panel load, so the entry shows whether that
      // happened once, twice or not at all.
      expose({ onFunctionMethods: () => happened.push('list loads') })
      return () => [
        h('button', { onClick: () => emit('updateBakGround', '#f8f8f8') }, '换底色'),
        h('button', { onClick: () => emit('updateFontColor', '#cf2a1e') }, '换字色'),
      ]
    },
  }),
  broken: defineComponent({
    setup() {
      throw new Error('nothing was handed over')
    },
  }),
  detail: defineComponent({
    setup() {
      happened.push('detail created')
      return () => h('p', '详情')
    },
  }),
}

afterEach(() => {
  // Emptied in place, because the panels keep writing to this same array.
  happened.length = 0
})

/**
 * The panels must be registered before the page looks them up. The committed 'detail' is a
 * leftover choice which the query has to override.
 */
function openHost(componentDetail: object | string) {
  for (const [name, panel] of Object.entries(panels)) keepScreen(name, panel)
  return openScreen('/pages/jinhuodan/yemian', {
    query: { componentDetail },
    commit: { SET_SELECTED_COMPONENT: 'detail' },
  })
}

test('panels are created anew with each move, and load their data once', async () => {
  const screen = await openHost({ component: 'list', name: '列表', id: 7 })
  expect(screen.text).toContain('列表')
  // Moves to 'detail' and back to 'list'. The second 'list created' proves that the first instance
  // was not reused, and one 'list loads' follows each creation.
  for (const panel of ['detail', 'list']) {
    commit('SET_SELECTED_COMPONENT', panel)
    await screen.settle()
  }
  expect(happened).toEqual([
    'list created',
    'list loads',
    'detail created',
    'list created',
    'list loads',
  ])
})

test('coming back shows the panel that the page was opened for', async () => {
  const screen = await openHost({ component: 'list', name: '列表', id: 7 })
  commit('SET_SELECTED_COMPONENT', 'detail')
  await screen.settle()
  openPage('/pages/jinhuodan/yemian', { componentDetail: { component: 'detail', name: '详情页' } })
  await screen.settle()
  // The second page brings no id, so the 7 of the first one remains while the component name is
  // replaced.
  expect([getStored('component'), getStored('id')]).toEqual(['detail', 7])
  goBack()
  await screen.settle()
  expect(screen.text).toContain('换底色')
  // Going back restores the stored name too, so that it agrees with the panel on screen.
  expect(getStored('component')).toBe('list')
})

test('who had to sign in again goes on in the panel that was open', async () => {
  const screen = await openHost({ component: 'list', name: '列表' })
  commit('SET_SELECTED_COMPONENT', 'detail')
  await screen.settle()
  openPage('/pages/login/login', { back: 1 })
  await screen.settle()
  goBack()
  await screen.settle()
  // No entry follows 'detail created': the login page in between neither rebuilt the panel nor
  // returned to the first one.
  expect(happened).toEqual(['list created', 'list loads', 'detail created'])
})

test('a covered page leaves its panel alone', async () => {
  const screen = await openHost({ component: 'list', name: '列表' })
  openPage('/pages/jinhuodan/yemian', { componentDetail: { component: 'detail', name: '详情页' } })
  await screen.settle()
  goBack()
  await screen.settle()
  // Opening the second page selects 'detail' for everybody. Had the covered page followed, there
  // would be another 'detail created', and another 'list created' after going back.
  expect(happened).toEqual(['list created', 'list loads', 'detail created'])
})

test('a panel colours title bar and ground', async () => {
  const screen = await openHost({ component: 'list', name: '列表' })
  await screen.tap('换底色')
  await screen.tap('换字色')
  const { style } = screen.root.querySelector<HTMLElement>('.screen')!
  // The colours reach the title bar through Vant's CSS variables, set on the surrounding screen
  // element.
  expect(style.getPropertyValue('--van-nav-bar-background')).toBe('#f8f8f8')
  expect(style.getPropertyValue('--van-nav-bar-title-text-color')).toBe('#cf2a1e')
  expect(style.background).toContain('#f8f8f8')
})

test('a panel that can not start says so under the title', async () => {
  // Keeps the expected error of the broken panel out of the test output.
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const screen = await openHost({ component: 'broken', name: '明细' })
  expect(screen.text).toBe('明细 这个页面打不开 请返回后重新进入 返回')
})

test('an address that can not be read says so', async () => {
  // A lone brace is no valid JSON, so the query yields no panel to open.
  const screen = await openHost('{')
  expect(screen.text).toBe('没有要打开的功能 返回')
})
