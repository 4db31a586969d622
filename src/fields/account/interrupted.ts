import { type PageEntry, pageStack } from '@/common/navigation'
import { getStored, removeStored, setStored } from '@/common/storage'

const KEY = 'interrupted'
/** Nobody signs in for longer: later they have come for something else. */
const HOLDS = 3_600_000

type Interrupted = Pick<PageEntry, 'address' | 'query'>

/**
 * The mini program signs in on a page of its own and then opens the home page: what the user came from waits for it,
 * such as a friend's bill, an invitation or goods that somebody has shared.
 */
export function keepInterrupted() {
  const { address, query } = pageStack.pages.at(-2) ?? {}
  if (address) setStored(KEY, { address, query, at: Date.now() })
  else removeStored(KEY)
}

/** Before the sign-in: what a guest leaves on the device goes with it. */
export function takeInterrupted(): Interrupted | undefined {
  const page = getStored<Interrupted & { at: number }>(KEY)
  removeStored(KEY)
  return page && Date.now() - page.at < HOLDS ? page : undefined
}
