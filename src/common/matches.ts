/** How texts are compared: phones type full-width signs and blanks that no record has, or the other way round. */
export const plain = (text: unknown) =>
  String(text ?? '')
    .normalize('NFKC')
    .replace(/\s/g, '')
    .toLowerCase()

/** Whether the word that the user looks for stands in a name. A record may lack its name, or have a number. */
export const matches = (name: unknown, word: string) => plain(name).includes(plain(word))
