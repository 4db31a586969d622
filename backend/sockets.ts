import type { Member } from './records/accounts'

export interface SocketFrame {
  type: number
  describe?: string
  message?: unknown
}

type Hearer = (frame: Record<string, unknown>, member: Member) => void

interface Client {
  address: string
  send(text: string): void
}

/** The websockets of all services, over the network or in process. */
export class SocketHub {
  private clients = new Set<Client>()
  private hearers: Hearer[] = []
  /** Every frame the app sent, newest last. */
  received: { address: string; text: string }[] = []

  constructor(private readonly memberOf: (token: string) => Member | undefined) {}

  connect(address: string, send: Client['send']) {
    const client = { address, send }
    this.clients.add(client)
    return {
      receive: (text: string) => {
        this.received.push({ address, text })
        const member = this.owner(address)
        if (member) for (const hear of this.hearers) hear(JSON.parse(text), member)
      },
      close: () => void this.clients.delete(client),
    }
  }

  get addresses() {
    return [...this.clients].map(client => client.address)
  }

  /** Whose login the address names. */
  private owner = (address: string) => this.memberOf(address.slice(address.lastIndexOf('/') + 1))

  /** Hands on what the app sends, with the member who sent it. */
  hear(run: Hearer) {
    this.hearers.push(run)
  }

  /** Sends a frame to one member, on every device that they are signed in on. */
  tell(
    { memberId }: Member,
    frame: SocketFrame | Record<string, unknown>,
    kind: 'store' | 'member',
  ) {
    for (const client of this.clients) {
      const isMember = client.address.includes('vlm-ecology-member')
      if (isMember === (kind === 'member') && this.owner(client.address)?.memberId === memberId)
        client.send(JSON.stringify(frame))
    }
  }

  /** Sends a frame to every open socket whose address contains the given text. */
  push(frame: SocketFrame | string, to = '') {
    const text = typeof frame === 'string' ? frame : JSON.stringify(frame)
    for (const client of this.clients) if (client.address.includes(to)) client.send(text)
  }
}
