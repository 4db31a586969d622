import type { Platform } from '../platform'

const makePrintedLabels = () => new Set<string>()

/** Whose labels are printed, by kind, day and id: "box 2026-12-22 880001". */
export const printedLabelsOf = (platform: Platform) => platform.keep(makePrintedLabels)
