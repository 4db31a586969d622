import { computed, ref } from 'vue'
import type { Column } from './columns'

const WIDE = 220
/** What the distances of a column can do without. */
const SPARE = 4

/** How many times as large as drawn people have the text: phones and other apps let them choose. */
export const textSize = () => Number.parseFloat(getComputedStyle(document.body).fontSize) / 14 || 1
const total = (part: number[]) => part.reduce((sum, width) => sum + width, 0)

/** How wide the columns of a table are, which of them stay at the edge, and what stands above them. */
export function useColumnLayout<Row>(
  columns: () => readonly Column<Row>[],
  /** How many characters the longest figure of a column has, its sum among them. */
  longest: (column: number) => number,
  /** How wide the screen is, once it is known. */
  room: () => number,
) {
  const widened = ref<number>()
  const size = textSize()
  const wished = computed(() =>
    columns().map(
      ({ width }, index) =>
        // A figure is never cut: eight pixels hold a digit.
        size * (index === widened.value ? WIDE : Math.max(width, 16 + 8 * longest(index))),
    ),
  )

  /** What each column gives of its distances, so that no last figure is cut by a few pixels. */
  const squeeze = computed(() => {
    const each = (total(wished.value) - room()) / wished.value.length
    return room() && each > 0 && each <= SPARE ? each : 0
  })
  const widths = computed(() => wished.value.map(width => width - squeeze.value))

  /** Those that stay leave room for the figures that pass: beyond 60 % of the screen they pass, too. */
  const stays = (column: number) => {
    const fixed = widths.value.filter((_, at) => at <= column && (!at || columns()[at]!.fixed))
    return (
      !column || Boolean(columns()[column]!.fixed && total(fixed) <= 0.6 * (room() || Infinity))
    )
  }
  /** The room that those before this one take that stay. */
  const before = (column: number) =>
    total(widths.value.filter((_, index) => index < column && stays(index)))
  /** The last one that stays; the others pass beneath its edge. */
  const edge = computed(() =>
    columns()
      .map((_, index) => stays(index))
      .lastIndexOf(true),
  )

  const looks = computed(() =>
    columns().map(({ value, decimals, align }, index) => {
      const figure = decimals !== undefined
      return {
        class: {
          figure,
          right: align ? align === 'right' : figure,
          stays: stays(index),
          edge: index === edge.value,
          number: !value,
        },
        style: { left: stays(index) ? `${before(index)}px` : undefined },
      }
    }),
  )

  /** The titles above the titles, each as wide as the columns that share it. */
  const groups = computed(() => {
    const found: { title?: string; span: number; look: object }[] = []
    for (const [index, { group }] of columns().entries()) {
      const last = found.at(-1)
      if (group && group === last?.title) last.span++
      else found.push({ title: group, span: 1, look: looks.value[index]! })
    }
    return found.some(({ title }) => title) ? found : []
  })

  return {
    widths,
    width: computed(() => total(widths.value)),
    squeeze,
    looks,
    groups,
    /** Gives a column the room for long texts, or takes it back. */
    widen(column: number, cut: boolean) {
      if (column === widened.value) widened.value = undefined
      else if (cut) widened.value = column
    },
  }
}
