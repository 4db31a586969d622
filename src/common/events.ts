// biome-ignore lint/suspicious/noExplicitAny: each event fixes its own payload.
type Listener = (payload?: any) => void

function channel() {
  const listeners = new Map<string, Set<Listener>>()
  return {
    /** Answers the function that removes just this listener. */
    on(event: string, listener: Listener) {
      if (!listeners.has(event)) listeners.set(event, new Set())
      listeners.get(event)!.add(listener)
      return () => void listeners.get(event)?.delete(listener)
    },
    emit(event: string, payload?: unknown) {
      for (const listener of [...(listeners.get(event) ?? [])]) listener(payload)
    },
    clear: () => listeners.clear(),
  }
}

export type Channel = ReturnType<typeof channel>

/** Login, cart and settings announcements between modules. */
export const eventBus = channel()
/** Announcements to every screen: socket frames, scanned codes, "reload when you are shown". */
export const pageEvents = channel()
