import { visitStorage } from '@/common/storage'

/*
 * WeChat and Alipay sign a user of the web version in on pages of their own, which open the app again
 * with a code in its address. A code that this browser did not ask for could sign the user in as
 * somebody else.
 */

/** The address that the app was opened by, before a code was taken out of it. */
export const enteredBy = location.href.split('#')[0]!

const keyOf = (provider: string) => `${provider}-state`

/** What the provider has to send back with the code; remembered where the next page can read it. */
export function askConsent(provider: string, memory = visitStorage) {
  const state = crypto.getRandomValues(new Uint32Array(4)).join('')
  memory.setItem(keyOf(provider), state)
  return state
}

/**
 * The code, taken out of the address; empty when it is not the answer to `askConsent`, or when the user
 * has declined: then the state comes back alone.
 */
export function consentCode(provider: string, parameter: string, memory = visitStorage) {
  const query = new URLSearchParams(location.search)
  const code = query.get(parameter)
  const asked = memory.getItem(keyOf(provider))
  const isAnswer = asked !== null && query.get('state') === asked
  if (!code && !isAnswer) return undefined
  memory.removeItem(keyOf(provider))
  history.replaceState(history.state, '', location.pathname + location.hash)
  return (isAnswer && code) || ''
}
