import { reportService } from '@/common/requests'

/** These screens show every refusal as the service words it, an expired login included. */
export const customerReports = reportService.with({ expired: 'refusal' })
