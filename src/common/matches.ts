/**
 * How texts are compared: phones type full-width signs and blanks that no record has, or the other way round, end what
 * is spoken with "。", and paste unseen signs.
 */
export const plain = (text: unknown) =>
  String(text ?? '')
    .normalize('NFKC')
    .replace(/[\s\p{Cf}。]/gu, '')
    .toLowerCase()

/** Whether the word that the user looks for stands in a name. A record may lack its name, or have a number. */
export const matches = (name: unknown, word: string) => plain(name).includes(plain(word))
