import { reportCalls } from '@/common/requests'
import { useLoad } from '@/components/useLoad'

type Id = string | number

/** The shelves of a store. */
export const useShelves = (tydId: Id) =>
  useLoad(async () => {
    const path = '/experienceshopreplenishment/shelvesSelect'
    return (
      (await reportCalls.get<{ shelfId: Id; shelfName?: string }[] | null>(path, { tydId })).data ??
      []
    )
  }, [])
