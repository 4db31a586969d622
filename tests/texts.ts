export const hidden = (element: Element) =>
  element.closest('[inert], [style*="display: none"]') !== null

/** What can be read in it, piece by piece; `within` tells it of each element in it. */
export function texts(element: Element, within: (part: Element) => string[] = texts): string[] {
  if (hidden(element)) return []
  return [...element.childNodes].flatMap(node => {
    // An amount reads as one, though it is drawn in parts.
    if (node instanceof Element) return node.matches('.money') ? [node.textContent!] : within(node)
    const text = node.nodeType === 3 ? node.textContent!.trim() : ''
    return text ? [text] : []
  })
}
