/*
 * Checks how ticked members are moved into a department by a tap on it. The requests to
 * organize/memberadd show who was sent where, and changes made straight to the backend's records
 * play the part of a colleague. The selection has to survive a refusal, shrink when somebody
 * disappears, and be empty after a success, so that a later tap moves nobody twice.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { feedback } from '@/common/feedback'
import { companiesOf } from '../../../../backend/records/companies'

test('a department takes in whoever is ticked, also after a refusal', async () => {
  const screen = await openScreen('bumenchengyuanguanlian')
  await screen.tap('客服部')
  expect(screen.text).toContain('请先勾选成员')
  await screen.tap('罗师傅')
  await screen.tap('仓库 老谭')
  screen.reply('organize/memberadd', { code: 500, msg: '服务繁忙', data: null })
  await screen.tap('客服部')
  // The refusal served one request, so the same tap now succeeds with the selection that was kept.
  // The account numbers are sorted before comparing, as their order doesn't matter.
  await screen.tap('客服部')
  const sent = screen.sentTo('organize/memberadd')
  expect(sent.map(({ organizeId }) => organizeId)).toEqual([503, 503])
  expect(sent[1].ccno.split(',').sort()).toEqual(['VM100005', 'VM100006'])
  expect(screen.text).toContain('未选择成员')
})

test('whom a colleague has removed meanwhile doesn’t keep the others from moving', async () => {
  const screen = await openScreen('bumenchengyuanguanlian')
  await screen.tap('罗师傅')
  await screen.tap('仓库 老谭')
  const records = companiesOf(screen.backend)
  records.memberships = records.memberships.filter(({ ccno }) => ccno !== 'VM100005')
  // This tap finds that one of the two is gone and shows the remaining count; the next one sends
  // the other member alone.
  await screen.tap('客服部')
  expect(screen.text).toContain('已选 1 人')
  await screen.tap('客服部')
  expect(screen.sentTo('organize/memberadd').at(-1)).toMatchObject({ ccno: 'VM100006' })
})

test('who has moved stays there when others move, though the tree could not be read again', async () => {
  const screen = await openScreen('bumenchengyuanguanlian')
  await screen.tap('罗师傅')
  // The move itself succeeds, but the tree read afterwards is refused and may still show the old
  // place. VM100005 must not go along with the second move.
  screen.reply('organize/membernottree', { code: 500, msg: '服务繁忙', data: null })
  await screen.tap('客服部')
  await screen.tap('仓库 老谭')
  await screen.tap('运营部')
  const sent = screen.sentTo('organize/memberadd')
  expect(sent.map(({ ccno }) => ccno)).toEqual(['VM100005', 'VM100006'])
})

test('nobody gets into another company by a tap on the wrong department', async () => {
  const first = await openScreen('bumenchengyuanguanlian')
  const { backend } = first
  const { units } = companiesOf(backend)
  // The copy gets another company, while the original unit stays as it was. The first screen
  // merely supplies the backend that the second one then opens with.
  units.push({ ...units[0]!, id: 599, companyId: 402, name: '直营部' })
  const screen = await openScreen('bumenchengyuanguanlian', { backend })
  await screen.tap('罗师傅')
  await screen.tap('直营部')
  expect(feedback.question!.message).toBe('罗师傅属于别的企业，仍要移到“直营部”吗？')
  // The question is still open here, so nothing may have been sent yet.
  expect(screen.sentTo('organize/memberadd')).toEqual([])
})
