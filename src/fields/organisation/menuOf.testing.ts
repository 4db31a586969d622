/*
 * Has the backend grant an account a token, asks it for the menu without going through a page, and
 * flattens the answer to the names of nodes without children, in the tree's order.
 */
import type { AccountName } from '@backend'
import type { OpenedScreen } from '@tests/screen'

interface Node {
  name: string
  children: Node[]
}
const leaves = (nodes: Node[]): string[] =>
  nodes.flatMap(({ name, children }) => (children.length ? leaves(children) : [name]))

/** The functions that somebody finds in the services menu. */
export async function menuOf({ backend }: OpenedScreen, account: AccountName) {
  const { token } = backend.grant(backend.member(account))
  const headers = { Authorization: token }
  const answer = await backend.fetch(
    new Request('http://x/member/menuList?groupType=30018', { headers }),
  )
  return leaves((await answer.json()).data)
}
