import type { AccountName } from '@backend'
import { expect, test, vi } from 'vitest'
import { feedback } from '@/common/feedback'
import { goBack, relaunch, tabPages, topPage } from '@/common/navigation'
import { closeSheet } from '@/components/useWayBack'
import { panelMenus } from '../../backend/menus'
import { type OpenedScreen, openScreen } from '../screen'
import { names, shown } from './open'
import { act, BROKEN_OFF, sheetOf } from './person'

const NOT_TAPPED =
  '[disabled], [role=tab], .van-tabbar *, .van-nav-bar *, .van-search *, [aria-label=添加图片]'
const NOT_HERE = /^(导出|搜索|筛选|分享|重新加载|切换账号|退出登录)$/

/** Refusals that have their reason in the record; what the sweep has typed may be refused, too. */
const REFUSED =
  /角色下还有人员|请先删除下级|请先选择商户|请输入|已审核|已经到头了|个包裹没有点|店不卖|当前门店不能解绑|没有这个(会员号|员工)/
/** Says that a wrong id was sent, whatever has been typed. */
const NOT_THERE = /没有这|不存在|找不到/
/** What some screens leave out or send by another name, and calls of which this is true for most. */
const LEFT_OUT = new Set(
  `ddid ddhzid orderId fishEgg stockNum tydIds supplierId beginTime component iconName code roleId
  socialCode createrCcno tradeId license service_type_price dlId file shopping/addCart
  goods/onoffshelvesoperation settlementprice/operator member/modify/memberIdentify web/share/to_share
  business/addGoodsnew member/login/weixin/offiaccount`.split(/\s+/),
)

/** Where it stands, the same in each row of a list or table. */
export function placeOf(one: Element): string {
  const around = one.parentElement
  const column = one.matches('td') ? [...around!.children].indexOf(one) : ''
  return around ? `${placeOf(around)} ${one.tagName}${column}.${one.classList[0]}` : ''
}

/** What can be tapped, by what it does: in a list each row has one of it. */
function buttons(screen: OpenedScreen) {
  const found = new Map<string, Element[]>()
  for (const one of shown(screen, 'button, [role=button], [role=link], [role=switch]')) {
    const text = one.textContent!.trim()
    if (one.matches(NOT_TAPPED) || NOT_HERE.test(text)) continue
    const kind = `${placeOf(one)} ${text.length < 9 ? text.replace(/\d+/g, '') : ''}`
    found.set(kind, [...(found.get(kind) ?? []), one])
  }
  return found
}

/** The widest part of the page that belongs to one of them alone. */
function rowOf(one: Element, others: Element[]): Element {
  const around = one.parentElement!
  return others.some(other => !one.contains(other) && around.contains(other))
    ? one
    : rowOf(around, others)
}

/** What turns a state, and what turns it back: who does the one isn't told of the other. */
const OPPOSITES = [
  ['上架', '下架'],
  ['启用', '禁用'],
  ['启用', '停用'],
  ['开启', '关闭'],
  ['设为', '取消'],
]
const oppositesOf = (label: string) =>
  OPPOSITES.flatMap(pair =>
    pair.filter(word => pair.some(other => other !== word && label.startsWith(other))),
  )

/** What it says, but for a countdown, and for what only one row can be. */
const steady = (one: Element) => one.textContent!.replace(/默认|\d+分\d+秒/g, '')

type Start = readonly [name: string, as: AccountName]

/** The panels of these people's menus. */
export const panelsOf = (...people: AccountName[]): Start[] =>
  panelMenus().flatMap(({ component, accounts: [as] }) =>
    people.includes(as!) ? [[component, as!]] : [],
  )

