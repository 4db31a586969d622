/** How the services write yes and no, as a number or as a text. */
export const YES = 100
export const NO = 101
export const isYes = (flag: unknown) => Number(flag) === YES
export const flagOf = (on: unknown) => (on ? YES : NO)
