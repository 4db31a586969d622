import { deliveryAddresses, splitAddress } from '@/common/deliveryAddresses'
import { findPlaces } from '@/common/mapService'
import { CallError } from '@/common/requests'
import { spaced } from '@/common/spaced'
import { getDistance } from '@/common/uitls'

/** Where something may be delivered to. */
export interface Destination {
  address: string
  /** Longitude "," latitude. */
  location: string
}

/** One of several to choose from. */
export interface DestinationRow extends Destination {
  name: string
  detail: string
  kilometres?: number
}

/** The user's own addresses: none before they have signed in. */
export async function savedDestinations(): Promise<DestinationRow[]> {
  const addresses = await deliveryAddresses().catch(problem => {
    if (problem instanceof CallError && problem.message.includes('登录')) return []
    throw problem
  })
  return addresses.map(saved => {
    const { region, street } = splitAddress(saved.locationAddress)
    return {
      name: spaced(street, saved.houseNumber),
      detail: [region, saved.contactName, saved.contactPhone].join(' '),
      address: street,
      location: `${saved.longitude},${saved.latitude}`,
    }
  })
}

/** Places by name, the nearest first when the user's position is known. */
export async function foundDestinations(
  here: string | undefined,
  ...search: Parameters<typeof findPlaces>
): Promise<DestinationRow[]> {
  const places = await findPlaces(...search)
  const rows = places.map(({ name, address, adname, location }) => ({
    name,
    detail: address.includes(adname) ? address : adname + address,
    address,
    location,
    kilometres: here ? between(location, here) : undefined,
  }))
  return rows.sort((a, b) => (a.kilometres ?? 0) - (b.kilometres ?? 0))
}

function between(from: string, to: string) {
  const [lon1, lat1] = from.split(',') as [string, string]
  const [lon2, lat2] = to.split(',') as [string, string]
  return getDistance(lat1, lon1, lat2, lon2).distance
}
