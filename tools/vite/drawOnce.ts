/**
 * Stands in for Vue where a page is drawn once, before Vue itself is here: compiled templates make plain
 * elements, and nothing changes afterwards. What is missing here, the build names. Props come as they are
 * written: a flag is `:flag="true"`.
 */
type Part = Node | string
type Props = Record<string, unknown> | null
interface Component {
  __scopeId?: string
  setup(props: Props, context: object): (page: object, cache: unknown[]) => Element
}

export const Fragment = 'fragment'
export const defineComponent = (component: Component) => component
export const computed = <Value>(read: () => Value) => ({
  get value() {
    return read()
  },
})
export const unref = <Value>(value: Value | { value: Value }) =>
  value && typeof value === 'object' && 'value' in value ? value.value : value

export const openBlock = () => {}
export const toDisplayString = (value: unknown) => String(value ?? '')
export const createTextVNode = (text = ' ') => text
export const createCommentVNode = () => ''
export const normalizeStyle = (style: object) => style
export const renderList = (list: object, draw: (one: unknown, name: string | number) => Part) =>
  Array.isArray(list) ? list.map(draw) : Object.entries(list).map(([name, one]) => draw(one, name))

/** What templates may read without an import. */
const globalProperties = {}
/** Marks the elements of the component that is being drawn, for its own styles. */
let scope = ''

export function createElementVNode(tag: string, props?: Props, children?: Part | Part[] | null) {
  const parts = [children ?? []].flat(2)
  if (tag === Fragment) {
    const fragment = document.createDocumentFragment()
    fragment.append(...parts)
    return fragment
  }
  const element = document.createElement(tag)
  if (scope) element.setAttribute(scope, '')
  for (const [name, value] of Object.entries(props ?? {})) {
    if (name === 'style') Object.assign(element.style, value)
    else if (name !== 'key' && !name.startsWith('on')) element.setAttribute(name, String(value))
  }
  element.append(...parts)
  return element
}
export { createElementVNode as createElementBlock }

export function createVNode({ __scopeId = '', setup }: Component, props: Props = {}) {
  const outer = scope
  scope = __scopeId
  const element = setup(props, {})(globalProperties, [])
  scope = outer
  if (outer) element.setAttribute(outer, '')
  return element
}
export { createVNode as createBlock }

export const createApp = (component: Component, props: Props) => ({
  config: { globalProperties },
  mount: (place: Element) => place.replaceChildren(createVNode(component, props)),
})
