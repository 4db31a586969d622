import { afterPaint } from '@/common/afterPaint'

/** Whether the server names newer code than this page: the files of this version are gone. */
async function hasChanged() {
  const begin = document.querySelector('script[type=module]')?.getAttribute('src')
  if (!begin) return false
  const page = await fetch(location.pathname, { cache: 'no-store' })
  if (!page.ok) throw new Error(`The page is not to be had: ${page.status}`)
  return !(await page.text()).includes(begin)
}
export const isReplaced = () => hasChanged().catch(() => false)

/**
 * Whether code that didn't come can be asked for again. iPhones wait forever for a file that has failed
 * twice, and take a prepared one for missing, even after a reload, until it was fetched in another way.
 */
export async function canAskAgain() {
  const prepared = document.querySelectorAll<HTMLLinkElement>('link[rel=modulepreload]')
  try {
    if (await hasChanged()) location.reload()
    await Promise.all([...prepared].map(({ href }) => fetch(href)))
    return true
  } catch {
    return false
  }
}

let asking: Promise<void> | undefined
async function untilItCanBeAsked() {
  do await new Promise(resolve => setTimeout(resolve, 1000))
  while (!(await canAskAgain()))
  asking = undefined
}

/** Code that the first drawing need not wait for: it follows, by a weak network later. */
export async function soon<Code>(load: () => Promise<Code>): Promise<Code> {
  try {
    return await afterPaint(load)
  } catch (problem) {
    console.warn(problem)
    asking ??= untilItCanBeAsked()
    await asking
    return soon(load)
  }
}
