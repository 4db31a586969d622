/*
 * Checks that names and new files survive whatever happens between typing and saving: another
 * type, a removal, a fresh reading, a relaunch or a lost answer. Inputs are set by hand and
 * followed by an input event, because assigning a value raises none. The calls sent show what was
 * saved, and the fields or tab counts what the screen holds afterwards.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { relaunch } from '@/common/navigation'

test('a name that is typed outlasts a look at another type, and is saved for its own file', async () => {
  const screen = await openScreen('uploadfile')
  // Looked up on each call, as switching types may replace the inputs.
  const names = () => [...screen.root.querySelectorAll<HTMLInputElement>('article input')]
  const [first] = names().map(({ value }) => value)
  names()[1]!.value = '新费率'
  names()[1]!.dispatchEvent(new Event('input'))
  await screen.tap('海报 1')
  await screen.tap('文档 2')
  expect(names()[1]!.value).toBe('新费率')
  await screen.tap('保存')
  // Only the altered name is sent; the first file's untouched one stays out of the call.
  expect(screen.sentTo('merchant/modifyPromotionInformation')).toMatchObject([{ names: '新费率' }])
  await screen.tap('海报 1')
  await screen.tap('文档 2')
  expect(names().map(({ value }) => value)).toEqual([first, '新费率'])
})

test('a name that is typed outlasts the removal of another file and a new reading', async () => {
  const screen = await openScreen('uploadfile')
  const names = () => [...screen.root.querySelectorAll<HTMLInputElement>('article input')]
  names()[1]!.value = '新费率'
  names()[1]!.dispatchEvent(new Event('input', { bubbles: true }))
  // The first delete button belongs to the first file, so the typed name moves from second place
  // to the only one.
  await screen.tap(screen.root.querySelector('[aria-label=删除]')!)
  await screen.tap('确定')
  // Coming back online makes the list read again, which must not overwrite the typed name with the
  // stored one.
  dispatchEvent(new Event('online'))
  await screen.settle()
  expect(names().map(({ value }) => value)).toEqual(['新费率'])
})

test('what is typed and chosen for new files outlasts a look at another panel', async () => {
  const screen = await openScreen('uploadfile')
  await screen.tap('新增文件')
  await screen.tap('选择文件')
  await screen.pickFiles(new File(['fees'], '入驻费率.docx'))
  await screen.tap('海报 1')
  await screen.tap('新增海报')
  await relaunch('/pages/jinhuodan/yemian', {
    componentDetail: { component: 'uploadfile', name: 'uploadfile' },
  })
  await screen.settle()
  await screen.tap('继续填写')
  await screen.tap('保存')
  // The name is the file's own without its ending, 入驻费率.docx giving 入驻费率, and the type is that of
  // the documents although posters were looked at last.
  expect(screen.sentTo('merchant/addPromotionInformation')).toMatchObject([
    { names: '入驻费率', paths: expect.stringMatching(/./), typeId: '39514' },
  ])
  const names = [...screen.root.querySelectorAll<HTMLInputElement>('article input')]
  expect(names.map(({ value }) => value)).toContain('入驻费率')
  expect(screen.text).not.toContain('选择文件')
})

test('a name that is typed back after a lost answer is stored', async () => {
  let isLost = true
  const screen = await openScreen('uploadfile', {
    answer(response, path) {
      // The response already exists when it is thrown away, so the backend has handled the call
      // while the screen sees a failed one.
      if (isLost && path.endsWith('modifyPromotionInformation'))
        throw new TypeError('Failed to fetch')
      return response
    },
  })
  const field = () => screen.root.querySelectorAll<HTMLInputElement>('article input')[1]!
  const before = field().value
  // The second name equals the one first loaded. Comparing with that alone would skip the call and
  // leave 新费率 stored, so both names must be sent.
  for (const name of ['新费率', before]) {
    field().value = name
    field().dispatchEvent(new Event('input', { bubbles: true }))
    await screen.tap('保存')
    isLost = false
  }
  const sent = screen.sentTo('merchant/modifyPromotionInformation')
  expect(sent.map(({ names }) => names)).toEqual(['新费率', before])
})

test('whoever has added a file of another type, too, reads that it is still to be saved', async () => {
  const screen = await openScreen('uploadfile')
  for (const [tab, kind, file] of [
    ['文档 2', '文件', 'fees.pdf'],
    ['海报 1', '海报', 'spring.png'],
  ] as const) {
    await screen.tap(tab)
    await screen.tap(`新增${kind}`)
    await screen.tap('选择文件')
    await screen.pickFiles(new File([file], file))
  }
  await screen.tap('保存')
  expect(screen.text).toContain('其他类型的还没有保存')
  // Each save covers the type in view, so the documents need their own; the counts then rise from
  // 2 and 1 to 3 and 2.
  await screen.tap('文档 2')
  await screen.tap('保存')
  expect(screen.text).not.toContain('还没有保存')
  expect(screen.text).toContain('文档 3 海报 2')
})

test('the first file of a type can be added where the service names only those that have some', async () => {
  const types = [{ typeId: 39515, typeName: '海报', num: 1 }]
  const data = { 'merchant/promotionInformationType': types }
  const screen = await openScreen('uploadfile', { data })
  // The service listed posters only, yet a tab for videos with a count of 0 has to be there.
  await screen.tap('视频 0')
  await screen.tap('新增视频')
  await screen.tap('选择文件')
  await screen.pickFiles(new File(['intro'], '平台介绍.mp4'))
  await screen.tap('保存')
  expect(screen.sentTo('merchant/addPromotionInformation')).toMatchObject([{ typeId: '39516' }])
})
