/*
 * Small trees go through sectionsOf, and their outline is compared as text, one string for each
 * section or loose function.
 */
import { expect, test } from 'vitest'
import { type FunctionNode, sectionsOf } from './functions'

const node = (name: string, ...children: FunctionNode[]): FunctionNode => ({
  id: name,
  name,
  component: children.length ? '' : name,
  children,
})
const [a, b, c] = [node('a'), node('b'), node('c')] as const
/**
 * A section reads as its name and then its children, so a and c gathered under 其他功能 give "其他功能 a
 * c".
 */
const shape = (nodes: FunctionNode[]) =>
  nodes.map(({ name, children }) => [name, ...(children ?? []).map(child => child.name)].join(' '))

test.each([
  ['loose functions only: flat', [a, b], ['a', 'b']],
  ['sections only', [node('货架', a), node('配送', b)], ['货架 a', '配送 b']],
  ['loose ones gather at the end', [a, node('货架', b), c], ['货架 b', '其他功能 a c']],
  [
    'with what the service puts there',
    [node('其他功能', a), node('货架', b), c],
    ['货架 b', '其他功能 a c'],
  ],
  ['no functions: the group itself', [], ['商户']],
])('%s', (_, nodes, shown) => {
  expect(shape(sectionsOf(nodes, node('商户')))).toEqual(shown)
})
