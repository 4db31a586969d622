import { expect, test } from 'vitest'
import { hostedPage, readAction } from './webViewMessages'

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
  const foreign = page('https://own.example.evil.com/')!
  expect([foreign.isOwn, foreign.address.href]).toEqual([false, 'https://own.example.evil.com/'])
  for (const way of ['Corvid/a.html', 'x/..%2f/%43orvid//a.html', 'corvid%5Ca.html', 'a%'])
    expect(page(`https://own.example/${way}`)).toMatchObject({ isOwn: false })
  expect(page('javascript:alert(1)')).toBeUndefined()
})
