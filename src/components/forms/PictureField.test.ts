/*
 * Mounts the picture field on a screen of its own, drives it with taps and picked files, and
 * checks the names that it hands back. Where the resulting list matters, a reactive host holds it:
 * the update handler writes it and the render function reads it, so a stored picture returns to
 * the field as its next value. keepScreen puts the field under a path and has to run before
 * openScreen goes there. Uploads are answered by the test screen, whose answers and network a test
 * can change on the way.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { h, nextTick, shallowReactive } from 'vue'
import { keepScreen } from '@/app/screens'
import { stepBack } from '../useWayBack'
import PictureField from './PictureField.vue'

test('a file that is no picture, or is empty, is not stored', async () => {
  // Only the replacement of names is tracked, since the host is shallow; pushing into the array
  // would not render the field again.
  const host = shallowReactive({ names: [] as string[] })
  const add = (names: string[]) => {
    host.names = names
  }
  const field = () =>
    h(PictureField, { modelValue: host.names, 'onUpdate:modelValue': add, max: 4, from: 'album' })
  keepScreen('/pages/pictures', { render: field })
  const screen = await openScreen('/pages/pictures')
  await screen.tap(screen.root.querySelector('[aria-label=添加图片]')!)
  // The first file has the wrong type and the second has no bytes. The third is given no type at
  // all, so its type is an empty string, and it is the one to be stored: an unknown type alone
  // must not rule a file out.
  await screen.pickFiles(
    new File(['<p>'], 'page.html', { type: 'text/html' }),
    new File([], 'empty.png', { type: 'image/png' }),
    new File(['heic'], 'photo.heic'),
  )
  expect(screen.text).toContain('不是图片或空的文件没有添加')
  expect(host.names).toHaveLength(1)
})

test('whoever takes their time over the system’s question taps once more for the camera', async () => {
  // Browsers open a file chooser only shortly after a tap. An inactive userActivation plays the
  // case where that time ran out while the system was asking for permission.
  const userActivation = { isActive: false }
  vi.stubGlobal('navigator', { ...navigator, userActivation })
  keepScreen('/pages/pictures', {
    render: () => h(PictureField, { modelValue: [], from: 'camera' }),
  })
  const screen = await openScreen('/pages/pictures')
  await screen.tap(screen.root.querySelector('[aria-label=添加图片]')!)
  const chooser = () => document.querySelector('input[type=file]')
  expect(chooser()).toBeNull()
  // This second tap is a fresh gesture, so the chooser may open now.
  await screen.tap('拍摄')
  vi.unstubAllGlobals()
  expect(chooser()).not.toBeNull()
  await screen.pickFiles()
})

test('nobody leaves a page while its picture is on the way: no record would get it', async () => {
  // Gets one entry for each upload that is answered: false if stepBack reported that it had dealt
  // with the step, so that the page stayed.
  const left: boolean[] = []
  const names = vi.fn()
  const field = () =>
    h(PictureField, { modelValue: [], 'onUpdate:modelValue': names, from: 'album' })
  keepScreen('/pages/pictures', { render: field })
  const screen = await openScreen('/pages/pictures', {
    answer(response, path) {
      // Tried before the response is passed on, while the field is still waiting for it.
      if (path.includes('upload')) left.push(!stepBack())
      return response
    },
  })
  await screen.tap(screen.root.querySelector('[aria-label=添加图片]')!)
  await screen.pickFiles(new File(['one'], 'one.png', { type: 'image/png' }))
  // One upload, not left meanwhile, and its name handed over exactly once.
  expect([left, names.mock.calls.length]).toEqual([[false], 1])
})

test('a photo taken without a signal is stored once there is one', async () => {
  const host = shallowReactive({ names: [] as string[] })
  const field = () =>
    h(PictureField, {
      modelValue: host.names,
      'onUpdate:modelValue': names => (host.names = names),
      max: 3,
      from: 'album',
    })
  keepScreen('/pages/pictures', { render: field })
  const screen = await openScreen('/pages/pictures')
  await screen.tap(screen.root.querySelector('[aria-label=添加图片]')!)
  // The signal goes only after the button was tapped, so the files are picked normally and it is
  // their upload that fails.
  screen.network.down = true
  await screen.pickFiles(
    ...['one', 'two'].map(name => new File([name], name, { type: 'image/png' })),
  )
  // Only the button gives them up.
  stepBack()
  await screen.settle()
  await screen.tap('重新上传')
  // A retry that fails as well must keep both files waiting, or the next one would have nothing to
  // send.
  expect(host.names).toEqual([])
  screen.network.down = false
  await screen.tap('重新上传')
  expect(host.names).toHaveLength(2)
})

test('a picture that is too large is told, and not asked for again', async () => {
  // The refusal is a page of HTML instead of the usual JSON, so the message can't be taken from a
  // msg field in it.
  keepScreen('/pages/pictures', {
    render: () => h(PictureField, { modelValue: [], from: 'album', whole: true }),
  })
  const screen = await openScreen('/pages/pictures', {
    answer: (response, path) =>
      path.includes('upload')
        ? new Response('<html>413 Request Entity Too Large</html>', { status: 413 })
        : response,
  })
  await screen.tap(screen.root.querySelector('[aria-label=添加图片]')!)
  await screen.pickFiles(new File(['one'], 'one.png', { type: 'image/png' }))
  expect(screen.text).toContain('文件太大')
  // The same file would be refused again, so no retry is offered.
  expect(screen.text).not.toContain('重新上传')
})

test('only the wanted kinds of pictures are stored, each for itself, from the only place that is offered', async () => {
  const host = shallowReactive({ names: [] as string[] })
  const field = () =>
    h(PictureField, {
      modelValue: host.names,
      'onUpdate:modelValue': names => (host.names = names),
      max: 3,
      from: 'album',
      types: ['png', 'jpeg'],
      whole: true,
    })
  keepScreen('/pages/pictures', { render: field })
  const screen = await openScreen('/pages/pictures')
  await screen.tap(screen.root.querySelector('[aria-label=添加图片]')!)
  const input = document.querySelector<HTMLInputElement>('input[type=file]')!
  // The accept list is made from types, and several files may be chosen because three places are
  // free.
  expect([input.accept, input.multiple]).toEqual(['image/png,image/jpeg', true])
  const kinds = ['png', 'gif', 'jpeg']
  await screen.pickFiles(...kinds.map(kind => new File([kind], kind, { type: `image/${kind}` })))
  expect(screen.text).toContain('只支持 png、jpeg 图片')
  expect(host.names).toHaveLength(2)

  host.names = []
  // Two files go up but this failure meets only one of them, so the other must still be stored: 1
  // failed, 1 kept.
  screen.reply('upload/img_file', { code: 500, msg: '图片过大' })
  await screen.tap(screen.root.querySelector('[aria-label=添加图片]')!)
  await screen.pickFiles(
    ...['one', 'two'].map(name => new File([name], name, { type: 'image/png' })),
  )
  // The s flag lets the dot match line breaks between the count and the reason.
  expect(screen.text).toMatch(/有 1 张图片没有上传成功.*图片过大/s)
  expect(host.names).toHaveLength(1)
})

test('a picture that is chosen alone can be cropped or given up, several go up as they are', async () => {
  const host = shallowReactive({ names: [] as string[] })
  const part = new File(['part'], 'part.png', { type: 'image/png' })
  // The first call returns a cropped file, the second undefined, which stands for giving the
  // picture up.
  const crop = vi.fn().mockResolvedValueOnce(part).mockResolvedValueOnce(undefined)
  const field = () =>
    h(PictureField, {
      modelValue: host.names,
      'onUpdate:modelValue': names => (host.names = names),
      crop,
      max: 5,
      from: 'album',
    })
  keepScreen('/pages/pictures', { render: field })
  const screen = await openScreen('/pages/pictures')
  // Round one stores part.png instead of one, round two stores nothing, and round three brings two
  // files and must not call crop. That makes two calls and three names.
  for (const names of [['one'], ['two'], ['three', 'four']]) {
    await screen.tap(screen.root.querySelector('[aria-label=添加图片]')!)
    await screen.pickFiles(...names.map(name => new File([name], name, { type: 'image/png' })))
  }
  expect(crop).toHaveBeenCalledTimes(2)
  // Stored names carry a prefix that ends in a hyphen; it is cut off to compare the file's own
  // name.
  expect(host.names.map(name => name.replace(/.*-/, ''))).toEqual(['part.png', 'three', 'four'])
})

test('whoever chooses more pictures than fit is told how many are left out', async () => {
  const host = shallowReactive({ names: ['former.png'] })
  const field = () =>
    h(PictureField, {
      modelValue: host.names,
      'onUpdate:modelValue': names => (host.names = names),
      max: 3,
      from: 'album',
    })
  keepScreen('/pages/pictures', { render: field })
  const screen = await openScreen('/pages/pictures')
  await screen.tap(screen.root.querySelector('[aria-label=添加图片]')!)
  const names = ['one', 'two', 'three']
  await screen.pickFiles(...names.map(name => new File([name], name, { type: 'image/png' })))
  // One of three places is taken, so 2 of the 3 chosen files fit and 1 is left out.
  expect(screen.text).toContain('最多选 2 张，后面 1 张没有添加')
  await screen.tap('知道了')
  expect(host.names).toHaveLength(3)
})

test('a new picture replaces one, never the several that an older record holds', async () => {
  const host = shallowReactive({ names: ['one.png', 'two.png'] })
  const field = () =>
    h(PictureField, {
      modelValue: host.names,
      'onUpdate:modelValue': names => (host.names = names),
      from: 'album',
    })
  keepScreen('/pages/pictures', { render: field })
  const screen = await openScreen('/pages/pictures')
  // Without max the field is meant for one picture. While it holds two, a new one could only push
  // out both, so no add button is shown.
  expect(screen.root.querySelector('.add')).toBeNull()
  // Looks the button up anew at each call, because the first one belongs to another picture after
  // a removal.
  const remove = () => screen.root.querySelectorAll<HTMLElement>('[aria-label=删除]')[0]!
  // Two clicks with just one render between them, as from a double tap. Only one.png may go: the
  // second click would otherwise hit two.png, which has moved into its place.
  remove().click()
  await nextTick()
  remove().click()
  await screen.settle()
  expect(host.names).toEqual(['two.png'])
  expect(screen.root.querySelector('.add')?.textContent).toBe('更换')
})
