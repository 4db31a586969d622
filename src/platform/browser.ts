/** Opens an address in the system's browser. False when the device keeps it from opening. */
export function openBrowser(url: string) {
  const opened = window.open(url)
  if (opened) opened.opener = null
  return Promise.resolve(Boolean(opened))
}
