import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { rightsOf } from '../../../../backend/records/rights'
import { menuOf } from '../menuOf.testing'

test('a function that a group loses leaves its members’ menu, and nothing else does', async () => {
  const screen = await openScreen('Zuquanxian')
  const menu = () => menuOf(screen, 'store')
  const before = await menu()
  expect(before).toContain('自助店总销售')

  await screen.tap('保存')
  expect(screen.text).toContain('请选择权限组')
  await screen.tap('自助店店员权限组')
  await screen.tap('自助店总销售')
  await screen.tap('保存')
  expect(screen.text).toContain('保存成功！')
  expect(await menu()).toEqual(before.filter(name => name !== '自助店总销售'))

  screen.reply('group/list', { code: 500, msg: '服务繁忙', data: null })
  await screen.tap('司机权限组')
  await screen.tap('保存')
  expect(screen.text).toContain('权限还没有加载')
  expect(screen.sentTo('group/addgroupfunction')).toHaveLength(1)
})

test('of two managers who change the groups of a role at once neither undoes the other', async () => {
  const screen = await openScreen('jiaosezu')
  await screen.tap('自助店店员')
  await screen.tap('司机权限组')
  const role = rightsOf(screen.backend).role(204)
  const group = (name: string) => rightsOf(screen.backend).groups.find(one => one.name === name)!.id
  const [own, drivers, sales] = ['自助店店员权限组', '司机权限组', '业务员权限组'].map(group)
  expect(role.groups).toEqual([own])
  role.groups = [sales!]
  await screen.tap('保存')
  expect([...role.groups].sort()).toEqual([drivers, sales].sort())
})
