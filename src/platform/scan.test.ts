import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { openPage } from '@/common/navigation'
import { scanCode, scanCodes } from './scan'

async function scan(screen: OpenedScreen, code: string) {
  await screen.type('模拟扫码：输入编码', code)
  // The first one is the title.
  await screen.tap('扫码', 1)
}

test('one code closes the scanner; backing out or leaving the page reads none', async () => {
  const screen = await openScreen('/pages/nowhere')
  const read = scanCode()
  await screen.settle()
  expect(screen.text).toContain('闪光灯 相册')
  await scan(screen, '6901234567892')
  expect(await read).toBe('6901234567892')
  expect(screen.text).not.toContain('闪光灯')

  for (const leave of [
    () => screen.tap(screen.root.querySelector('.scanner .van-nav-bar__left')!),
    () => openPage('/pages/elsewhere'),
  ]) {
    const none = scanCode({ cameraOnly: true })
    await screen.settle()
    expect(screen.text).not.toContain('相册')
    await leave()
    expect(await none).toBeUndefined()
  }
})

test('further codes are read once the last one has been handled', async () => {
  const screen = await openScreen('/pages/nowhere')
  const read: string[] = []
  let handled = () => {}
  scanCodes(code => {
    read.push(code)
    return new Promise<void>(resolve => {
      handled = resolve
    })
  })
  await screen.settle()
  await scan(screen, '1')
  await scan(screen, '2')
  handled()
  await screen.wait(1000)
  await scan(screen, '3')
  expect(read).toEqual(['1', '3'])
})
