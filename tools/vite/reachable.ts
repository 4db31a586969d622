import {
  type AttributeNode,
  type DirectiveNode,
  type ElementNode,
  ElementTypes,
  type NodeTransform,
  NodeTypes,
} from '@vue/compiler-core'

const BY_THEMSELVES = ['button', 'a', 'input', 'textarea', 'select', 'label', 'summary']

/** Their rows and cells would no longer be those of a table. */
const IN_TABLES = ['tr', 'td', 'th']

/** Components that see to no keys: their outermost element hears the taps, and may have buttons in it. */
const HEARD_FROM_OUTSIDE = /(Card|Row|Line|Head|Tag|Badge|NoticeBar|SwipeItem)$/
const PICTURES = /(LazyLoad|Picture)$/

/**
 * Rows and cards that hear taps can be reached by keys, too; `app/keysAndKeyboard` taps them by Enter.
 * Screen readers look for nothing within a button: what has buttons of its own is a link.
 */
export const reachable: NodeTransform = node => {
  if (node.type !== NodeTypes.ELEMENT || !hears(node, 'click')) return
  const isPart = node.tagType === ElementTypes.COMPONENT
  const isPicture = isPart && PICTURES.test(node.tag)
  if (isPart ? !isPicture && !HEARD_FROM_OUTSIDE.test(node.tag) : BY_THEMSELVES.includes(node.tag))
    return
  // They say nothing.
  if (isPicture) add(node, 'aria-label', '图片')
  add(node, 'tabindex', '0')
  if (!IN_TABLES.includes(node.tag))
    add(node, 'role', isPart || hasControls(node) ? 'link' : 'button')
}

const hears = ({ props }: ElementNode, event?: string) =>
  props.some(
    prop =>
      prop.type === NodeTypes.DIRECTIVE &&
      prop.name === 'on' &&
      prop.exp &&
      (!event || prop.arg?.loc.source === event),
  )

const hasControls = ({ children }: ElementNode): boolean =>
  children.some(
    child =>
      child.type === NodeTypes.ELEMENT &&
      (child.tag === 'slot' ||
        BY_THEMSELVES.includes(child.tag) ||
        hears(child) ||
        child.props.some(prop => ['model', 'model-value'].includes(nameOf(prop))) ||
        hasControls(child)),
  )

const nameOf = (prop: AttributeNode | DirectiveNode) =>
  (prop.type === NodeTypes.DIRECTIVE && prop.arg?.loc.source) || prop.name

function add({ props, loc }: ElementNode, name: string, content: string) {
  const value = { type: NodeTypes.TEXT as const, content, loc }
  if (!props.some(prop => nameOf(prop) === name))
    props.push({ type: NodeTypes.ATTRIBUTE, name, nameLoc: loc, value, loc })
}
