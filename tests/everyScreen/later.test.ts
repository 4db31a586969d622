/*
 * Opens each screen, moves the clock on a day and expects the paths asked with the old day, bar
 * those exempted, to be asked again with the new one. Then replies are altered, and a ticked box
 * and a typed value each have to outlast a minute on another page. Each test hands its backend to
 * the next, so what one changes there can show in those after it.
 */
import type { Backend } from '@backend'
import { expect, test, vi } from 'vitest'
import { goBack, openPage } from '@/common/navigation'
import { type OpenedScreen, openScreen } from '../screen'
import { names, shown } from './open'

const [TODAY, TOMORROW] = ['2026-12-22', '2026-12-23']
const TYPED = '37'
/** Goods of a day that is chosen in a list, and payments, whose day stays after a lost answer. */
const KEEP_THEIR_DAY = /selectTransferInDetails|financeList/

/** The same records, of which each is a little different. */
function changed(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(changed)
  if (!value || typeof value !== 'object') return value
  const fields = Object.entries(value).map(([name, one]) => [name, changed(one)])
  // Lists keep their length and values stay as they were: [{ id: 1 }] becomes [{ id: 1, since:
  // '2026-12-23' }].
  return { ...Object.fromEntries(fields), since: TOMORROW }
}

async function comeBackLater(screen: OpenedScreen) {
  await openPage('/pages/caozuoshuomin/caozuoshuomin')
  await screen.wait(61_000)
  await goBack()
  await screen.settle()
}

const ticked = (screen: OpenedScreen) => shown(screen, '[role=checkbox][aria-checked=true]').length

let backend: Backend | undefined
test.each(names)('%s shows the new day, and keeps what is ticked and typed', async name => {
  let isLater = false
  const answer = async (response: Response) => {
    const reply =
      isLater &&
      (await response
        .clone()
        .json()
        .catch(() => undefined))
    // Until isLater is set, reply is false and the response passes untouched, as do replies
    // without data or that are no JSON.
    return reply?.data ? Response.json({ ...reply, data: changed(reply.data) }) : response
  }
  const screen = await openScreen(name, { answer, backend })
  backend = screen.backend

  const asked = (path: string, day: string, since = 0) =>
    screen.sent
      .slice(since)
      .some(({ path: sent, data }) => sent === path && JSON.stringify(data).includes(day))
  const ofToday = [...new Set(screen.sent.map(({ path }) => path))].filter(
    path => asked(path, TODAY) && !KEEP_THEIR_DAY.test(path),
  )
  // Taken before the clock moves, so that only what is sent afterwards counts as asked anew.
  const { length } = screen.sent
  vi.setSystemTime(new Date(`${TOMORROW}T10:00:00`))
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  expect(ofToday.filter(path => !asked(path, TOMORROW, length))).toEqual([])

  isLater = true
  const [box] = shown<HTMLElement>(screen, '[role=checkbox][aria-checked=false]')
  if (box) {
    await screen.tap(box)
    // Counted after the tap, as one tap may tick several boxes or none.
    const before = ticked(screen)
    await comeBackLater(screen)
    expect(ticked(screen)).toBe(before)
  }
  const [field] = shown<HTMLInputElement>(
    screen,
    ':is(input:not([type=search]), textarea):not([readonly], [disabled])',
  )
  if (!field) return
  field.value = TYPED
  field.dispatchEvent(new Event('input', { bubbles: true }))
  await screen.settle()
  const holds = () =>
    shown<HTMLInputElement>(screen, 'input, textarea').some(({ value }) => value === TYPED)
  // A field that refuses or rewrites the value has nothing to keep.
  if (!holds()) return
  await comeBackLater(screen)
  expect(holds()).toBe(true)
})
