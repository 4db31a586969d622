export const WAITING = 101
export const PASSED = 100
export const REJECTED = 102

/** Where a case stands; services send the number or the text. */
const states = {
  101: { text: '处理中', look: 'warning' },
  100: { text: '已通过', look: 'success' },
  102: { text: '已驳回', look: 'danger' },
} as const

const stateOf = (state?: string | number) =>
  Object.entries(states).find(([number, { text }]) => [number, text].includes(String(state)))?.[1]

export const stateText = (state?: string | number) => stateOf(state)?.text ?? String(state ?? '')
export const stateLook = (state?: string | number) => stateOf(state)?.look ?? 'default'

export const isRejected = ({ chulizt }: { chulizt?: string | number }) =>
  Number(chulizt) === REJECTED
/** A line with an open or a passed case takes no other one. */
export const isTaken = ({ chulizt }: { chulizt?: string | number }) =>
  [100, 101].includes(Number(chulizt))
