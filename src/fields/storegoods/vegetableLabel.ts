import { gradeMark, type Label } from '@/common/labels/label'

/** What the label on a crate of vegetables says. */
export interface VegetableLabel {
  /** The code, printed large. */
  bm: string
  cpName: string
  /** Spec and grade. */
  gg: string
  pj: string
  /** Date. */
  rq: string
  shName: string
  /** Which copy it is: "2/5". */
  zhi: string
}

export const vegetableLabel = ({ bm, cpName, gg, pj, rq, shName, zhi }: VegetableLabel): Label => ({
  size: [60, 40],
  texts: [
    [20, 40, 1, 1, zhi],
    [120, 60, 1, 1, `${gg}  ${rq}`],
    [20, 100, 1, 1, `${gradeMark(pj)}  ${cpName}`],
    [150, 150, 2, 2, bm],
    [150, 200, 2, 2, shName],
  ],
})
