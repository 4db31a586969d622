import { storeService } from '@/common/requests'
import { session } from '@/state/session'

/** Finished orders have a service that takes the login by a name of its own, as it is at each call. */
export const doneOrders = storeService.with({
  headers: {
    get cokieid() {
      return session.token
    },
  },
})
