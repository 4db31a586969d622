/** Runs what can wait until the user sees something. */
export const afterPaint = (run: () => unknown) => void requestAnimationFrame(() => setTimeout(run))
