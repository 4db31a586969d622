import { createSimpleExpression, type NodeTransform, NodeTypes } from '@vue/compiler-core'

const FIELDS = ['Field', 'Search', 'SearchField', 'Stepper']

/** The components give an `aria-label` to the row around a field; `v-named` hands it to the field itself. */
export const named: NodeTransform = node => {
  if (node.type !== NodeTypes.ELEMENT || !FIELDS.includes(node.tag)) return
  for (const prop of node.props) {
    const exp =
      prop.type === NodeTypes.ATTRIBUTE
        ? prop.name === 'aria-label' && createSimpleExpression(prop.value?.content ?? '', true)
        : prop.arg?.loc.source === 'aria-label' && prop.exp
    if (!exp) continue
    const directive = { name: 'named', arg: undefined, modifiers: [], loc: prop.loc }
    node.props.push({ type: NodeTypes.DIRECTIVE, exp, ...directive })
    return
  }
}
