export interface SocketFrame {
  type: number
  describe?: string
  message?: unknown
}

interface Client {
  address: string
  send(text: string): void
}

/** The websockets of all services, over the network or in process. */
export class SocketHub {
  private clients = new Set<Client>()
  /** Every frame the app sent, newest last. */
  received: { address: string; text: string }[] = []

  connect(address: string, send: Client['send']) {
    const client = { address, send }
    this.clients.add(client)
    return {
      receive: (text: string) => void this.received.push({ address, text }),
      close: () => void this.clients.delete(client),
    }
  }

  get addresses() {
    return [...this.clients].map(client => client.address)
  }

  /** Sends a frame to every open socket whose address contains the given text. */
  push(frame: SocketFrame | string, to = '') {
    const text = typeof frame === 'string' ? frame : JSON.stringify(frame)
    for (const client of this.clients) if (client.address.includes(to)) client.send(text)
  }
}
