import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('a company needs its own name and that of whoever creates it', async () => {
  const screen = await openScreen('chuangjianqiye', { as: 'supplier' })
  await screen.type('企业/团队名称', '青禾农场')
  await screen.tap('创建')
  expect(screen.text).toContain('请填写完整信息！')
  await screen.type('真实姓名', '周建国')
  await screen.tap('创建')
  expect(screen.sentTo('company/insertEnterprise')).toEqual([{ cjr: '周建国', qyName: '青禾农场' }])
})
