/** Opens a page of the phone's own settings. A browser has none to open. */
export function openSettings(_page: 'app' | 'wifi' | 'location') {}
