/** The printer of the till's receipts, which the packaged apps reach. */
export interface ReceiptPlugin {
  connectPrinter(): Promise<boolean>
  sendPrintCommand(commands: Uint8Array<ArrayBuffer>): Promise<void>
}

/** The development build keeps what it would have printed. */
const printed: Uint8Array[] = []
const simulated: ReceiptPlugin = {
  connectPrinter: async () => true,
  async sendPrintCommand(commands) {
    printed.push(commands)
  },
}

export const receiptPlugin: ReceiptPlugin | undefined = import.meta.env.DEV ? simulated : undefined
