/*
 * Reads and saves the member's own addresses at the ride service, and searches places by name
 * through the map service. Coordinates are passed on as they come, as text or number, and
 * distances are worked out only when a start is known.
 */
import { findPlaces } from '@/common/mapService'
import { getDistance } from '@/common/uitls'
import { taxi } from './records'

export const HOME = 1
export const COMPANY = 2

/** The member's home or company, as the ride service keeps it. */
export interface RideAddress {
  tagId: number | string
  address: string
  longitude: number | string
  latitude: number | string
  deliverAddressId?: number | string
}

/**
 * Keys are turned into numbers, so a tag that comes as '1' is found under 1. Records without an
 * address are dropped first, so a later empty one can't displace an earlier one that is filled.
 */
export async function rideAddresses() {
  const path = 'addressmanager/gettaketaxiaddress'
  const { data } = await taxi.form<RideAddress[] | null>(path, {}, { refused: false })
  // A later record of the same kind takes the place of the earlier one.
  return new Map((data ?? []).filter(({ address }) => address).map(row => [Number(row.tagId), row]))
}

/**
 * The same call saves and removes: `operate` is 1 and the record's id goes along only for a
 * removal.
 */
export const saveRideAddress = (address: RideAddress, remove?: boolean) =>
  taxi.post('addressmanager/deliveryaddressoperate', {
    tagId: address.tagId,
    locationAddress: address.address,
    longitude: address.longitude,
    latitude: address.latitude,
    operate: remove ? 1 : '',
    ...(remove && { deliverAddressId: address.deliverAddressId }),
  })

export interface RidePlace {
  name: string
  detail: string
  longitude: string
  latitude: string
  /** From the start, where that is known. */
  distance?: number
}

interface Start {
  latitude: number
  longitude: number
}
export const distanceTo = (
  { latitude, longitude }: Pick<RidePlace, 'latitude' | 'longitude'>,
  from?: Start,
): number | undefined =>
  from && getDistance(from.latitude, from.longitude, latitude, longitude).distance

/** Places by their names in one city. */
export async function searchPlaces(
  word: string,
  city: string,
  page: number,
  size: number,
  from?: Start,
): Promise<RidePlace[]> {
  // An empty word has nothing to look for, so the map service isn't called.
  if (!word) return []
  const found = await findPlaces(word, city, page, size)
  return (found ?? []).map(({ name, pname, cityname, address, location }) => {
    // The map service puts the longitude first: '120.1,30.2' gives longitude 120.1 and latitude
    // 30.2.
    const [longitude = '', latitude = ''] = location.split(',')
    return {
      name,
      detail: `${pname}${cityname}${address}`,
      longitude,
      latitude,
      distance: distanceTo({ latitude, longitude }, from),
    }
  })
}
