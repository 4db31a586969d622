/*
 * Connects to the receipt printer and prints on Android; on other systems the plugin is undefined.
 */
import { xitong } from '@/common/config'
import { asBase64 } from '../dataUrl'
import type { ReceiptPlugin } from '../receiptPlugin'
import { receiptPrinter } from './ownPlugins'

export type { ReceiptPlugin } from '../receiptPlugin'

/** iPhones reach no printer of this kind. */
export const receiptPlugin: ReceiptPlugin | undefined =
  xitong === 'Android'
    ? {
        // A failed connection answers false, whereas a failed print rejects.
        connectPrinter: () =>
          receiptPrinter.connect().then(
            () => true,
            () => false,
          ),
        sendPrintCommand: async commands =>
          receiptPrinter.print({ commands: await asBase64(new Blob([commands])) }),
      }
    : undefined
