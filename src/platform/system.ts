/** Follows what the phone's system does around the app; a browser does that by itself. */
export function followSystem() {}
