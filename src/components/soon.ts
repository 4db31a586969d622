import { afterPaint } from '@/common/afterPaint'

/**
 * Whether the app's own server answers. Code that didn't come is asked for again only then: iPhones wait
 * forever for a file that has failed twice.
 */
export const isReached = () =>
  fetch(location.pathname, { cache: 'no-store' }).then(
    () => true,
    () => false,
  )

/** Code that the first drawing need not wait for: it follows, by a weak network later. */
export async function soon<Code>(load: () => Promise<Code>): Promise<Code> {
  try {
    return await afterPaint(load)
  } catch (problem) {
    console.warn(problem)
    do await new Promise(resolve => setTimeout(resolve, 1000))
    while (!(await isReached()))
    return soon(load)
  }
}
