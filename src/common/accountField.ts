/** Without what it was pasted with. Some accounts have letters, and are paid under them only. */
export function accountNumber(account: unknown) {
  const text = String(account ?? '')
  // Whoever is paid by Alipay may have a mail address there.
  return text.includes('@') ? text : text.replace(/[^a-z\d]/gi, '')
}

/** What makes a `Field` one of a bank account: letters are pasted, or typed beside others. */
export const accountField = (account: unknown) =>
  ({
    formatter: accountNumber,
    inputmode: /[a-z]/i.test(accountNumber(account)) ? 'text' : 'numeric',
  }) as const
