import { setStored, storedList } from '@/common/storage'

const KEY = 'dineValue'

/** Names of goods carry units ("斤/份"), which nobody searches for. */
export const withoutSlashes = (text: string) => text.replaceAll('/', '')

/** What was searched on this device: each word once, the newest first. */
export const searchHistory = () => [...new Set(storedList<string>(KEY))]

export function rememberSearch(text: string) {
  const word = withoutSlashes(text)
  if (word) setStored(KEY, [...new Set([word, ...searchHistory()])])
}

export const forgetSearches = () => setStored(KEY, [])
