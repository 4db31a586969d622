/**
 * What a device doesn't take, because it is full or stores nothing at all, is known until the app is
 * closed.
 */
function storageOf(name: 'localStorage' | 'sessionStorage') {
  const untaken = new Map<string, string>()
  const onDevice = <Value>(use: (storage: Storage) => Value) => {
    try {
      return use(window[name])
    } catch {
      return undefined
    }
  }
  return {
    getItem: (key: string) => untaken.get(key) ?? onDevice(storage => storage.getItem(key)) ?? null,
    setItem(key: string, text: string) {
      untaken.set(key, text)
      onDevice(storage => {
        storage.setItem(key, text)
        untaken.delete(key)
      })
    },
    removeItem(key: string) {
      untaken.delete(key)
      onDevice(storage => storage.removeItem(key))
    },
    keys: () => [...new Set([...untaken.keys(), ...(onDevice(Object.keys) ?? [])])],
  }
}

/** Texts that outlive the run. */
export const deviceStorage = storageOf('localStorage')
/** Texts that last as long as the browser's tab, also while another site is open in it. */
export const visitStorage = storageOf('sessionStorage')

/** A value that outlives the run: a key nobody wrote reads as undefined. */
export function getStored<T = string>(key: string): T | undefined {
  const text = deviceStorage.getItem(key)
  if (text === null) return undefined
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

/** What is no list, from an older version or a wrong reply, counts as nothing. */
export function storedList<T>(key: string): T[] {
  const value = getStored<unknown>(key)
  return Array.isArray(value) ? value.filter(one => one !== null) : []
}

export const setStored = (key: string, value: unknown) =>
  deviceStorage.setItem(key, JSON.stringify(value ?? null))

export const removeStored = (key: string) => deviceStorage.removeItem(key)

/** Forgets everything but these. */
export function keepStored(keys: RegExp) {
  for (const key of deviceStorage.keys()) if (!keys.test(key)) removeStored(key)
}

/** Everything but these, which is no longer stored then. */
export function takeStored(but: RegExp) {
  const keys = deviceStorage.keys().filter(key => !but.test(key))
  const taken = Object.fromEntries(keys.map(key => [key, getStored<unknown>(key)]))
  keys.forEach(removeStored)
  return taken
}
