import type { AccountName, Backend } from '@backend'

/** What somebody's call answers, past any screen: a colleague's, or the customer's who feels what was set. */
export async function send(backend: Backend, as: AccountName, path: string, data: object = {}) {
  const Authorization = backend.grant(backend.member(as)).token
  const headers = { Authorization, 'content-type': 'application/json' }
  const sent = { method: 'POST', headers, body: JSON.stringify(data) }
  return (await backend.fetch(new Request(`http://services/${path}`, sent))).json()
}
