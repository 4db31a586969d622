/** The `type` of a bank account's field: some accounts have letters, and are paid under them only. */
export const accountField = (account: unknown) =>
  /\p{L}/u.test(String(account ?? '')) ? 'text' : 'digit'
