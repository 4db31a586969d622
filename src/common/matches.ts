/** Whether the word that the user looks for stands in a name. A record may lack its name, or have a number. */
export const matches = (name: unknown, word: string) =>
  String(name ?? '')
    .toLowerCase()
    .includes(word.trim().toLowerCase())
