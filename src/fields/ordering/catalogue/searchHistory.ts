import { setStored, storedList } from '@/common/storage'

/** A searched word and the industry it was searched in; one list for all of them, newest first. */
interface SearchHistoryEntry {
  text: string
  hyid: string
}

const KEY = 'value'

export const withoutMarkup = (text: string) => text.replace(/<[^>]*>/g, '')
/** Words are searched without the slash of units. */
const plain = (text: string) => withoutMarkup(text).replaceAll('/', '')

/** Each word once for each industry, where it stands first. */
const tidy = (entries: SearchHistoryEntry[]) =>
  entries
    .map(entry => ({ ...entry, text: plain(entry.text) }))
    .filter(
      ({ text, hyid }, place, all) =>
        place === all.findIndex(other => other.text === text && other.hyid === hyid),
    )

export const searchHistory = () => tidy(storedList<SearchHistoryEntry>(KEY))

export function rememberSearch(text: string, hyid: string) {
  const entries = tidy([{ text, hyid }, ...searchHistory()])
  setStored(KEY, entries)
  return entries
}
