/** For comparisons: a field of a form makes a text of the figure that it is given. */
export const textOf = (value: unknown) =>
  JSON.stringify(value ?? null, (_, part) => (typeof part === 'number' ? String(part) : part))
