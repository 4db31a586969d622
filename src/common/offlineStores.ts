import { ref } from 'vue'
import { session } from '@/state/session'
import { isYes } from './flags'
import { patiently } from './patiently'
import { nightDay } from './period'
import { REPEATED, reportCalls } from './requests'
import { forgetStart } from './startAnswers'
import { getStored, removeStored, setStored } from './storage'

/** A self-service store as listed for its staff. */
export interface OfflineStore {
  offlineStoreId: string | number
  offlineStoreName: string
  serialNum?: string
  /** 100 marks the user's current store. */
  selected?: string | number
  /** 100 for the store of a union merchant. */
  islianheshangjia?: string | number
  shopid?: string | number
  longitude?: string | number
  latitude?: string | number
}

/** As the lists to choose from title it. */
export const numberedName = ({ serialNum, offlineStoreName }: OfflineStore) =>
  [serialNum, offlineStoreName].filter(Boolean).join('--')

/** How many screens are finding out which store is the user's. */
export const storeSearches = ref(0)

const storelessIn = ref<number>()
/** The service has said in this visit that the user has no store: there is none to choose. */
export const worksNowhere = () => storelessIn.value === session.visit

/** The stores that the user works for, searched by number or name. */
export async function offlineStoreList(keyword = '') {
  const { visit } = session
  const { data } = await patiently(() =>
    reportCalls.get<OfflineStore[] | null>(
      'offline/switch/offlineStoreList',
      { keyword },
      { unsaid: REPEATED },
    ),
  )
  if (!keyword) storelessIn.value = data?.length ? undefined : visit
  return data ?? []
}

/** The one that the user works for: a single one needn't be chosen. */
export const currentStore = (stores: readonly OfflineStore[]) =>
  stores.length > 1 ? stores.find(({ selected }) => isYes(selected)) : stores[0]

/** Which store the user has last chosen on this device: their other phone may choose another one. */
let chosenHere = ''
const asChosenHere = ({ offlineStoreId }: OfflineStore) => `${session.visit} ${offlineStoreId}`
export const isChosenHere = (store: OfflineStore) => asChosenHere(store) === chosenHere

/** Where somebody has chosen to work, and on which day: phones close the app in the middle of that. */
const CHOSEN = 'storeChosen'
const asChosen = (id: OfflineStore['offlineStoreId']) => `${nightDay()} ${id}`
export const worksInChosen = () => Boolean(getStored(CHOSEN)?.startsWith(nightDay()))
export function workIn(store: OfflineStore) {
  setStored(CHOSEN, asChosen(store.offlineStoreId))
  return offlineStoreSelected(store)
}

/** Makes a store the user's current one, on every screen; answers the service's confirmation. */
export function offlineStoreSelected(store: OfflineStore) {
  const { offlineStoreId } = store
  // Whoever buys in another store doesn't stay there to work.
  if (getStored(CHOSEN) !== asChosen(offlineStoreId)) removeStored(CHOSEN)
  chosenHere = asChosenHere(store)
  return reportCalls
    .post<string>('offline/switch/offlineStoreSelected', { offlineStoreId }, { send: 'query' })
    .finally(forgetStart)
}
