import { phone } from './ownPlugins'

export type { Contact } from '../contacts'

export const hasContacts: boolean = true

export async function pickContact() {
  const { contact } = await phone.pickContact()
  // Address books group the digits as they like; an entry may lack either.
  return (
    contact && { name: contact.name ?? '', phone: (contact.phone ?? '').replace(/[^\d+]/g, '') }
  )
}
