import { pageEvents } from '@/common/events'
import { ownMerchants } from '@/common/ownMerchants'
import { choice } from '@/components/reports/reportFilters'
import { useScreen } from '@/components/useScreen'
import { session } from '@/state/session'

/**
 * Whose figures a screen shows: the merchant that its opener names, else the member's own. `switched`
 * runs when the switch screen has named another one; screens without it keep theirs.
 */
export function useMerchant(switched?: () => unknown) {
  const { query, listen } = useScreen()
  let chosen: string | number = ''
  if (switched)
    listen(pageEvents, 'updateData', (merchantId: number) => {
      chosen = merchantId
      switched()
    })
  return {
    get id() {
      return chosen || query.value.shid || session.shid
    },
    /** For screens whose figures don't say whose they are, where these aren't the member's own. */
    get name() {
      const { shid, shname } = query.value
      return shid && shid !== String(session.shid) ? shname : session.merchant
    },
  }
}

/** What a report shows to staff, who belong to no merchant, before they have chosen one. */
export const noMerchant = { rows: [], head: undefined, reason: '请先选择商户' }

/** Where a panel offers the merchants itself. */
export const merchantFilter = () =>
  choice('merchantId', {
    title: '选择商户',
    text: 'merchant',
    find: merchantChoices,
  })

/** The merchants whose figures the user may see. */
export const merchantChoices = () =>
  ownMerchants<{ merchantId: number; merchant: string }>({ refused: false, offline: false })
