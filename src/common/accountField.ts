/** Without what it was pasted with. Some accounts have letters, and are paid under them only. */
export const accountNumber = (account: unknown) => String(account ?? '').replace(/[^a-z\d]/gi, '')

/** What makes a `Field` one of a bank account: letters are pasted, or typed beside others. */
export const accountField = (account: unknown) =>
  ({
    formatter: accountNumber,
    inputmode: /[a-z]/i.test(accountNumber(account)) ? 'text' : 'numeric',
  }) as const
