export const hidden = (element: Element) =>
  element.closest('[inert], [style*="display: none"]') !== null

/** What can be read in it, piece by piece; `also` adds what an element says without words. */
export function texts(element: Element, also?: (one: Element) => string[]): string[] {
  if (hidden(element)) return []
  const pieces = [...element.childNodes].flatMap(node => {
    // An amount reads as one, though it is drawn in parts.
    if (node instanceof Element)
      return node.matches('.money') ? [node.textContent!] : texts(node, also)
    const text = node.nodeType === 3 ? node.textContent!.trim() : ''
    return text ? [text] : []
  })
  return also ? [...also(element), ...pieces] : pieces
}
