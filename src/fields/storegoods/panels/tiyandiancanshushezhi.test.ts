/*
 * Runs the panel `tiyandiancanshushezhi` through its tabs and checks that a save carries what was
 * typed and leaves the rest as the backend has it. The tests type into the cards, answer the
 * question that follows and then read either the sent requests or a second screen on the same
 * backend. Sharing that backend is what proves a setting was stored and not merely shown. One test
 * also runs `jiagoushezhide`, whose question has the same duty to tell two goods apart.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { feedback } from '@/common/feedback'
import { reportCalls } from '@/common/requests'

test('of two tolerances the one that nobody has typed stays as a colleague has set it', async () => {
  const screen = await openScreen('tiyandiancanshushezhi')
  await screen.tap('收货设置')
  async function save(more: string, meanwhile?: () => unknown) {
    // Setting `value` from a script fires no event, so the panel learns of the number only through
    // the `input` event below.
    const input = screen.root.querySelectorAll('.card')[1]!.querySelector('input')!
    input.value = more
    input.dispatchEvent(new Event('input'))
    await screen.settle()
    await screen.tap('保存 1')
    // Runs while the question is open: after 保存 has read the settings and before 确定 sends them.
    await meanwhile?.()
    await screen.tap('确定')
    return screen.sentTo('experienceshopreceivingset/save1').at(-1)[0]
  }
  // The first save is made for the `cphtId` in its request, which the colleague's posts need in
  // order to hit the same goods.
  const { cphtId } = await save('3')
  const colleague = (shao: string) =>
    reportCalls.post('/experienceshopreceivingset/save1', [{ cphtId, shao }])
  await colleague('8')
  expect(await save('4')).toEqual({ cphtId, duo: '4', shao: '8' })
  // The 9 arrives after the question was put, and still goes out beside the typed 5. The request
  // must therefore be built from settings that are read after 确定.
  expect(await save('5', () => colleague('9'))).toEqual({ cphtId, duo: '5', shao: '9' })
})

test('tolerances of two sizes are saved together: the service answers the same only once a moment', async () => {
  const screen = await openScreen('tiyandiancanshushezhi')
  await screen.tap('收货设置')
  for (const size of [0, 1]) {
    const input = screen.root.querySelectorAll('.card')[size]!.querySelector('input')!
    input.value = '3'
    input.dispatchEvent(new Event('input'))
  }
  await screen.settle()
  await screen.tap('保存 2')
  const receiving = 'experienceshopreceivingset'
  // The panel reads this path for its list as well; the readings with `keys` are those counted
  // here, and two sizes must share one.
  expect(screen.sentTo(`${receiving}/getsetdata2`).filter(({ keys }) => keys)).toHaveLength(1)
  await screen.tap('确定')
  // The body is a list, so its keys are the indexes 0 and 1: both sizes travel in one request.
  expect(Object.keys(screen.sentTo(`${receiving}/save1`)[0])).toHaveLength(2)
})

test('the way in which receipts may differ is marked when the panel is opened again, and kept without an answer', async () => {
  const screen = await openScreen('tiyandiancanshushezhi')
  const marked = ({ root }: typeof screen) =>
    [...root.querySelectorAll('.line > .van-button--primary')].map(one => one.textContent)
  await screen.tap('收货设置')
  expect(marked(screen)).toEqual(['按数量'])
  screen.reply('experienceshopreceivingset/getszlx', '')
  await screen.tap('按比例')
  await screen.tap('确定')
  expect(marked(screen)).toEqual(['按比例'])
  // A new screen on the old backend has none of the first screen's state, so its mark has to come
  // from what was stored.
  const again = await openScreen('tiyandiancanshushezhi', { backend: screen.backend })
  await again.tap('收货设置')
  expect(marked(again)).toEqual(['按比例'])
})

test('an emptied tolerance changes nothing, and what is wrong is named: it may be out of sight', async () => {
  const screen = await openScreen('tiyandiancanshushezhi')
  await screen.tap('收货设置')
  const card = screen.root.querySelectorAll('.card')[1]!
  const input = card.querySelector('input')!
  const stored = input.value
  for (const [typed, told] of [
    ['1.2.', `${card.querySelector('.name')!.textContent}：请输入不小于0的数字`],
    ['', '没有需要保存的修改'],
  ] as const) {
    input.value = typed
    // `change` stands for leaving the field, which is when an emptied one gets its stored number
    // back.
    for (const event of ['input', 'change']) input.dispatchEvent(new Event(event))
    await screen.settle()
    // A malformed number still counts as one modification, hence 保存 1, while an emptied field
    // leaves none to count.
    await screen.tap(typed ? '保存 1' : '保存')
    expect(screen.text).toContain(told)
  }
  expect(input.value).toBe(stored)
})

test('the codes of a member need the first one and another one', async () => {
  const codes = { vipCodeName1: 'VM1', vipCodeName2: '', vipCodeName3: '' }
  const screen = await openScreen('tiyandiancanshushezhi', {
    data: { 'promotion/GetAllVipcode': codes, 'promotion/updateVipcode': null },
  })
  const path = 'promotion/updateVipcode'
  await screen.tap('会员号')
  await screen.type('请输入会员号', '1001')
  await screen.tap('查找')
  await screen.tap('保存')
  // VM1 alone isn't enough. Once VM3 is typed the request goes out, and the second code travels
  // along empty.
  expect(screen.sentTo(path)).toEqual([])
  await screen.type('会员号3', 'VM3')
  await screen.tap('保存')
  expect(screen.sentTo(path)).toEqual([{ vip1: 'VM1', vip2: '', vip3: 'VM3' }])
})

test.each([
  ['tiyandiancanshushezhi', '收货设置', '删除', 1, 'experienceshopreceivingset/getsetdata2'],
  ['jiagoushezhide', '全部', '可加购', 2, 'offline/param/addCartList'],
])(
  '%s: who changes one of two merchants’ goods of one name reads which',
  async (name, tab, button, nth, path) => {
    const size = { guige: '1箱', norms: '1箱' }
    // Both rows agree in name and size, so 编号 is the one thing in the question that can tell them
    // apart.
    const rows = [7, 8].map(cphtId => ({ cphtId, name: '菜心', ...size, addCartFlag: 100 }))
    const screen = await openScreen(name, { data: { [path]: rows } })
    await screen.tap(tab)
    await screen.tap(button, nth)
    expect(feedback.question!.message).toContain('菜心 1箱 编号 8')
  },
)

test('a store receives as much more as is set, and what is deleted or typed here stays so', async () => {
  const { backend } = await openScreen('tiyandiancanshushezhi')
  async function settings() {
    const screen = await openScreen('tiyandiancanshushezhi', { backend })
    await screen.tap('收货设置')
    await screen.type('搜索商品', '铁棍山药')
    // Typing alone doesn't start the search; the Enter key does, and it has to bubble from the
    // field.
    const enter = new KeyboardEvent('keypress', { keyCode: 13, bubbles: true })
    screen.root.querySelector('[type=search]')!.dispatchEvent(enter)
    await screen.settle()
    const cards = [...screen.root.querySelectorAll('.card')]
    // The position serves twice: for the card's input and for the 删除 button of the same card.
    return { screen, cards, place: cards.findIndex(one => one.textContent.includes('通货 5斤')) }
  }
  /** Five are on their way. */
  async function receive(most: string, tooMany: string) {
    // The store's screen is opened anew for each check, so that it reads the tolerance as it
    // stands by then.
    const store = await openScreen('tiyandianshouhuo', { as: 'store', backend })
    await store.type('铁棍山药 通货实收', most)
    expect(store.text).not.toContain('不能大于补货数')
    await store.type('铁棍山药 通货实收', tooMany)
    expect(store.text).toContain('不能大于补货数')
  }

  const { screen, cards, place } = await settings()
  const input = cards[place]!.querySelector('input')!
  input.value = '4'
  input.dispatchEvent(new Event('input'))
  await screen.settle()
  await screen.tap('保存 1')
  await screen.tap('确定')
  // Five on their way and 4 more allowed make 9 the most that passes, and 10 is refused.
  await receive('9', '10')

  const again = await settings()
  await again.screen.tap('删除', again.place)
  await again.screen.tap('确定')
  expect((await settings()).cards).toHaveLength(cards.length - 1)
  // Without the deleted tolerance the five themselves are the limit, so 6 is already too many.
  await receive('5', '6')

  // The first round finds VM100002 and saves VM7; the second opens a fresh screen and must find
  // that VM7.
  for (const stored of ['VM100002', 'VM7']) {
    const members = await openScreen('tiyandiancanshushezhi', { backend })
    await members.tap('会员号')
    await members.type('请输入会员号', '1002')
    await members.tap('查找')
    const first = members.root.querySelector<HTMLInputElement>('.van-cell input[type=text]')!
    expect(first.value).toBe(stored)
    await members.type('会员号1', 'VM7')
    await members.tap('保存')
  }
})
