/** When the buyer of an order comes. */
export interface Visit {
  expectDate?: string
  expectTime?: string
  /** Until when a room is booked. No service has confirmed this name, which the booking goes by. */
  deadLine?: string
}

export function visitFacts({ expectDate, expectTime, deadLine }: Visit) {
  const value = [expectDate, expectTime].filter(Boolean).join(' ')
  if (!deadLine) return [{ title: '预计到店', value }]
  return [
    { title: '入住', value },
    { title: '离店', value: deadLine },
  ]
}