async function tapEverything(name: string, as: AccountName, seen: Set<string>) {
  if (seen.has(name) && !tabPages.includes(name)) return
  const read = new Set<string>()
  const isSent = (path: string) => feedback.masks.some(({ firm }) => firm) && !read.has(path)
  const problems: string[] = []
  let isFilled = false
  const screen = await openScreen(name, {
    as,
    async answer(response, path) {
      const { code, msg } = await response
        .clone()
        .json()
        .catch(() => ({}))
      if (response.status >= 500 && !path.startsWith('/upload/')) problems.push(`${path} fails`)
      const counts = NOT_THERE.test(msg) || (isSent(path) && !isFilled)
      if (code === 500 && counts && !REFUSED.test(msg)) problems.push(`${path}: ${msg}`)
      if (!feedback.masks.some(({ firm }) => firm)) read.add(path)
      return response
    },
  })
  screen.backend.missed = (field, path) => {
    const isLeftOut = LEFT_OUT.has(field) || LEFT_OUT.has(path)
    if (isSent(`/${path}`) && !isLeftOut) problems.push(`${path} lacks ${field}`)
  }

  const openings = [topPage.value!]
  for (const { address, query } of openings) {
    const open = async () => {
      problems.length = 0
      await relaunch(address, query)
      await screen.settle()
      // What was typed before is not taken up.
      feedback.question?.answer(null)
      await screen.settle()
    }
    if (address !== topPage.value!.address) await open()
    const tried = new Map<string, number>()
    const choices = new Map<string, number>()
    const isLeft = (kind: string) => (tried.get(kind) ?? 0) < (choices.get(kind) ?? 1)
    // An action of the page before may have deleted what this one shows.
    const isGone = () =>
      address !== openings[0]!.address && problems.some(problem => NOT_THERE.test(problem))
    for (let taps = 0; taps < 30 && !isGone(); taps++) {
      const [kind, all] = [...buttons(screen)].find(([kind]) => isLeft(kind)) ?? []
      if (!kind || !all) break
      const [first, second] = all as [Element, Element?]
      // Without its number: what was changed may move up.
      const firstRow = second ? steady(rowOf(first, all)).replace(/^\d+\.?/, '') : ''
      const opposites = oppositesOf((second ?? first).textContent!.trim())
      const [page, sheet] = [topPage.value!, sheetOf(screen)]
      const isHere = () => topPage.value!.id === page.id && sheetOf(screen) === sheet
      problems.length = 0
      isFilled = false

      const choice = tried.get(kind) ?? 0
      const done = await act(screen, second ?? first, choice, () => {
        isFilled = true
      })
      tried.set(kind, choice + 1)
      choices.set(kind, Math.min(done.choices, 4))

      const what = `${address}: ${done.steps.join(' > ')}`
      if (feedback.toast.startsWith(BROKEN_OFF)) problems.push(feedback.toast)
      if (done.written && opposites.some(word => feedback.toast.includes(word)))
        problems.push(`says ${feedback.toast}`)
      expect.soft(problems, what).toEqual([])
      problems.length = 0
      if (done.written && isHere()) {
        // The notice goes by.
        await screen.wait(3000)
        expect.soft(steady(screen.root), `${what}: the first row stays`).toContain(firstRow)
        const { text } = screen
        vi.setSystemTime(Date.now() + 61_000)
        document.dispatchEvent(new Event('visibilitychange'))
        await screen.settle()
        expect.soft(screen.text, `${what}: what changes is read again`).toBe(text)
      }

      const next = topPage.value!
      if (!seen.has(next.address)) openings.push(next)
      seen.add(next.address)
      if (done.steps.length === 1 && !done.written && !isHere()) {
        if (next.id === page.id) closeSheet()
        else await goBack()
        await screen.settle()
      }
      if (done.steps.length > 1 || done.written || !isHere()) await open()
    }
  }
}

/**
 * Taps whatever can be tapped on these screens and on all pages behind them; in a list the second row's. Then
 * nothing has failed, the screen shows what there is by now, and the first row is as it was.
 */
export function everyAction(starts: Start[]) {
  const wanted = starts.filter(([name]) => names.includes(name))
  // Each page is tried once: the tab bar's by themselves, panels by their names.
  let seen = new Set([...tabPages, '/pages/jinhuodan/yemian'])
  for (const [name, as] of wanted) {
    let before: Set<string> | undefined
    test(`${name} does what is tapped by ${as}`, { timeout: 600_000 }, () => {
      // A second try leaves out no page that the first has seen.
      before ??= seen
      seen = new Set(before)
      return tapEverything(name, as, seen)
    })
  }
}
