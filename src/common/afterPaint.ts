/** Runs what can wait until the user sees something. */
export const afterPaint = <Result>(run: () => Result | Promise<Result>) =>
  new Promise<Result>(resolve => {
    requestAnimationFrame(() => setTimeout(() => resolve(run())))
  })
