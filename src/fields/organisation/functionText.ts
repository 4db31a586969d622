import type { FunctionNode, NodeFields } from './assumedCalls'

/** What a tree of functions holds: entries that open a panel, events with a path, or applications. */
export type FunctionKind = 'group' | 'event' | 'app'

export const kindOf = ({ code, component }: FunctionNode): FunctionKind =>
  code ? 'event' : component ? 'group' : 'app'

/** A node in one line, its parts joined by "-". */
export function nodeText(kind: FunctionKind, { name, component, iconName, code }: FunctionNode) {
  const parts = { group: [name, component, iconName], event: [name, code], app: [name] }[kind]
  return parts.map(part => part ?? '').join('-')
}

/**
 * Reads such a line again, as far as it goes: whoever types a name alone means the name alone. Icons and codes
 * may hold a "-" of their own, and so may the name that the node has already.
 */
export function nodeFields(kind: FunctionKind, text: string, before = ''): NodeFields {
  if (kind === 'app') return { label: text.trim() }
  const keeps = before && (text === before || text.startsWith(`${before}-`))
  const [first = '', ...others] = text.split('-')
  const label = (keeps ? before : first).trim()
  if (keeps ? text === before : !others.length) return { label }
  const rest = keeps ? text.slice(before.length + 1) : others.join('-')
  if (kind === 'event') return { label, code: rest.trim() }
  const [component = '', ...icon] = rest.split('-')
  const iconName = icon.length ? { iconName: icon.join('-').trim() } : {}
  return { label, component: component.trim(), ...iconName }
}
