/*
 * Checks that changes to a goods' pictures are merged with what a colleague has stored in the
 * meantime. The merge is tried by itself first, then through the composable and the pages, with
 * the colleague played either by a second composable or by writing into the backend's records.
 * What counts is the order: the colleague's change comes before the one made here is stored, and
 * must survive it.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { relaunch } from '@/common/navigation'
import { supplierGoodsOf } from '../../../backend/records/supplierGoods'
import { BANNERS, DESCRIPTIONS, LIST, ownPictures, useStoredPictures } from './useStoredPictures'

test('pictures that a colleague has added stay beside those that were replaced here', () => {
  const of = (list: string, banners: string, descriptions = '') => ({
    [LIST]: [...list],
    [BANNERS]: [...banners],
    [DESCRIPTIONS]: [...descriptions],
  })
  // The pictures at the start come first, then those here and those at the service. Here c gave
  // way to y while the colleague added d, so b, d and y remain; the x chosen here wins over z.
  expect(ownPictures(of('a', 'bc'))(of('x', 'by'), of('z', 'bcd', 'e'))).toEqual(
    of('x', 'bdy', 'e'),
  )
  // Nothing was changed here, so the colleague's removal of b stands.
  expect(ownPictures(of('a', 'b'))(of('a', 'b'), of('z', ''))).toEqual(of('z', ''))
  expect(ownPictures(of('ab', ''))(of('ab', 'c'), of('ab', ''))).toEqual(of('ab', 'c'))
})

test('two pictures that are stored one after the other leave a colleague’s in place', async () => {
  const screen = await openScreen('/pages/goodsshelves/updatepicture', {
    as: 'supplier',
    query: { cpid: 10_001 },
  })
  const scope = effectScope()
  const [own, other] = scope.run(() => [useStoredPictures(10_001), useStoredPictures(10_001)])!
  await screen.settle()
  const add = (phone: typeof own, name: string) =>
    phone!.change(BANNERS, [...phone!.shown[BANNERS], name])
  add(other!, 'theirs')
  await screen.settle()
  add(own!, 'one')
  // Begins without waiting for the first to be stored; both must end up behind the colleague's.
  add(own!, 'two')
  await screen.settle()
  scope.stop()
  expect(own!.shown[BANNERS].slice(-3)).toEqual(['theirs', 'one', 'two'])
})

test('a picture that was removed without a network is still there, as it is for buyers', async () => {
  let isDown = false
  const screen = await openScreen('/pages/goodsshelves/updatepicture', {
    as: 'supplier',
    query: { cpid: 10_001 },
    answer: response => (isDown ? new Response('') : response),
  })
  isDown = true
  // The second button on the page belongs to the first main picture, as the question below shows.
  const remove = screen.root.querySelectorAll('[aria-label=删除]')[1]!
  await screen.tap(remove)
  await screen.tap('取消')
  expect(screen.text).not.toContain('未能连接')
  await screen.wait(1000)
  await screen.tap(remove)
  expect(screen.text).toContain('确定删除主图第1张吗？')
  await screen.tap('确定')
  expect(screen.text).toMatch(/主图.* 1\/3 .*未能连接/)
})

test('a picture that a colleague adds while a question stands open is not removed along', async () => {
  const page = '/pages/goodsshelves/updatepicture'
  const screen = await openScreen(page, { as: 'supplier', query: { cpid: 10_001 } })
  const records = supplierGoodsOf(screen.backend)
  const goods = records.find(10_001)
  for (const name of ['first.png', 'second.png']) records.addPicture(goods, BANNERS, name)
  await relaunch(page, { cpid: 10_001 })
  await screen.settle()
  const remove = (place: number) =>
    screen.tap(screen.root.querySelectorAll('[aria-label=删除]')[place]!)
  const answered = fetch
  let release = () => {}
  const slow = new Promise<void>(resolve => {
    release = resolve
  })
  vi.stubGlobal('fetch', async (path: string, init: object) => {
    // Holds back the removal alone, so that the second question opens while the first picture is
    // still being removed.
    if (path.endsWith('goods/tupianshanchu')) await slow
    return answered(path, init)
  })
  await remove(1)
  await screen.tap('确定')
  await screen.wait(1000)
  await remove(1)
  records.addPicture(goods, BANNERS, 'theirs.png')
  release()
  await screen.settle()
  // This late yes must touch neither second.png, which has moved up to the first place, nor the
  // colleague's.
  await screen.tap('确定')
  const banners = records.of(goods).pictures.filter(({ paramType }) => paramType === BANNERS)
  expect(banners.map(({ img }) => img)).toEqual(['second.png', 'theirs.png'])
})

test.each([
  ['/pages/builDings/builDings', 22_010, { cphtId: '220100' }, '更换图片'],
  ['/pages/baihuo/xiugaibuilDings', 10_002, 10_002, '添加图片'],
])(
  'pictures chosen before the app was closed leave a colleague’s: %s',
  async (name, mcid, detail, label) => {
    const screen = await openScreen(name, { as: 'supplier', query: { detail } })
    const records = supplierGoodsOf(screen.backend)
    const goods = records.find(mcid)
    await screen.tap([...screen.root.querySelectorAll(`[aria-label=${label}]`)].at(-1)!)
    await screen.tap('从相册选择')
    await screen.pickFiles(new File(['x'], 'own.png', { type: 'image/png' }))
    // Stored after the page was opened, so the draft that is taken up again knows nothing of it.
    records.addPicture(goods, DESCRIPTIONS, 'theirs.png')
    await relaunch(name, { detail })
    await screen.settle()
    await screen.tap('继续填写')
    await screen.tap('保存')
    const names = records.of(goods).pictures.map(({ img }) => img)
    expect(names).toEqual(
      expect.arrayContaining(['theirs.png', expect.stringContaining('own.png')]),
    )
  },
)
