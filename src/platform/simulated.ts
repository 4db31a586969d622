/**
 * What devices that a browser lacks would do, in the development build only: for a person in the
 * browser's console (`simulated.scan('69001')`), for a test by import.
 */
export const simulated = {
  /** A push notice arrives, or is tapped; from the moment the app has registered for them. */
  push(_notice: object) {},

  /** The scanner in the hand reads a code. */
  scan(code: string) {
    for (const key of [...code, 'Enter']) dispatchEvent(new KeyboardEvent('keydown', { key }))
  },

  /** The services push a frame to every open socket. */
  frame: (frame: object) =>
    fetch('/development/frame', { method: 'POST', body: JSON.stringify(frame) }),
}

if (import.meta.env.DEV) Object.assign(globalThis, { simulated })
