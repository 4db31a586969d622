/** Works out what a cashier has typed: numbers, + − × ÷ and brackets. Undefined when it makes no sense. */
export function evaluate(text: string): number | undefined {
  const tokens = text.match(/\d+\.?\d*|\.\d+|[-+×÷()]/g) ?? []
  // The pattern skips characters it doesn't know, so the joined tokens then differ from the text:
  // '2 3' gives '23' and is refused.
  if (!tokens.length || tokens.join('') !== text) return undefined
  let place = 0
  const taken = (sign: string) => tokens[place] === sign && ++place > 0

  function value(): number {
    if (taken('-')) return -value()
    if (taken('(')) {
      const inner = total()
      return taken(')') ? inner : Number.NaN
    }
    return Number(tokens[place++])
  }
  function product(): number {
    let result = value()
    for (;;) {
      if (taken('×')) result *= value()
      else if (taken('÷')) result /= value()
      else return result
    }
  }
  function total(): number {
    let result = product()
    for (;;) {
      if (taken('+')) result += product()
      else if (taken('-')) result -= product()
      else return result
    }
  }
  const result = total()
  // '1+' runs past the last token and becomes NaN. '1.2.3' splits into '1.2' and '.3', and the
  // second is left over. Infinity from a division by zero passes.
  return place === tokens.length && !Number.isNaN(result) ? result : undefined
}
