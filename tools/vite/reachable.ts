import { type NodeTransform, NodeTypes } from '@vue/compiler-core'

const BY_THEMSELVES = ['button', 'a', 'input', 'textarea', 'select', 'label', 'summary']

/** Rows and cards that hear taps can be reached by keys, too; `app/keysAndKeyboard` taps them by Enter. */
export const reachable: NodeTransform = node => {
  if (node.type !== NodeTypes.ELEMENT || node.tagType || BY_THEMSELVES.includes(node.tag)) return
  const heard = node.props.some(
    prop =>
      prop.type === NodeTypes.DIRECTIVE &&
      prop.name === 'on' &&
      prop.exp &&
      prop.arg?.loc.source === 'click',
  )
  const { loc } = node
  const value = { type: NodeTypes.TEXT as const, content: '0', loc }
  if (heard && !node.props.some(({ loc }) => loc.source.includes('tabindex')))
    node.props.push({ type: NodeTypes.ATTRIBUTE, name: 'tabindex', nameLoc: loc, value, loc })
}
