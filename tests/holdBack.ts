import { vi } from 'vitest'

/** The next answer of a path is on its way until what this returns is called. */
export function holdBack(path: string) {
  const { fetch } = globalThis
  let isHeld = false
  let arrive = () => {}
  const way = new Promise<void>(resolve => {
    arrive = resolve
  })
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    const answer = await fetch(address, init)
    if (isHeld || !address.split('?')[0]!.endsWith(path)) return answer
    isHeld = true
    await way
    return answer
  })
  return arrive
}
