/** Some services write a number as one, whatever the record's type says. */
const digits = (text: string) =>
  String(text)
    .normalize('NFKC')
    .replace(/\D/g, '')
    .replace(/^(00)?86(?=1\d{10}$)/, '')

/**
 * A mobile number however it was typed, pasted or kept: with blanks, or after the country's number. A digit too many
 * stays for the check to refuse: cut short, the number may be a stranger's.
 */
export const mobileNumber = digits

/** What people are looked up by: a name, or a number as it comes out of a phone's contacts, with unseen signs. */
export const nameOrNumber = (word: string) =>
  /^[\p{Nd}\s+()（）\p{Cf}\p{Pd}]+$/u.test(word) ? digits(word) : word.trim()

/** What is kept of a number: a mobile one without the blanks and unseen signs that it was pasted with. */
export const keptNumber = (typed: string) =>
  /^1\d{10}$/.test(nameOrNumber(typed)) ? nameOrNumber(typed) : typed

/** The digits to dial: a record may hold two numbers, or an extension behind one. */
export function firstNumber(text: string) {
  const [first = ''] = /\+?\d(?:[\s().\p{Cf}\p{Pd}]*\d)*/u.exec(text) ?? []
  // A blank may be all that stands between two mobile numbers.
  return first.replace(/[^\d+]/g, '').replace(/^(1[3-9]\d{9})\d+$/, '$1')
}
