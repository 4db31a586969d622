/** A question names what it is about, but not all of hundreds: "菜心、上海青等5种". */
export const firstNames = (names: readonly string[], most = 2, unit = '种') =>
  `${names.slice(0, most).join('、')}${names.length > most ? `等${names.length}${unit}` : ''}`
