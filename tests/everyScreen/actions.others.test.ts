import { tabPages } from '@/common/navigation'
import { everyAction, panelsOf } from './actions'

/** Buyers come by the tab bar. */
everyAction([
  ...tabPages.map(page => [page, 'restaurant'] as const),
  ...panelsOf('restaurant', 'member', 'store', 'sales', 'warehouse', 'driver', 'service'),
])
