/*
 * Creates a company as a supplier, first without a real name, which must send nothing, and then
 * completely.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { companiesOf } from '../../../../backend/records/companies'

test('a company needs its own name and that of whoever creates it', async () => {
  const screen = await openScreen('chuangjianqiye', { as: 'supplier' })
  await screen.type('企业/团队名称', '青禾农场')
  await screen.tap('创建')
  expect(screen.text).toContain('请填写完整信息！')
  await screen.type('真实姓名', '周建国')
  await screen.tap('创建')
  expect(screen.sentTo('company/insertEnterprise')).toEqual([{ cjr: '周建国', qyName: '青禾农场' }])

  // The new company is the last record. Its member page has to list the creator by the name typed
  // here.
  const managementDetail = companiesOf(screen.backend).companies.at(-1)
  const { backend } = screen
  const members = '/pages/management/memberDepartments'
  const page = await openScreen(members, { backend, as: 'supplier', query: { managementDetail } })
  expect(page.text).toContain('周建国')
})
