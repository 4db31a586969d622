/** As much of a `WebSocket` as the app uses. */
export interface Socket {
  readonly readyState: number
  onopen: ((event: Event) => void) | null
  onmessage: ((frame: MessageEvent) => void) | null
  onerror: ((event: Event) => void) | null
  onclose: ((event: CloseEvent) => void) | null
  send(text: string): void
  close(): void
}

/** A socket to one of the services, for the login that its address names: browsers send no header. */
export const openSocket = (url: string, _login: string): Socket => new WebSocket(url)
