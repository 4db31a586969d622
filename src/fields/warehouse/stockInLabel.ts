import { type Label, twoLines } from '@/common/labels/label'

/** What the label on a package says when it comes into the warehouse. */
export interface StockInLabel {
  cpName: string
  /** Supplier. */
  gys: string
  /** Spec. */
  gg: string
  /** Where it is to lie. */
  wz: string
  /** The day, and who has taken it in. */
  riQi: string
  rkr: string
  /** How many labels there are. */
  rkNums: number
}

/** A label with its place in the row: "2/5". */
export type StockInCopy = StockInLabel & { dijige: string }

/** A part of a package needs one, too. */
export function copies(label: StockInLabel): StockInCopy[] {
  const length = Math.ceil(Number(label.rkNums) || 0)
  return Array.from({ length }, (_, place) => ({ ...label, dijige: `${place + 1}/${length}` }))
}

/** As the warehouse prints it, with long names on two lines. */
export function warehouseLabel({ cpName, ...label }: StockInCopy): Label {
  const [name, rest] = twoLines(cpName, 16)
  return {
    size: [60, 40],
    texts: [
      [5, 20, 2, 2, label.wz ?? ''],
      [25, 80, 1, 1, label.gys],
      [5, 110, 1, 1, name],
      [5, 150, 1, 1, rest],
      [100, 190, 1, 1, label.gg],
      [60, 230, 1, 1, label.riQi],
      [60, 270, 1, 1, label.rkr],
      [260, 270, 1, 1, label.dijige],
    ],
  }
}

/** From here on a name would run over the edge of the supplier's label. */
const ONE_LINE = 17

export function supplierLabel(copy: StockInCopy): Label {
  if (Array.from(copy.cpName).length > ONE_LINE) return warehouseLabel(copy)
  return {
    size: [60, 40],
    texts: [
      [60, 40, 2, 2, copy.wz ?? ''],
      [60, 90, 1, 1, copy.gys],
      [60, 130, 1, 1, copy.cpName],
      [150, 170, 1, 1, copy.gg],
      [60, 210, 1, 1, copy.riQi],
      [60, 250, 1, 1, copy.rkr],
      [260, 250, 1, 1, copy.dijige],
    ],
  }
}
