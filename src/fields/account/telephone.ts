import { memberService } from '@/common/requests'

/** The phone number that the account has; empty without one. */
export async function boundTelephone() {
  const { data } = await memberService.post<string | number | null>('member/modify/returnOldTel')
  return String(data ?? '')
}

/** Gives the account a phone number that an SMS code has proved. */
export async function bindTelephone(telephone: string, captcha: string) {
  try {
    await memberService.post('member/modify/newTelIdentify', { telephone, captcha })
  } catch (problem) {
    // The account may have the number all the same: without an answer, and when it is then refused as taken.
    const bound = await boundTelephone().catch(() => '')
    if (bound !== telephone) throw problem
  }
}
