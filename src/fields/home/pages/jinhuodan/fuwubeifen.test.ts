/*
 * Checks the menu that stands beside a panel: tapping an entry swaps the panel, opens a page or,
 * for a group, changes nothing there. The chosen panel is shared state, so it has to survive a
 * relaunch and a renewed login.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { relaunch, topPage } from '@/common/navigation'
import { commit } from '@/state'
import { grantLogin } from '@/state/session'

const MENU = '/pages/jinhuodan/fuwubeifen'

test('beside the menu stands the last panel; groups leave it alone, and pages open on their own', async () => {
  const children = [
    { id: 2, name: '版本', component: 'velmorabanbenhao' },
    { id: 3, name: '关于', component: 'guanyuwomen' },
    { id: 4, name: '订单', component: 'myOrders' },
  ]
  // The group has an empty `component`. Tapping it may unfold its children but must leave the
  // version panel in place.
  const tree = [{ id: 1, name: '资料', component: '', children }]
  const screen = await openScreen(MENU, { as: 'manager', data: { 'member/menu/tree': tree } })
  expect(screen.text).toContain('当前线上版本为')
  await screen.tap('资料')
  expect(screen.text).toContain('当前线上版本为')
  await screen.tap('关于')
  await relaunch(MENU)
  await screen.settle()
  expect(screen.root.querySelector('[aria-label=了解我们]')).not.toBeNull()
  // From there another panel has been opened; its login is renewed in the middle of it.
  commit('SET_SELECTED_COMPONENT', 'velmorabanbenhao')
  // Renewing the login must not put back the panel with which the page was relaunched.
  grantLogin(screen.backend.grant(screen.backend.member('manager')))
  await screen.settle()
  expect(screen.text).toContain('当前线上版本为')
  await screen.tap('资料')
  await screen.tap('订单')
  expect(topPage.value!.address).toBe('/pages/myOrders/myOrders')
})

test('a menu that did not come is asked for again', async () => {
  let away = true
  // `away` is read at each request. After it is set to false, the retry gets the real menu instead
  // of a network error.
  const answer = (response: Response, path: string) =>
    path.includes('menu/tree') && away ? Response.error() : response
  const screen = await openScreen(MENU, { as: 'manager', answer })
  away = false
  await screen.tap('菜单没有加载出来，重试')
  expect(screen.text).toContain('仓库')
  expect(screen.text).not.toContain('重试')
})
