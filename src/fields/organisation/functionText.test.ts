/*
 * Checks how a typed line is split into a node's fields, with and without its former name, and how
 * a node becomes a line.
 */
import { expect, test } from 'vitest'
import { nodeFields, nodeText } from './functionText'

test.each([
  ['group', 'Velmora生鲜-index-apps-o', '', ['Velmora生鲜', 'index', 'apps-o']],
  ['group', '客户-新-kehu-orders-o', '客户-新', ['客户-新', 'kehu', 'orders-o']],
  ['group', '改名-kehu-', '客户-新', ['改名', 'kehu', '']],
  ['group', '改名', '客户', ['改名']],
  ['group', '客户-新', '客户-新', ['客户-新']],
  ['group', '客户-kehu', '', ['客户', 'kehu']],
  ['event', '咨询电话-business:customer-service', '', ['咨询电话', 'business:customer-service']],
  ['event', '-business:x', '', ['', 'business:x']],
] as const)('%s "%s" after "%s" means %j', (kind, text, before, parts) => {
  // Values alone are compared, so the order in which nodeFields fills its keys counts too.
  expect(Object.values(nodeFields(kind, text, before))).toEqual(parts)
})

test('a node without an icon leaves its place empty', () => {
  expect(nodeText('group', { id: 1, name: '生鲜', component: 'index' })).toBe('生鲜-index-')
})
