/*
 * Follows job posts from the merchant's editor to the list of posts and to the page where members
 * look for work. The first test goes through publishing, editing and closing on one screen. The
 * others change the backend's records or hold back an answer while a page is open, then check what
 * is shown or which tags are sent.
 */
import { createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { goBack, openPage } from '@/common/navigation'
import { supplierGoodsOf } from '../../../backend/records/supplierGoods'

test('a published job stands among those of its merchant, open until it is closed', async () => {
  const screen = await openScreen('positionmanage', { as: 'supplier' })
  expect(screen.text).toContain('没有职位')
  await openPage('/pages/xinzenggangwei/xinzenggangwei')
  await screen.settle()
  await screen.type('岗位名称', '蔬菜分拣员')
  await screen.tap('急招')
  await screen.tap('薪资范围')
  // Confirming without a choice takes the range that the picker starts with, 3 to 5 thousand.
  await screen.tap('确定')
  await screen.type('职位描述', '早上六点到仓')
  await screen.tap('发布')
  // Publishing without a tag is refused and the editor stays open with what has been typed.
  expect(screen.text).toContain('请填写标签')
  await screen.type('添加标签', '包吃住')
  // The tag was typed but not added by its own button; publishing has to take it along.
  await screen.tap('发布')
  await goBack()
  await screen.settle()
  expect(screen.text).toContain('3000-5000元|叶菜类|包吃住')

  await screen.tap('蔬菜分拣员')
  await screen.tap('编辑')
  await screen.type('岗位名称', '蔬菜质检员')
  // Removes the first tag, so that the list below shows the new one alone.
  await screen.tap(screen.root.querySelector('.van-tag__close')!)
  await screen.type('添加标签', '五险一金')
  await screen.tap('保存')
  await goBack()
  await screen.settle()
  expect(screen.text).toContain(
    '蔬菜质检员 3K-5K 开放中 急招 叶菜类 职位描述 五险一金 早上六点到仓',
  )
  await screen.tap('关闭职位')
  await screen.tap('确定')
  await goBack()
  await screen.settle()
  // The post is closed by now, so it has to be missing under the open ones and present under the
  // closed ones.
  await screen.tap('开放中')
  expect(screen.text).toContain('没有开放中的职位')
  await screen.tap('已关闭')
  expect(screen.text).toContain('蔬菜质检员')
})

test('whoever looks for work finds a company as long as it has an open job', async () => {
  const backend = createBackend()
  const records = supplierGoodsOf(backend)
  const job = { customTagMaps: [], maxInventory: 5 }
  // `of` gives the stored record itself, so setting `file.job` later changes what the next page
  // reads.
  const file = records.of(records.create({ shid: 2001, cpmc: '蔬菜分拣员' }))
  const jobs = '/pages/IndustrywideTemplates/IndustrywideTemplates'
  const read = () => openScreen(jobs, { as: 'member', query: { hyid: 17 }, backend })

  file.job = job
  const screen = await read()
  // Behind the bakery, which looks for somebody from the start.
  await screen.tap(screen.root.querySelectorAll('article')[1]!)
  expect(screen.text).toMatch(/^青禾蔬菜 .* 蔬菜分拣员 1人 立即沟通/)
  file.job = { ...job, closed: true }
  // A new screen on the same backend reads the list again; the one above still shows the earlier
  // answer.
  expect((await read()).text).not.toContain('青禾蔬菜')
})

test('a tag that a colleague has added to a job outlives another change of its tags', async () => {
  const screen = await openScreen('/pages/xinzenggangwei/xinzenggangwei', { as: 'supplier' })
  await screen.type('岗位名称', '分拣员')
  await screen.tap('急招')
  await screen.tap('薪资范围')
  await screen.tap('确定')
  await screen.type('职位描述', '早上六点到仓')
  await screen.type('添加标签', '包吃住')
  await screen.tap('发布')
  const { backend } = screen
  const colleagues = { customTagId: 9, customTagName: '双休' }
  const goods = backend.shop.goods.find(({ name }) => name === '分拣员')!
  await openPage('/pages/xinzenggangwei/xinzenggangwei', { id: goods.mcid })
  await screen.settle()
  // Comes after the editor has settled, so its draft doesn't hold this tag. Saving has to merge it
  // in, because the request carries the complete list.
  supplierGoodsOf(backend).of(goods).job!.customTagMaps!.push(colleagues)
  await screen.type('添加标签', '五险一金')
  await screen.tap('保存')
  const [{ customTags }] = screen.sentTo('goods/updatedefultproduct')
  // The published tag, the colleague's and the one just typed.
  expect(customTags.split(',')).toHaveLength(3)
})

test('a tag that is typed while the one before is on its way is published, too', async () => {
  const screen = await openScreen('/pages/xinzenggangwei/xinzenggangwei', { as: 'supplier' })
  await screen.type('岗位名称', '分拣员')
  await screen.tap('急招')
  await screen.tap('薪资范围')
  await screen.tap('确定')
  await screen.type('职位描述', '早上六点到仓')
  // Kept before the stub takes its place; calling the global inside the stub would call the stub
  // again.
  const { fetch } = globalThis
  let answer = () => {}
  const held = new Promise<void>(resolve => {
    answer = resolve
  })
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    const reply = await fetch(address, init)
    // The backend has handled the request by now and only its reply waits, so the page is still
    // without the id of the new tag.
    if (address.includes('operatortag')) await held
    return reply
  })
  await screen.type('添加标签', '包吃住')
  await screen.tap('添加')
  await screen.type('添加标签', '双休')
  await screen.tap('发布')
  // Publishing was tapped while the first tag was pending, so the post may go out only after both
  // ids have arrived.
  answer()
  await screen.settle()
  const [{ customTags }] = screen.sentTo('goods/insertdefault')
  expect(customTags.split(',')).toHaveLength(2)
})
