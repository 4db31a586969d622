const PATIENCE = 3000

/** Waits for work whose failure or silence must not keep anybody from signing in or out. */
export const briefly = <Result>(work: Promise<Result>): Promise<Result | undefined> =>
  Promise.race([
    work.catch(() => undefined),
    new Promise<undefined>(resolve => setTimeout(resolve, PATIENCE)),
  ])
