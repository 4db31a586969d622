import { getStored, removeStored, setStored } from './storage'

const CACHE = 'pictures'

/** Made once for each picture and kept, for a screen may still be showing it. */
const localAddresses = new Map<string, string>()

/**
 * The local copy of a picture, which outlives the run; the first call makes it. Without one, the
 * screen shows the picture from its own address.
 */
export async function getImageCache(address: string, key: string): Promise<string> {
  const place = `IMAGE_CACHE_INFO_${key}`
  try {
    const cache = await caches.open(CACHE)
    const saved = getStored(place)
    const copy = saved && (await localAddress(cache, saved))
    if (copy) return copy
    removeStored(place)

    const response = await fetch(address)
    if (response.status !== 200) return address
    await cache.put(address, response)
    setStored(place, address)
    localAddresses.delete(address)
    return (await localAddress(cache, address)) ?? address
  } catch {
    return address
  }
}

async function localAddress(cache: Cache, saved: string) {
  const picture = await cache.match(saved)
  if (picture && !localAddresses.has(saved))
    localAddresses.set(saved, URL.createObjectURL(await picture.blob()))
  return picture && localAddresses.get(saved)
}
