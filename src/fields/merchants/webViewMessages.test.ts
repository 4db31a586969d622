/*
 * Checks what a hosted page may do, at two levels. `readAction` and `hostedPage` are called
 * directly with texts and addresses; after that whole screens are opened, and messages, sign-ins
 * and taps act on their iframe. What counts is seen from outside: the top page's address, the
 * token in the iframe's address, or the arguments of a spied `share`.
 */
import { openScreen } from '@tests/screen'
import { expect, onTestFinished, test, vi } from 'vitest'
import * as config from '@/common/config'
import { topPage } from '@/common/navigation'
import * as sharing from '@/platform/share'
import { grantLogin, setInfo } from '@/state/session'
import { hostedPage, readAction } from './webViewMessages'

// Fields that a row leaves out are not compared. Without "&", 'back|/pages/my/my' leaves `shared`
// empty.
test.each([
  ['back|/pages/my/my', { name: 'back', value: '/pages/my/my' }],
  ['share&42', { name: 'share', shared: '42' }],
  ['goaddHire', { name: 'goaddHire', value: '' }],
])('reads %s', (action, read) => {
  expect(readAction([{ action }])).toMatchObject(read)
})

test('only pages of the platform get the login and command the app', () => {
  const roots = ['https://own.example/']
  const page = (url: string) => hostedPage(url, roots, 't')
  expect(page('https://own.example/a.html?b=1')?.address.href).toContain('private=%22t%22')
  // The foreign host begins with the text of the root: only comparing whole origins tells them
  // apart.
  const foreign = page('https://own.example.evil.com/')!
  expect([foreign.isOwn, foreign.address.href]).toEqual([false, 'https://own.example.evil.com/'])
  // Other case, an encoded letter and an encoded backslash all lead to the upload folder. "a%"
  // can't be decoded, which counts as uploaded.
  for (const way of ['Corvid/a.html', 'x/..%2f/%43orvid//a.html', 'corvid%5Ca.html', 'a%'])
    expect(page(`https://own.example/${way}`)).toMatchObject({ isOwn: false })
  expect(page('javascript:alert(1)')).toBeUndefined()
})

const { webRoot } = config
const elsewhere = 'https://elsewhere.example/'
test.each([
  [webRoot, webRoot, true, true],
  [elsewhere, elsewhere, true, false],
  // The frame has gone on to another page, or somebody else speaks.
  [webRoot, elsewhere, true, false],
  [webRoot, webRoot, false, false],
])(
  'a frame with %s that speaks from %s (itself: %s) is obeyed: %s',
  async (url, from, itself, obeyed) => {
    const { root, settle } = await openScreen('/pages/webViewFives/webViewFives', {
      query: { url },
    })
    const source = itself ? root.querySelector('iframe')!.contentWindow : window
    const data = [{ action: 'goaddHire' }]
    // A constructed event lets sender and origin vary independently.
    dispatchEvent(new MessageEvent('message', { source, origin: new URL(from).origin, data }))
    await settle()
    expect(topPage.value!.address.endsWith('addHireMerchants')).toBe(obeyed)
  },
)

test('whoever signs in above a page of the platform goes on there as themselves; a renewed login leaves it alone', async () => {
  const { root, settle } = await openScreen('/pages/webViewFives/webViewFives', {
    as: 'nobody',
    query: { url: webRoot },
  })
  const signIn = async (token: string) => {
    grantLogin({ token, exp: '2099-01-01' })
    setInfo({ ccno: '1' })
    await settle()
    return new URL(root.querySelector('iframe')!.src).searchParams.get('private')
  }
  expect(await signIn('first')).toBe('"first"')
  // The address keeps its first token, as a new one would load the page again and lose what was
  // entered there.
  expect(await signIn('renewed')).toBe('"first"')
})

test.each([
  ['微信好友', 'chat', 'Velmora'],
  ['微信朋友圈', 'timeline', '邀请您来Velmora免费开店啦'],
])('the packaged app sends the invitation to %s', async (choice, target, title) => {
  vi.spyOn(config, 'xitong', 'get').mockReturnValue('Android')
  const draw = vi.spyOn(HTMLCanvasElement.prototype, 'toBlob')
  // A canvas that yields no image must not stop the invitation.
  draw.mockImplementation(drawn => drawn(null))
  onTestFinished(() => draw.mockRestore())
  const share = vi.spyOn(sharing, 'share').mockResolvedValue(true)
  const screen = await openScreen('/pages/webViewFives/webViewFives', { query: { url: webRoot } })
  await screen.tap('分享')
  await screen.tap(choice)
  expect(share).toHaveBeenLastCalledWith(expect.objectContaining({ title }), target)
})
