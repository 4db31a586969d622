import { type PluginListenerHandle, registerPlugin } from '@capacitor/core'
import type { Contact } from '../contacts'
import type { PermissionAnswer } from '../permission'

/*
 * What no published plugin does: android/app/src/main/java/com/velmora/app/ and
 * ios/App/App/OwnPlugins.swift. What only Android has is marked.
 */

/** Sockets with the login as a header, which web views can't send. */
export const sockets = registerPlugin<{
  open(socket: { id: string; url: string; authorization: string }): Promise<void>
  send(frame: { id: string; text: string }): Promise<void>
  close(socket: { id: string }): Promise<void>
  addListener(
    event: 'socket',
    hear: (event: {
      id: string
      type: 'open' | 'message' | 'close' | 'error'
      text?: string
    }) => void,
  ): Promise<PluginListenerHandle>
}>('Sockets')

export const phone = registerPlugin<{
  /** The system's own list, of which the app sees only who is chosen; nobody when the user backs out. */
  pickContact(): Promise<{ contact?: Partial<Contact> }>
  /** Keeps the screen on, or lets the phone switch it off again. */
  keepAwake(wish: { on: boolean }): Promise<void>
  /**
   * The record of a notice that was tapped, as text or read already: on Android each one, on iPhones the one
   * that has started the app. It waits for its listener.
   */
  addListener(
    event: 'notice',
    hear: (notice: { extras: unknown }) => void,
  ): Promise<PluginListenerHandle>
  /** Android. `name` lacks "android.permission.". */
  permission(ask: { name: string }): Promise<{ answer: PermissionAnswer }>
  /** Android. Without `sound` a notice has the phone's own. */
  makeChannel(channel: {
    id: string
    name: string
    description: string
    importance: number
    sound?: string
  }): Promise<void>
  /** Android: opens the installer with a newer package of this very app; rejects any other. */
  install(downloaded: { path: string }): Promise<void>
}>('Phone')

/** Takes an order text that the payment service has signed; the status is Alipay's own. */
export const alipay = registerPlugin<{
  pay(payment: { order: string }): Promise<{ status: string }>
}>('Alipay')

/** Android: the scanner of handhelds. */
export const handheld = registerPlugin<{
  start(): Promise<void>
  addListener(event: 'code', hear: (event: { code: string }) => void): Promise<PluginListenerHandle>
}>('Handheld')

/** Android: the till's paired printer. */
export const receiptPrinter = registerPlugin<{
  connect(): Promise<void>
  /** `commands` in base64. */
  print(receipt: { commands: string }): Promise<void>
}>('ReceiptPrinter')
