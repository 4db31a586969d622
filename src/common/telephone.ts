/** A mobile number however it was typed, pasted or kept: with blanks, or after the country's number. */
export const mobileNumber = (text: string) =>
  text
    .replace(/\D/g, '')
    .replace(/^86(?=1\d{10}$)/, '')
    .slice(0, 11)
