/** Switches the scanner of an Android handheld on. One that is plugged into a computer always is. */
export function startScanner() {}

/** Hears the codes that a handheld sends to its apps; answers the function that ends it. */
export function sentCodes(_read: (code: string) => void) {
  return () => {}
}
