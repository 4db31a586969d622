import { reportCalls } from '@/common/requests'

/** A card that earnings are paid to. Its number has up to 19 digits, more than a number can hold. */
export interface BankCard {
  accountId: string | number
  bankAccount: string
  bankName?: string
  peopleName?: string
  /** 100 for the one that is paid to. */
  isxz: string | number
}

export async function bankCards() {
  const { data } = await reportCalls.post<BankCard[] | null>('/NewAllOrder/GetBankCard')
  return (data ?? []).map(card => ({ ...card, bankAccount: String(card.bankAccount ?? '') }))
}
