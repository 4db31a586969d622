/** Keeps the screen on until the answer is called; the phone lets go whenever the app is covered. */
export function keepAwake() {
  let held: WakeLockSentinel | undefined
  let wanted = true
  async function hold() {
    if (document.visibilityState !== 'visible') return
    // Phones that save power refuse.
    held = await navigator.wakeLock?.request('screen').catch(() => undefined)
    if (!wanted) held?.release()
  }
  document.addEventListener('visibilitychange', hold)
  hold()
  return () => {
    wanted = false
    document.removeEventListener('visibilitychange', hold)
    held?.release()
  }
}
