/** Key-value storage that outlives the run: a key nobody wrote reads as undefined. */
export function getStored<T = string>(key: string): T | undefined {
  const text = localStorage.getItem(key)
  if (text === null) return undefined
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

export const setStored = (key: string, value: unknown) =>
  localStorage.setItem(key, JSON.stringify(value ?? null))

export const removeStored = (key: string) => localStorage.removeItem(key)

/** Forgets everything but these. */
export function keepStored(keys: RegExp) {
  for (const key of Object.keys(localStorage)) if (!keys.test(key)) removeStored(key)
}

/** Everything but these, which is no longer stored then. */
export function takeStored(but: RegExp) {
  const keys = Object.keys(localStorage).filter(key => !but.test(key))
  const taken = Object.fromEntries(keys.map(key => [key, getStored<unknown>(key)]))
  keys.forEach(removeStored)
  return taken
}
