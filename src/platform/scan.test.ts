/*
 * Drives the scanner on a simulated screen, where codes are typed into a field instead of filmed.
 * `scanCode` resolves with one code, or undefined when the user leaves; `scanCodes` hands code
 * after code to a handler until it is closed. The WeChat cases replace the page's scanner with a
 * faked `window.wx`.
 */
import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, onTestFinished, test, vi } from 'vitest'
import { openPage, topPage } from '@/common/navigation'
import { CallError } from '@/common/requests'
import { scanCode, scanCodes } from './scan'
import type { WechatScript } from './wechatScript'

async function scan(screen: OpenedScreen, code: string) {
  await screen.type('模拟扫码：输入编码', code)
  // The first one is the title.
  await screen.tap('扫码', 1)
}

test('one code is read, and the scanner closes', async () => {
  const screen = await openScreen('/pages/nowhere')
  const read = scanCode()
  await screen.settle()
  expect(screen.text).toContain('闪光灯 相册')
  await scan(screen, '6901234567892')
  expect(await read).toBe('6901234567892')
  expect(screen.text).not.toContain('闪光灯')
})

const arrow = (screen: OpenedScreen) =>
  screen.tap(screen.root.querySelector('.scanner .van-nav-bar__left')!)

// The number is the depth of the top page afterwards: both ways back end at the same depth, while
// opening another page ends one deeper.
test.each([
  ['its own arrow', arrow, 1],
  ["the phone's way back", () => history.go(-1), 1],
  ['another page', () => openPage('/pages/nowhere'), 2],
])('%s ends the scan without a code', async (_, leave, depth) => {
  const screen = await openScreen('/pages/nowhere')
  await openPage('/pages/elsewhere')
  const read = scanCode({ cameraOnly: true })
  await screen.settle()
  expect(screen.text).not.toContain('相册')
  await leave(screen)
  expect(await read).toBeUndefined()
  expect(topPage.value!.depth).toBe(depth)
})

test('further codes are read once the last one has been handled, well or not', async () => {
  const screen = await openScreen('/pages/nowhere')
  const read: string[] = []
  // Replaced for each code that is read, so the test decides when the handler's promise rejects.
  let refuse = () => {}
  scanCodes(code => {
    read.push(code)
    return new Promise((_, reject) => {
      refuse = () => reject(new CallError('refused', '没有这个商品'))
    })
  })
  await screen.settle()
  await scan(screen, '1')
  // Dropped, because the handler of the first code is still pending.
  await scan(screen, '2')
  refuse()
  await screen.settle()
  // Dropped too: the handler has failed by now, but a pause follows it. After another 1000 ms the
  // 4 is read.
  await scan(screen, '3')
  await screen.wait(1000)
  await scan(screen, '4')
  expect(read).toEqual(['1', '4'])
  // A refused code does not end the scan, so the test has to close the scanner itself.
  await arrow(screen)
})

test.each([
  ["WeChat's browser", 'MicroMessenger/8'],
  ['a mini program', 'MicroMessenger/8 miniProgram'],
])("in %s WeChat's own scanner reads, whatever the page's camera may do", async (_, userAgent) => {
  const screen = await openScreen('/pages/nowhere')
  const browser = vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(userAgent)
  // The kind before the first comma is cut from a bar code, while the link must keep its own
  // comma. Once the list is empty the fake cancels, which ends the scan.
  const results = ['EAN_13,6901234567892', 'https://a_b.cn/?id=1,2']
  window.wx = {
    config: () => {},
    ready: run => run(),
    error: () => {},
    scanQRCode({ success, cancel }) {
      const resultStr = results.shift()
      return resultStr ? success({ resultStr }) : cancel()
    },
  } as Partial<WechatScript> as WechatScript
  // Runs even when an expectation fails, so later tests don't find themselves in WeChat.
  onTestFinished(() => {
    browser.mockRestore()
    delete window.wx
  })
  const read: string[] = []
  const end = scanCodes(code => read.push(code))
  // WeChat's scanner is fetched only now.
  await vi.dynamicImportSettled()
  await screen.wait(3000)
  await end
  expect(read).toEqual(['6901234567892', 'https://a_b.cn/?id=1,2'])

  // It doesn't open again over the page that follows.
  results.push('1', '2')
  // The handler leaves the page at the first code. Only the 1 is taken, and the 2 left in
  // `results` proves that the scanner was not opened a second time.
  scanCodes(() => openPage('/pages/elsewhere'))
  await screen.wait(3000)
  expect(results).toEqual(['2'])
})
