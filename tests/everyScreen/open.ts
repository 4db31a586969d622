import type { Backend } from '@backend'
import { expect, test, vi } from 'vitest'
import { panelMenus } from '../../backend/menus'
import { allScreens } from '../../tools/vite/screenNames'
import { type OpenedScreen, openScreen } from '../screen'

export const names = [...allScreens().keys()].map(claim => claim.replace('panel ', ''))

const menus = new Map(panelMenus().map(({ component, accounts }) => [component, accounts]))
/** Those whom the menu names come first; most lists have rows for one of the others. */
export const peopleOf = (name: string) =>
  new Set([...(menus.get(name) ?? ['manager']), 'supplier', 'restaurant', 'sales'] as const)

export const shown = <Kind extends Element>({ root }: OpenedScreen, selector: string) =>
  [...root.querySelectorAll<Kind>(selector)].filter(
    one => !one.closest('[inert], [style*="display: none"]'),
  )

/** What the tab bar's pages ask for behind every screen. */
let behind: string[]
export async function findBehind() {
  const { sent } = await openScreen('/pages/caozuoshuomin/caozuoshuomin')
  behind = sent.map(({ path }) => path)
}
export const asksItself = ({ sent }: OpenedScreen) =>
  sent.some(({ path }) => !behind.includes(path))

/** A map without a word. */
const wordless = ['tengxunMap']

type Answer = (response: Response) => Response | Promise<Response>

/**
 * Opens each page and panel without its query, with every reply changed by `answer`: nothing is
 * thrown, there is something to read, and the way back is there. `check` looks at whatever else matters.
 */
export function opensEveryScreen(
  kind: string,
  answer: Answer,
  check?: (screen: OpenedScreen) => void,
) {
  // Making the company takes longer than opening most screens.
  let backend: Backend | undefined
  test.each(names)(`%s opens with ${kind}`, async name => {
    const errors: string[] = []
    vi.spyOn(console, 'error').mockImplementation((...parts) => {
      // The first line of the stack says where.
      errors.push(parts.map(part => part?.stack?.split('\n', 2).join('') ?? part).join(' '))
    })
    const screen = await openScreen(name, { answer, backend })
    backend = screen.backend
    const { text } = screen
    vi.restoreAllMocks()
    expect(errors).toEqual([])
    expect(text).not.toMatch(/这个页面打不开|null|undefined|NaN/)
    const frame = [name, '首页 活动 消息 服务 我的']
    check?.(screen)
    if (!wordless.includes(name))
      expect(frame.reduce((rest, part) => rest.replace(part, ''), text).trim()).not.toBe('')
  })
}
