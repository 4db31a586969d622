/**
 * What the buyer has seen and agreed to on the way from 去支付 to an order. The checks on that way run twice, as the sheet
 * with the ways to pay may stand open for long: what has changed since the first time is found by the names under which it
 * is noted.
 */
export class Seen {
  private readonly noted = new Map<string, unknown>()
  private readonly agreed = new Set<string>()

  /**
   * What stood there first. It is noted before it is read again, and only if it is here: a late first answer is no
   * change.
   */
  first<Value>(what: string, now: Value): Value {
    if (now !== undefined && !this.noted.has(what)) this.noted.set(what, now)
    return this.noted.has(what) ? (this.noted.get(what) as Value) : now
  }

  /** Nobody is asked the same twice. */
  async agrees(question: string, ask: () => unknown) {
    if (!this.agreed.has(question) && (await ask())) this.agreed.add(question)
    return this.agreed.has(question)
  }
}
