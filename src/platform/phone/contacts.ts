import { phone } from './ownPlugins'

export type { Contact } from '../contacts'

export const hasContacts: boolean = true

export const pickContact = async () => (await phone.pickContact()).contact
