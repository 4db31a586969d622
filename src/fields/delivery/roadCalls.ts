import { reportCalls as reports, storeCalls as stores } from '@/common/requests'

/** On the road the network comes and goes: after this long, another try is worth more than waiting. */
const manners = { timeout: 15_000 }

/** The services as drivers use them. */
export const storeCalls = stores.with(manners)
export const reportCalls = reports.with(manners)
