/** A sign on the map: where its foot stands, and how wide it is, in pixels. */
export interface Sign {
  x: number
  y: number
  width: number
}

const HEIGHT = 40
/** Chinese characters are as wide as they are high, others about half. */
export const signWidth = (text: string) =>
  Math.max(44, 20 + Array.from(text).reduce((sum, each) => sum + (each > '\xff' ? 16 : 9), 0))

/** Which signs would cover one another: each group is drawn as one, at the place of its first. */
export function groupSigns(signs: readonly Sign[]) {
  const groups: number[][] = []
  signs.forEach((sign, index) => {
    const group = groups.find(([first]) => {
      const other = signs[first!]!
      const near = (sign.width + other.width) / 2
      return Math.abs(sign.x - other.x) < near && Math.abs(sign.y - other.y) < HEIGHT
    })
    if (group) group.push(index)
    else groups.push([index])
  })
  return groups
}
