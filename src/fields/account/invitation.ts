import { pageStack, type Query } from '@/common/navigation'
import { getStored, removeStored, setStored } from '@/common/storage'

const KEY = 'companyInvitation'

/** The mini program signs in on a page of its own and then opens the home page: an invitation waits for it. */
export function keepInvitation() {
  const page = pageStack.pages.find(({ address }) => address === '/pages/management/addcompany')
  if (page) setStored(KEY, page.query)
  else removeStored(KEY)
}

/** Before the sign-in: what a guest leaves on the device goes with it. */
export function takeInvitation() {
  const invitation = getStored<Query>(KEY)
  removeStored(KEY)
  return invitation
}
