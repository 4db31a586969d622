/*
 * Walks through adding a trade: name, icon and class are asked for, a confirmation precedes the
 * call, and a name just added is refused. The same backend then serves two other screens, which
 * have to show the new entry.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('asks for what is missing, in order, and saves with the stored icon', async () => {
  const screen = await openScreen('tianjiahangye')
  await screen.tap('保存')
  expect(screen.text).toContain('请先输入行业名称')
  await screen.type('行业名称', '图书')
  await screen.tap('保存')
  expect(screen.text).toContain('请先选择行业图标')

  await screen.tap(screen.root.querySelector('[aria-label=添加图片]')!)
  await screen.tap('从相册选择')
  await screen.pickFiles(new File(['bread'], 'bread.png', { type: 'image/png' }))
  expect(screen.text).toContain('上传成功')

  await screen.tap('所属分类')
  // Confirming the picker without a choice is refused and leaves it open, so the class can be
  // tapped next.
  await screen.tap('确定')
  expect(screen.text).toContain('请先选择类别')
  await screen.tap('食品生鲜')
  await screen.tap('确定')

  await screen.tap('保存')
  // The first tap only raises the question; the call goes out after 确定.
  expect(screen.sentTo('offline/savaHanye')).toEqual([])
  await screen.tap('确定')
  expect(screen.sentTo('offline/savaHanye')).toEqual([
    { hyName: '图书', isqiyong: 100, phone: '1-bread.png', lbId: 1 },
  ])
  // The form rests until something is changed; then the class is to be chosen anew.
  await screen.tap('已保存')
  await screen.type('行业名称', '茶饮')
  await screen.tap('保存')
  expect(screen.text).toContain('请先选择行业类别')
  await screen.type('行业名称', '图书')
  // The class has to be chosen again first, or its own message would hide the one about the
  // repeated name.
  for (const tap of ['所属分类', '食品生鲜', '确定', '保存']) await screen.tap(tap)
  expect(screen.text).toContain('“图书”最近已经添加过了')

  const { backend } = screen
  for (const [name, as] of [
    ['hangyeguanli', 'manager'],
    ['/pages/index/index_xinban', 'restaurant'],
  ] as const)
    expect((await openScreen(name, { backend, as })).text).toContain('图书')
})
