/*
 * Works through the settings of slogans and banners as their staff would: adding, editing,
 * deleting and switching. A new entry is sent when its field is left, a changed one on its change
 * event, so the tests fire these events by hand. Refusals, a lost network and a change of tab in
 * between must neither lose what was typed nor mix up the entries.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import { feedback } from '@/common/feedback'

const leave = (field: Element) => field.dispatchEvent(new Event('blur'))

test('adds a slogan once it has words', async () => {
  const screen = await openScreen('guanggaoshezhi')
  await screen.tap('添加广告')
  await screen.tap('确定')
  // A new slogan stands first in the list, so the first input is its field.
  const [field] = screen.root.querySelectorAll('input')
  leave(field!)
  await screen.tap('添加广告')
  expect(screen.text).toContain('请输入轮播文字')
  expect(screen.sentTo('advertisement/add')).toEqual([])

  await screen.type('新广告', '周末菜篮子 9 折')
  leave(field!)
  await nextTick()
  // Looked at before the request settles: the field is locked while its slogan is being added.
  expect(field!.disabled).toBe(true)
  await screen.settle()
  expect(screen.sentTo('advertisement/add')).toEqual([{ content: '周末菜篮子 9 折', type: 30193 }])
  const [stored] = screen.root.querySelectorAll('input')
  expect(stored!.value).toBe('周末菜篮子 9 折')

  stored!.value = ''
  // Setting a value from a script fires no event, so the page would not notice the change without
  // these.
  for (const event of ['input', 'change'])
    stored!.dispatchEvent(new Event(event, { bubbles: true }))
  await screen.settle()
  expect(screen.text).toContain('请输入轮播文字')
  expect(screen.sentTo('advertisementSet/update')).toEqual([])
})

test('a banner waits for its picture and its description', async () => {
  const screen = await openScreen('guanggaoshezhi')
  await screen.tap('banner图')
  await screen.tap('添加广告')
  await screen.tap('确定')
  await screen.tap(screen.root.querySelector('[aria-label=添加图片]')!)
  await screen.tap('从相册选择')
  await screen.pickFiles(new File(['fish'], 'fish.png', { type: 'image/png' }))
  // The picture alone sends nothing; the request waits for the words as well.
  expect(screen.text).toContain('请输入说明')
  expect(screen.sentTo('advertisement/add')).toEqual([])

  await screen.type('新广告', '活鱼现杀')
  leave(screen.root.querySelector('[placeholder=请输入说明]')!)
  await screen.settle()
  // The picture's name goes as the content and the words as its description, under 30194 where
  // slogans have 30193.
  expect(screen.sentTo('advertisement/add')).toEqual([
    { content: '1-fish.png', type: 30194, imgDescription: '活鱼现杀' },
  ])
})

test('a refused new slogan waits while its staff look at the banners, and is sent again by the button', async () => {
  const screen = await openScreen('guanggaoshezhi')
  await screen.tap('添加广告')
  await screen.tap('确定')
  // The refusal has to be ready before the field is left, since leaving it sends the slogan. It
  // serves one call, and the next is accepted.
  screen.reply('advertisement/add', { code: 500, msg: '内容含有违禁词' })
  await screen.type('新广告', '全网最低价')
  leave(screen.root.querySelector('input')!)
  await screen.settle()
  await screen.tap('banner图')
  expect(screen.text).not.toContain('新广告')
  await screen.tap('轮播文字')
  expect(screen.root.querySelector('input')!.value).toBe('全网最低价')
  await screen.tap('添加广告')
  // With a refused slogan still waiting, the button sends that one again instead of adding another
  // blank.
  expect(screen.sentTo('advertisement/add')).toHaveLength(2)
  expect(screen.text).not.toContain('新广告')
})

test('a refused text stays, and can be saved again', async () => {
  const screen = await openScreen('guanggaoshezhi')
  const [field] = screen.root.querySelectorAll('input')
  screen.reply('advertisementSet/update', { code: 500, msg: '内容含有违禁词', data: null })
  field!.value = '全网最低价'
  for (const event of ['input', 'change']) field!.dispatchEvent(new Event(event, { bubbles: true }))
  await screen.settle()
  expect(screen.sentTo('advertisementSet/update')).toMatchObject([{ content: '全网最低价' }])
  expect(screen.text).toContain('内容含有违禁词')
  expect(screen.root.querySelector('input')!.value).toBe('全网最低价')
  await screen.tap('保存')
  expect(screen.sentTo('advertisementSet/update')).toHaveLength(2)
  // The button for saving goes away once the text is accepted.
  expect(screen.text).not.toContain('保存')
})

test('of the slogans the tapped one is deleted', async () => {
  const screen = await openScreen('guanggaoshezhi')
  const slogans = () => [...screen.root.querySelectorAll('input')].map(({ value }) => value)
  const [first, , ...others] = slogans()
  // Places count from 0, so this is the second slogan, the one that the pattern above leaves out.
  await screen.tap('删除', 1)
  await screen.tap('确定')
  expect(slogans()).toEqual([first, ...others])
})

test('what is typed into the next slogan stays while the one before it is saved', async () => {
  const screen = await openScreen('guanggaoshezhi')
  // The last argument decides whether the field is finished: "change" saves it, while "input"
  // leaves the text as still being typed.
  const type = (place: number, text: string, event: string) => {
    const field = screen.root.querySelectorAll('input')[place]!
    field.value = text
    for (const name of ['input', event]) field.dispatchEvent(new Event(name, { bubbles: true }))
  }
  type(0, '早市菜价', 'change')
  type(1, '夜里也能', 'input')
  await screen.settle()
  expect(screen.sentTo('advertisementSet/update')).toMatchObject([{ content: '早市菜价' }])
  const shown = [...screen.root.querySelectorAll('input')].map(({ value }) => value)
  // The answer to the first save must not overwrite the second field, whose text no request has
  // carried yet.
  expect(shown.slice(0, 2)).toEqual(['早市菜价', '夜里也能'])
})

test('a slogan that is still being saved when the banners are opened stays a slogan', async () => {
  const screen = await openScreen('guanggaoshezhi')
  await screen.wait(11_000)
  const [field] = screen.root.querySelectorAll('input')
  field!.value = '早市菜价'
  for (const event of ['input', 'change']) field!.dispatchEvent(new Event(event, { bubbles: true }))
  // In the same moment: the tap is what leaves the field.
  screen.root.querySelectorAll<HTMLElement>('.van-tab')[1]!.click()
  await screen.settle()
  // The type must still be that of slogans, although the banners are open by the time the request
  // is checked.
  expect(screen.sentTo('advertisementSet/update')).toMatchObject([
    { content: '早市菜价', type: 30193 },
  ])
})

test('a switch without an answer stays as it was, and is not sent along with the next text', async () => {
  const screen = await openScreen('guanggaoshezhi')
  const states = () =>
    [...screen.root.querySelectorAll('[role=switch]')].map(one => one.getAttribute('aria-checked'))
  const turn = () => screen.tap(screen.root.querySelectorAll('[role=switch]')[1]!)
  const before = states()
  // The network is down for this one tap only, so the switch gets no answer and has to fall back
  // to its earlier state.
  screen.network.down = true
  await turn()
  screen.network.down = false
  expect(states()).toEqual(before)

  const [, field] = screen.root.querySelectorAll('input')
  field!.value = '早市菜价'
  for (const event of ['input', 'change']) field!.dispatchEvent(new Event(event, { bubbles: true }))
  await turn()
  // By now another one may stand there.
  expect(feedback.question!.message).toContain('早市菜价')
  await screen.tap('确定')
  // The text goes out with state 100, untouched by the failed switch. Only the confirmed second
  // turn sends 101, and it already carries the new words.
  expect(screen.sentTo('advertisementSet/update').slice(-2)).toMatchObject([
    { content: '早市菜价', qiyongState: 100 },
    { neirong: '早市菜价', qiyongState: 101 },
  ])
  expect(states()).toEqual(['true', 'false', 'false'])
})
