import { storeCalls } from '@/common/requests'

/** A driver's papers as the service answers them; pictures are names joined by ",". */
export interface TaxiDriverRecord {
  driverId?: string | number
  cityId?: string
  cityName?: string
  contacts?: string
  tel?: string
  driverAge?: string | number
  carAreaId?: string | number
  /** The plate's area, "·" and its number. */
  carNo?: string
  /** The side with the portrait; the form sends it as `idcard_Back`. */
  IDCard_Back?: string
  /** The side with the emblem. */
  IDCard_Front?: string
  driverCard?: string
  carCard?: string
  serviceSuperviseCard?: string
  carPictures?: string
}

/** What a step tells the form that it was opened from. */
export interface SavedDriver {
  id: string | number
  /** The record that the form had; none before the first save. */
  of: string | number
  /** What the form was opened for. */
  loadIndex: number
}

/** What is typed into a step; that of a new application also before its first save has created the record. */
export const stepDraft = (step: number, driverId: string | number = '') =>
  `driver,${driverId},${step}`

export const picturesOf = (names?: string | null) => (names ?? '').split(',').filter(Boolean)

export async function driverDetail(driverId: string | number) {
  const path = '/merchant/driver/driverDetail'
  // All papers go back with each save: an answer without any would wipe them.
  return (await storeCalls.get<TaxiDriverRecord[]>(path, { driverId }, { needsData: true })).data[0]
}

/** Saves the whole record; answers its id, which the first save creates. */
export const saveDriver = ({ IDCard_Back, IDCard_Front, cityName, ...record }: TaxiDriverRecord) =>
  storeCalls.post<string | number>(
    '/merchant/driver/submitDriver',
    { ...record, idcard_Back: IDCard_Back ?? '', idcard_Front: IDCard_Front ?? '' },
    record.driverId ? {} : { once: '司机资料' },
  )

/** The steps of a driver's application; `done` reads them off the record. */
export const driverSteps: {
  title: string
  hint: string
  done: (driver: TaxiDriverRecord) => boolean
}[] = [
  {
    title: '身份认证',
    hint: '本人身份证正反面',
    done: driver =>
      Boolean(driver.IDCard_Back && driver.IDCard_Front && driver.tel && driver.contacts),
  },
  {
    title: '驾驶证',
    hint: '准驾车型：至少包含A1、A2、B1、B2',
    done: ({ driverCard, driverAge }) => Boolean(driverCard && driverAge),
  },
  { title: '行驶证', hint: '', done: ({ carCard }) => Boolean(carCard) },
  {
    title: '服务监督卡',
    hint: '驾驶员的服务监督卡',
    done: ({ serviceSuperviseCard }) => Boolean(serviceSuperviseCard),
  },
  {
    title: '车辆照片',
    hint: '请使用真实照片,座位数7座及以下',
    done: ({ carPictures, carNo }) => Boolean(carPictures && carNo),
  },
]
