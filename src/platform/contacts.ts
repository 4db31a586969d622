/** Somebody out of the phone's address book. */
export interface Contact {
  name: string
  phone: string
}

/** Whether there is an address book to choose from. */
export const hasContacts: boolean = false

/** Lets the user choose somebody; undefined when they back out. Rejects when the book can't be read. */
export async function pickContact(): Promise<Contact | undefined> {
  return undefined
}
