/*
 * Edits the tree of functions, in which a node is typed as one line of label, component and icon
 * joined by dashes. The tests change that line in the dialog and check the fields sent to
 * function/add and function/update, or the menu that results. A save has to keep what the user
 * didn't change, and a failed one has to leave the text in the dialog.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { functionCalls } from '../assumedCalls'
import { menuOf } from '../menuOf.testing'

test('a node is written in one line, and deleted only after a warning', async () => {
  const screen = await openScreen('jianzu')
  await screen.tap('自助店总销售')
  await screen.tap('编辑节点')
  const field = screen.root.querySelector<HTMLInputElement>('.van-dialog input')!
  expect(field.value).toMatch(/^自助店总销售-zongxiaoshoubiao-/)
  await screen.type('请输入...', '店铺总销售-zongxiaoshoubiao-apps-o')
  const colleague = { label: '自助店总销售', component: 'newPanel', iconName: '' }
  // Changes the component while the dialog is open. The typed line still has the old component,
  // which the user left alone, so the update must combine the new label and icon with the
  // colleague's newPanel.
  await functionCalls.update({ id: 'zongxiaoshoubiao', name: '' }, colleague)
  await screen.tap('确定')
  expect(screen.sentTo('function/update').at(-1)).toMatchObject({
    label: '店铺总销售',
    component: 'newPanel',
    iconName: 'apps-o',
  })

  await screen.tap('店铺总销售')
  await screen.tap('删除')
  expect(screen.text).toContain('是否删除？\n店铺总销售')
  expect(screen.sentTo('function/delete')).toEqual([])
  await screen.tap('是')
  expect(screen.text).not.toContain('店铺总销售')
})

test('a second entry for a panel is renamed and deleted by itself', async () => {
  const screen = await openScreen('jianzu')
  await screen.tap('自助店总销售')
  await screen.tap('新增节点')
  // Uses the component of the existing entry, so the two share a panel. Renaming and deleting must
  // go by the entry itself, or the original would vanish from the menu too.
  await screen.type('请输入...', '店铺总销售-zongxiaoshoubiao-apps-o')
  await screen.tap('确定')
  await screen.tap('店铺总销售')
  await screen.tap('编辑节点')
  await screen.type('请输入...', '总销售二-zongxiaoshoubiao-apps-o')
  await screen.tap('确定')
  expect(screen.text).toContain('自助店总销售')
  await screen.tap('总销售二')
  await screen.tap('删除')
  await screen.tap('是')
  expect(screen.text).not.toContain('总销售二')
  expect(await menuOf(screen, 'store')).toContain('自助店总销售')
})

test.each([
  ['店铺总销售', () => '店铺总销售'],
  ['店铺-总销售', (line: string) => line.replace('自助店总销售', '店铺-总销售')],
])('an entry that gets the new name %s alone still opens its panel', async (label, typed) => {
  const screen = await openScreen('jianzu')
  await screen.tap('自助店总销售')
  await screen.tap('编辑节点')
  const field = screen.root.querySelector<HTMLInputElement>('.van-dialog input')!
  await screen.type('请输入...', typed(field.value))
  await screen.tap('确定')
  expect(screen.sentTo('function/update')).toMatchObject([{ label, component: 'zongxiaoshoubiao' }])
})

test('a text that was refused, or had no answer, can be mended', async () => {
  const screen = await openScreen('jianzu')
  await screen.tap('自助店总销售')
  await screen.tap('新增节点')
  await screen.type('请输入...', '店铺总销售')
  screen.reply('function/add', { code: 500, msg: '名称已存在', data: null })
  await screen.tap('确定')
  expect(screen.text).toContain('名称已存在')
  // Appends to what the field still holds, so each label in the list below also proves that the
  // failed attempt kept its text.
  await screen.type('请输入...', `${screen.root.querySelector('input')!.value}二`)
  screen.reply('function/add', 'no answer')
  await screen.tap('确定')
  await screen.type('请输入...', `${screen.root.querySelector('input')!.value}三`)
  await screen.tap('确定')
  expect(screen.sentTo('function/add').map(({ label }) => label)).toEqual([
    '店铺总销售',
    '店铺总销售二',
    '店铺总销售二三',
  ])
})

test('a right below a panel leaves the panel in the menu', async () => {
  const screen = await openScreen('jianshijian')
  await screen.tap('自助店总销售')
  await screen.tap('新增节点')
  // This child is a right, not a panel. It must show up in the tree but not in the menu, and must
  // not turn its parent into a mere folder that the menu leaves out.
  await screen.type('请输入...', '导出-offline:export')
  await screen.tap('确定')
  expect(screen.text).toContain('导出 offline:export')

  const menu = await menuOf(screen, 'store')
  expect(menu).toContain('自助店总销售')
  expect(menu).not.toContain('导出')
})
