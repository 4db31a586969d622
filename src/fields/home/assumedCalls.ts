import { reportCalls } from '@/common/assumedServices'

/** Calls that the services do not name yet: to be replaced here, and only here. */

/** The industries of the top bar in their new order. */
export const sortIndustries = (hyids: (string | number)[]) =>
  reportCalls.post('/offline/sortIndustry', { hyids: hyids.join(',') })

/** The industry groups in their new order. */
export const sortIndustryGroups = (lbIds: number[]) =>
  reportCalls.post('/offline/sortIndustryCategory', { lbIds: lbIds.join(',') })

/** Names a group; without a number it is a new one. */
export const saveIndustryGroup = (lbName: string, lbId?: number) =>
  reportCalls.post(
    '/offline/saveIndustryCategory',
    { lbId: lbId ?? '', lbName },
    { once: lbId === undefined ? lbName : undefined },
  )
