import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('roles are saved for the member whose phone stands in the field', async () => {
  const screen = await openScreen('fenpeijiaose')
  await screen.type('输入手机号查询', '13800000005')
  await screen.tap('客服')
  await screen.type('输入手机号查询', '138000000')
  await screen.tap('保存')
  expect(screen.text).toContain('请输入会员的手机号')

  await screen.type('输入手机号查询', '13800000006')
  await screen.tap('确定')
  await screen.tap('保存')
  expect(screen.sentTo('member/connect/role')).toEqual([{ ccno: 'VM100006', roleIds: '206' }])
})

test('a number with the blanks of a phone’s contacts finds its member', async () => {
  const screen = await openScreen('fenpeijiaose')
  await screen.type('输入手机号查询', '138 0000 0006')
  await screen.tap('保存')
  expect(screen.sentTo('member/connect/role')).toMatchObject([{ ccno: 'VM100006' }])
})

test('somebody without a phone number is chosen from the list, and never by an empty field', async () => {
  const member = { phone: '', ccno: 'VM100006', uname: '仓库 老谭' }
  const screen = await openScreen('fenpeijiaose', { data: { 'member/list': [member] } })
  expect(screen.sentTo('member/role/list')).toEqual([])
  await screen.tap('仓库 老谭')
  await screen.tap('保存')
  expect(screen.sentTo('member/connect/role')).toMatchObject([{ ccno: 'VM100006' }])
})

test('roles that could not be saved stay ticked for another try', async () => {
  const screen = await openScreen('fenpeijiaose')
  await screen.type('输入手机号查询', '13800000006')
  await screen.tap('客服')
  const path = 'member/connect/role'
  screen.reply(path, 'no answer')
  await screen.tap('保存')
  screen.reply('member/role/list', 'no answer')
  await screen.tap('保存')
  await screen.tap('保存')
  const [first, second] = screen.sentTo(path)
  expect(first.roleIds.split(',')).toHaveLength(2)
  expect(second).toEqual(first)
})

test('unsaved ticks wait while another number is typed, and go only after a question', async () => {
  const screen = await openScreen('fenpeijiaose')
  await screen.type('输入手机号查询', '13800000005')
  await screen.tap('客服')
  await screen.type('输入手机号查询', '138000000')
  await screen.type('输入手机号查询', '13800000006')
  await screen.tap('取消')
  await screen.tap('保存')
  const [{ ccno, roleIds }] = screen.sentTo('member/connect/role')
  expect([ccno, roleIds.split(',').length]).toEqual(['VM100005', 2])
})

test('of two roles of one name the one of the right business type is given', async () => {
  const [platform, hotels] = [
    { c1: 31, roleName: '经理', dictId: 1 },
    { c1: 32, roleName: '经理', dictId: 2 },
  ]
  const screen = await openScreen('fenpeijiaose', {
    data: {
      'member/role/list': [31, 32].map(roleId => ({ roleId, roleName: '经理', status: 0 })),
      'role/tree': {
        dictVoList: [
          { id: 1, name: '平台', roleList: [platform] },
          { id: 2, name: '酒店', roleList: [hotels] },
        ],
      },
    },
  })
  await screen.type('输入手机号查询', '13800000005')
  await screen.tap('经理 酒店')
  await screen.tap('保存')
  expect(screen.sentTo('member/connect/role')).toMatchObject([{ roleIds: '32' }])
})
