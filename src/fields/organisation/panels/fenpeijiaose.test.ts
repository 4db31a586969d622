/*
 * Checks that roles reach the right member and that look-alikes are told apart. The first tests
 * choose a member by phone number or from the list and read ccno and roleIds from
 * member/connect/role. Unsaved ticks belong to the member they were made for: they outlast
 * failures and half-typed numbers, and are given up only on request. The last block gives two
 * roles the same name, so that nothing but their ids and business types can separate them.
 */
import { openScreen } from '@tests/screen'
import { describe, expect, test } from 'vitest'

test('roles are saved for the member whose phone stands in the field', async () => {
  const screen = await openScreen('fenpeijiaose')
  await screen.type('输入手机号查询', '13800000005')
  await screen.tap('客服')
  // An incomplete number matches nobody. The save must then ask for a number and not fall back on
  // the member found before.
  await screen.type('输入手机号查询', '138000000')
  await screen.tap('保存')
  expect(screen.text).toContain('请输入会员的手机号')

  await screen.type('输入手机号查询', '13800000006')
  // Agrees to give up the tick made for the first member. The request below carries 206 alone, so
  // the tick hasn't moved over to the second one.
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
  // The member's phone is an empty string, just like the untouched field. Comparing the two would
  // select this member without a tap.
  expect(screen.sentTo('member/role/list')).toEqual([])
  await screen.tap('仓库 老谭')
  await screen.tap('保存')
  expect(screen.sentTo('member/connect/role')).toMatchObject([{ ccno: 'VM100006' }])
})

test.each(['13800000005', '138 0000 0005'])(
  'of two accounts with the number %s the one that is tapped gets the roles',
  async phone => {
    // Both accounts share the number, in the second case with blanks, so a search by phone can't
    // decide between them; the tapped account must.
    const data = ['VM100005', 'VM100006'].map(ccno => ({ phone, ccno, uname: ccno }))
    const screen = await openScreen('fenpeijiaose', { data: { 'member/list': data } })
    await screen.tap('VM100006')
    await screen.tap('保存')
    expect(screen.sentTo('member/connect/role')).toMatchObject([{ ccno: 'VM100006' }])
  },
)

test('roles that could not be saved stay ticked for another try', async () => {
  const screen = await openScreen('fenpeijiaose')
  await screen.type('输入手机号查询', '13800000006')
  await screen.tap('客服')
  const path = 'member/connect/role'
  screen.reply(path, 'no answer')
  await screen.tap('保存')
  // The first save gets no answer, and the second stops at the reading before it sends anything.
  // The third therefore makes the second recorded request, which has to equal the first.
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
  // Declining keeps the first member with the ticks, although another number was typed. The save
  // goes to VM100005 with two roles: the one held before and the one ticked.
  await screen.tap('取消')
  await screen.tap('保存')
  const [{ ccno, roleIds }] = screen.sentTo('member/connect/role')
  expect([ccno, roleIds.split(',').length]).toEqual(['VM100005', 2])
})

test('a role shows the permission groups that stand below others, too', async () => {
  const groups = [{ id: 11, groupName: '平台权限', children: [{ id: 12, groupName: '改价' }] }]
  const screen = await openScreen('jueseguanli', { data: { 'role/group/tree': groups } })
  await screen.tap('仓库')
  expect(screen.text).toMatch(/平台权限.*改价/)
})

describe('of two roles of one name', () => {
  const roles = [31, 32].map(roleId => ({ roleId, roleName: '经理', status: 0 }))
  // In this tree the role's id is called `c1`, and the business type around it gives the word that
  // tells 经理 of 平台 (31) from 经理 of 酒店 (32).
  const typeOf = (id: number, name: string, c1: number) => ({
    id,
    name,
    roleList: [{ c1, roleName: '经理', dictId: id }],
  })
  const data = {
    'member/role/list': roles,
    'role/disablegrouping': roles,
    'role/tree': { dictVoList: [typeOf(1, '平台', 31), typeOf(2, '酒店', 32)] },
  }

  test('the one of the right business type is given', async () => {
    const screen = await openScreen('fenpeijiaose', { data })
    await screen.type('输入手机号查询', '13800000005')
    await screen.tap('经理 酒店')
    await screen.tap('保存')
    expect(screen.sentTo('member/connect/role')).toMatchObject([{ roleIds: '32' }])
  })

  test.each([
    ['the list of all', ['[role=switch]', '经理 酒店']],
    ['the list by types', ['li:last-child .text']],
  ])('the one that is meant is deleted from %s', async (_, taps) => {
    const screen = await openScreen('jueseguanli', { data })
    // Each step is tried as a selector first. A text such as 经理 酒店 finds no element that way and
    // is then tapped as text.
    for (const what of taps) await screen.tap(screen.root.querySelector(what) ?? what)
    await screen.tap('删除')
    expect(screen.text).toContain('是否删除角色“经理 酒店”？')
    await screen.tap('确定')
    expect(screen.sentTo('role/delete')).toEqual([{ roleId: 32 }])
  })

  test.each([
    ['beside the other', roles],
    ['alone', roles.slice(1)],
  ])(
    'the one that is meant loses a permission group, %s, and nobody is told that it is theirs',
    async (_, linked) => {
      // The signed-in member holds 31, while 32 is to be removed. A comparison by name would
      // wrongly warn that the role is their own.
      const screen = await openScreen('quanxianzu', {
        data: {
          ...data,
          'member/role/list': roles.map(role => ({ ...role, status: role.roleId === 31 ? 2 : 0 })),
          'group/qljs': linked.map(role => ({ ...role, id: role.roleId + 100 })),
          'group/deleteRole': null,
        },
      })
      await screen.tap('司机权限组')
      await screen.tap('关联角色')
      // Role 32 is the last entry: index 1 beside the other, 0 when alone. The request carries the
      // id of the link, 32 + 100 = 132, not that of the role.
      await screen.tap('移除', linked.length - 1)
      expect(screen.text).toContain('是否移除“经理 酒店”？')
      expect(screen.text).not.toContain('您自己')
      await screen.tap('确定')
      expect(screen.sentTo('group/deleteRole')).toEqual([{ glid: 132 }])
    },
  )
})
