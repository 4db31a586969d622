import { memberService } from '@/common/requests'

/** The member service, which tells every refusal in its own words. */
export const memberCalls = memberService.with({ expired: 'refusal' })
