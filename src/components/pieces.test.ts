/*
 * Mounts small components one at a time into a shared element and checks what they show and emit.
 * Mounting takes down the app before it, so a case can mount several times, and afterEach clears
 * away the last one together with the spies. Some pieces depend on stored settings, so storage is
 * emptied before each case and filled before the piece is mounted.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type App, type Component, createApp, h, nextTick } from 'vue'
import * as config from '@/common/config'
import { setStored } from '@/common/storage'
import { preview } from '@/platform/preview'
import EmptyReload from './emptyReload.vue'
import FoldedText from './FoldedText.vue'
import Guanggao from './guanggao.vue'
import Guanggao2 from './guanggao2.vue'
import MoneyText from './MoneyText.vue'
import MixTree from './mix-tree.vue'
import TelPic from './telPic.vue'
import HoverBall from './unused/hoverBall.vue'

let app: App | undefined
const root = document.createElement('div')

/**
 * Listeners travel in props, too, as functions whose names begin with on. The element is appended
 * each time because afterEach takes it out of the document; where it is still attached, append
 * adds no second one.
 */
function mount(piece: Component, props: object) {
  app?.unmount()
  document.body.append(root)
  app = createApp(() => h(piece, props))
  app.mount(root)
}

beforeEach(() => localStorage.clear())
afterEach(() => {
  app?.unmount()
  app = undefined
  root.remove()
  vi.restoreAllMocks()
})

const texts = (selector: string) =>
  [...root.querySelectorAll(selector)].map(element => element.textContent.trim())

/**
 * Compares the whole trimmed text, so a part of a label finds nothing, and a text that no element
 * bears throws at the click. The wait lets the component render before the caller looks.
 */
async function tap(text: string) {
  const found = [...root.querySelectorAll<HTMLElement>('li, button')]
  found.find(element => element.textContent.trim() === text)!.click()
  await nextTick()
}

test.each([
  ['Android', {}, ['重新加载', '检查网络']],
  ['Android', { showSetting: false }, ['重新加载']],
  ['IOS', {}, ['重新加载']],
  ['IOS', { showReload: false }, []],
])('a failed load on %s with %o offers %o', async (platform, props, buttons) => {
  // The platform is an exported value, so it is spied on as a getter, and before mounting, so that
  // the first render already sees it.
  vi.spyOn(config, 'xitong', 'get').mockReturnValue(platform)
  const toSeting = vi.fn()
  mount(EmptyReload, { ...props, intercepts: true, onToSeting: toSeting })
  expect(texts('button')).toEqual(buttons)
  // Only the case with both buttons has 检查网络 to tap.
  if (buttons.length < 2) return
  await tap('检查网络')
  expect(toSeting).toHaveBeenCalledOnce()
})

test.each([
  [undefined, ['Velmora·新鲜好货，准时到店', '没有中间商能赚走你的钱']],
  [[], []],
  [['明早送到店'], ['明早送到店']],
])('the slogans stored as %o pass by as %o', (stored, shown) => {
  // An empty array is truthy and so is stored: it shows no slogans at all, whereas nothing stored
  // shows the two default ones.
  if (stored) setStored('neirongsq', stored)
  mount(Guanggao, {})
  expect(texts('.van-swipe-item')).toEqual(shown)
})

test('the slogan bar searches, and scans only where no industry is chosen', async () => {
  const events = { onQusousuo: vi.fn(), onTopayself: vi.fn() }
  mount(Guanggao, events)
  root.querySelector('button')!.click()
  expect(events.onTopayself).toHaveBeenCalledOnce()
  // A tap on the button must not start a search as well.
  expect(events.onQusousuo).not.toHaveBeenCalled()

  mount(Guanggao, { ...events, hyid: '2' })
  expect(root.querySelector('button')).toBeNull()
  root.querySelector<HTMLElement>('.bar')!.click()
  expect(events.onQusousuo).toHaveBeenCalledWith('2')
})

// The interval may be a number or a text: '3' gives the rows 0, 3 and 6. With 0 or nothing stored,
// the adverts stand above the first row only.
test.each([
  [5, [0, 5]],
  ['3', [0, 3, 6]],
  [0, [0]],
  [undefined, [0]],
])('with the interval %o adverts stand above the rows %o', (interval, rows) => {
  setStored('images', [{ neirong: 'advert.png' }])
  if (interval !== undefined) setStored('jiange', interval)
  // Each row is mounted by itself in place of the one before, so an image that is found belongs to
  // that row alone.
  const shown = [0, 1, 2, 3, 4, 5, 6].filter(index2 => {
    mount(Guanggao2, { index2 })
    return root.querySelector('img')
  })
  expect(shown).toEqual(rows)
})

