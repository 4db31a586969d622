const PATIENCE = 3000

/** Waits for work whose failure or silence must not keep anybody from signing in or out. */
export const patiently = (work: Promise<unknown>) =>
  Promise.race([work.catch(() => {}), new Promise(resolve => setTimeout(resolve, PATIENCE))])
