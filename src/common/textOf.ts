/** For comparisons: a field of a form makes a text of the figure, or of the nothing, that it is given. */
export const textOf = (value: unknown) =>
  JSON.stringify(value ?? null, (_, part) => {
    if (part === '') return null
    return typeof part === 'number' ? String(part) : part
  })
