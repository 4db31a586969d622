/** What is known of it, such as a name and a size, with blanks between. */
export const spaced = (...parts: unknown[]) => parts.filter(Boolean).join(' ')
