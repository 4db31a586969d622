import { pageEvents } from '@/common/events'
import { YES } from '@/common/flags'
import { storeService } from '@/common/requests'
import { setStored } from '@/common/storage'
import { silent } from './member'

interface Advert {
  /** A picture's stored name, or the words of a slogan. */
  neirong: string
  shuoming: string
  shengxiaoshu?: string | number
}

const PICTURE = 30194
const SLOGAN = 30193

async function enabled(type: number) {
  const { data } = await storeService.post<Advert[] | null>(
    'advertisementSet/query',
    { state: YES, type },
    silent,
  )
  return data ?? []
}

/** Keeps the platform's adverts where the slogan header and the adverts in lists find them. */
export async function getguanggao() {
  try {
    const pictures = await enabled(PICTURE)
    if (pictures[0]) setStored('jiange', pictures[0].shengxiaoshu)
    const different = new Map(
      pictures.map(({ neirong, shuoming }) => [
        JSON.stringify([neirong, shuoming]),
        { neirong, shuoming },
      ]),
    )
    setStored('images', [...different.values()])
  } finally {
    await getGunangGaoTowe()
  }
}

export async function getGunangGaoTowe() {
  const slogans = await enabled(SLOGAN)
  setStored(
    'neirongsq',
    slogans.map(({ neirong }) => neirong),
  )
  pageEvents.emit('contentText')
}
