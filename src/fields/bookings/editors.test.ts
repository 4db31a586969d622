/*
 * Checks that the supplier's editors for rooms and services save without undoing what others have
 * changed meanwhile. `edit` puts a picture on one goods, opens the editor as the shop that owns it
 * and hands back ways to change the backend's records behind the open page. The tests that use it
 * do so before they tap save, then read the records or the page text. The others open the page
 * themselves and stage its answers.
 */
import { createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { supplierGoodsOf } from '../../../backend/records/supplierGoods'

const ROOM = '610002'
const SERVICE = '22051'

/** An editor, and the goods that it changes, which has a picture that may go. */
async function edit(page: string, id: string, detail: unknown) {
  const backend = createBackend()
  const records = supplierGoodsOf(backend)
  // The picture has to be added before the page opens, or the editor would have nothing to remove.
  const goods = id === ROOM ? records.room(id) : records.find(id)
  const add = (name: string) => records.addPicture(goods, 3, name)
  add('gone.png')
  const stored = { shid: goods.shid }
  const screen = await openScreen(page, {
    backend,
    as: 'supplier',
    stored,
    query: { title: '修改全部', detail },
  })
  // `file` is a function so that a test reads the record as it stands after the save.
  return { screen, add, goods, file: () => records.of(goods) }
}
const editService = () =>
  edit('/pages/houseKeeping/houseKeepingbuilDings', SERVICE, { homemarkingId: SERVICE })

test.each([
  ['a room', () => edit('/pages/jiudian/xiugaibuilDings', ROOM, ROOM)],
  ['a service', editService],
])('%s that loses a picture keeps the one that a colleague has added', async (_, open) => {
  const { screen, add, file } = await open()
  add('colleague.png')
  // The colleague's picture came after the page had opened, so the last delete button here belongs
  // to gone.png.
  await screen.tap([...screen.root.querySelectorAll('[aria-label=删除]')].at(-1)!)
  await screen.tap('保存')
  const names = file().pictures.map(({ img }) => img)
  expect(names).toContain('colleague.png')
  expect(names).not.toContain('gone.png')
})

test('a service that has several pictures in lists keeps them', async () => {
  const homemakingDetail = { homemarkingId: SERVICE, listPictures: ['first.png', 'second.png'] }
  const screen = await openScreen('/pages/houseKeeping/houseKeepingbuilDings', {
    as: 'supplier',
    query: { title: '修改图文', detail: homemakingDetail },
    answer: (response, path) =>
      path.includes('getsinglehomemakingdetail')
        ? Response.json({ code: 200, homemakingDetail })
        : response,
  })
  await screen.tap('保存')
  expect(screen.sentTo('homemarking/batchmodifylistpictures')).toMatchObject([
    { listPictures: 'first.png,second.png' },
  ])
})

test('a typed stock of a service replaces what customers have left only after a question', async () => {
  const { screen, goods } = await editService()
  await screen.tap('库存')
  await screen.type('库存数', '50')
  await screen.tap('确定')
  // The stock changes to 3 after 50 has been typed, so the editor has to compare again when it
  // saves.
  goods.specs[0]!.buhuo = 3
  await screen.tap('保存')
  expect(screen.text).toContain('库存刚被改为 3，仍改为 50 吗？')
})

test('the unit of a service is not called unknown when the units could not be read', async () => {
  const screen = await openScreen('/pages/houseKeeping/houseKeepingbuilDings', {
    as: 'supplier',
    query: { title: '售卖规格', detail: { homemarkingId: SERVICE } },
    answer(response, path) {
      // This is how fetch itself fails when there is no connection, as opposed to an answer with
      // an error code.
      if (path.endsWith('getoperatortag')) throw new TypeError('Failed to fetch')
      return response
    },
  })
  await screen.tap('保存')
  expect(screen.text).toContain('单位没有加载出来')
})
