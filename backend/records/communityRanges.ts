import { offlineStores } from './stores'

/** The communities that buy together, and how many metres around each belong to it. */
export const communityRanges = () =>
  offlineStores.map(store => ({
    communityId: store.communityId,
    communityName: store.communityName,
    communityAddress: store.address,
    communityRange: 2000,
    latitude: store.latitude,
    longitude: store.longitude,
  }))