test('a group picture shows nine people, and large the one that is tapped', () => {
  const imageArr = Array.from({ length: 12 }, (_, place) => ({ avatarUrl: `/${place}.png` }))
  mount(TelPic, { imageArr, lineNum: 4, spacingNumber: 2 })
  const pictures = root.querySelectorAll<HTMLElement>('.cell > *')
  expect(pictures).toHaveLength(9)
  pictures[2]!.click()
  // The preview gets the nine pictures shown, not all twelve, and starts at the tapped one,
  // counted from 0.
  expect(preview.value!.startPosition).toBe(2)
  expect(preview.value!.images).toHaveLength(9)
})

test('a tree unfolds group by group and forgets what was open below a folded one', async () => {
  const node = (name: string, children: object[] = []) => ({ id: name, name, children })
  const list = [
    node('root', [node('仓库', [node('入库', [node('今日')]), node('盘点')]), node('报表')]),
  ]
  const treeItemClick = vi.fn()
  mount(MixTree, {
    list,
    current: ({ name }: { name: string }) => name === '报表',
    onTreeItemClick: treeItemClick,
  })
  // The root itself isn't listed; its children are the top level.
  expect(texts('li')).toEqual(['仓库', '报表'])
  expect(texts('.marked')).toEqual(['报表'])

  await tap('仓库')
  await tap('入库')
  expect(texts('li')).toEqual(['仓库', '入库', '今日', '盘点', '报表'])
  expect(texts('.group')).toEqual(['入库', '今日'])

  // The first tap folds 仓库, the second unfolds it. 入库 was open before and comes back folded, so 今日
  // is missing.
  await tap('仓库')
  await tap('仓库')
  expect(texts('li')).toEqual(['仓库', '入库', '盘点', '报表'])

  // 盘点 has no children: the tap moves the mark to it from 报表, which current had named at the
  // start.
  await tap('盘点')
  expect([texts('.marked'), texts('.group')]).toEqual([['盘点'], []])
  expect(treeItemClick).toHaveBeenLastCalledWith(expect.objectContaining({ id: '盘点' }))
})

test.each([
  ['right of the middle', 170, 390],
  ['left of the middle', 160, 0],
])('the ball let go just %s clings to that side', async (_, clientX, left) => {
  // Every element reports the same box of 390 by 800, the ball included.
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 390, 800))
  mount(HoverBall, { propWidth: 50 })
  const ball = root.querySelector<HTMLElement>('.ball')!
  const at = { clientX, clientY: 790, isPrimary: true }
  // The pointer goes down at 0 and moves sideways only, by 170 or 160 pixels, and these ten pixels
  // decide the side. A constructed event is primary only if told so.
  ball.dispatchEvent(new PointerEvent('pointerdown', { ...at, clientX: 0 }))
  ball.dispatchEvent(new PointerEvent('pointermove', at))
  ball.dispatchEvent(new PointerEvent('pointerup', at))
  await nextTick()
  expect([ball.style.left, ball.style.top]).toEqual([`${left}px`, '690px'])
})

test('a long text of somebody else shows its beginning and opens at a tap', async () => {
  // 300 characters stand before the closing words, which therefore fall into the folded part.
  mount(FoldedText, { text: `${'菜心不新鲜'.repeat(60)}请尽快处理` })
  expect(root.textContent).not.toContain('请尽快处理')
  root.querySelector<HTMLElement>('.link')!.click()
  await nextTick()
  expect(root.textContent).toContain('请尽快处理')
})

// A missing amount, null or an empty text, reads as a dash, while 0 is a figure like others.
// Without further props there are two decimals and the wide sign.
test.each([
  [{ amount: null }, '—'],
  [{ amount: '' }, '—'],
  [{ amount: 0 }, '￥0.00'],
  [{ amount: 9.9, decimals: 3, sign: '¥' }, '¥9.900'],
])('the amount %o reads %s', (props, text) => {
  mount(MoneyText, props)
  expect(root.textContent).toBe(text)
})
