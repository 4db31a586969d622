import { appendFileSync, mkdirSync } from 'node:fs'
import path from 'node:path'
import process from 'node:process'
import { expect } from 'vitest'
import { topPage } from '@/common/navigation'
import { hidden, texts } from './texts'

interface Sent {
  method: string
  path: string
  data: unknown
}

/** Where tests leave what each page reads and sends, for `npm run changes` to compare. */
const folder = process.env.TRACE

let last = { sent: [] as Sent[], asked: 0, read: new Set<string>(), address: '' }

/** The page or panel that is open. */
export function topScreen(): string {
  const page = topPage.value!
  const { component = page.address } = JSON.parse(page.query.componentDetail ?? '{}')
  return component
}

/** Notes what is new since the last step of this screen. */
export function trace(root: Element, sent: Sent[]) {
  if (!folder) return
  if (last.sent !== sent) last = { sent, asked: 0, read: new Set(), address: '' }
  const calls = sent
    .slice(last.asked)
    .map(({ method, path, data }) => `> ${method} ${path} ${JSON.stringify(data)}`)
    .sort()
  const address = decodeURIComponent(location.hash)
  const opened = address === last.address ? [] : [address]
  const reading = read(root)
  const lines = [...opened, ...calls, ...reading.filter(line => !last.read.has(line))]
  last = { sent, asked: sent.length, read: new Set(reading), address }
  if (!lines.length) return

  const test = path.join(folder, path.basename(expect.getState().testPath!, '.test.ts'))
  mkdirSync(test, { recursive: true })
  const file = path.join(test, encodeURIComponent(topScreen()))
  appendFileSync(file, `${lines.join('\n').replace(UNSTEADY, '…')}\n`)
}

/** Ids of a moment, and the seconds of a time. */
const UNSTEADY = /\d{13,}|[0-9a-f]{16,}|(?<=\d\d:\d\d):\d\d/g

const read = (one: Element): string[] =>
  hidden(one) ? [] : [...statesOf(one), ...texts(one, read)]

/** What is chosen, can't be tapped, or is typed. */
const statesOf = (one: Element) =>
  [
    one.ariaChecked === 'true' || one.ariaSelected === 'true' ? '(chosen)' : '',
    one.matches(':disabled') ? '(rests)' : '',
    one instanceof HTMLInputElement && one.value ? `[${one.value}]` : '',
  ].filter(Boolean)
