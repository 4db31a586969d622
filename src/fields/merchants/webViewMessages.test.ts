import { expect, test } from 'vitest'
import { hostedAddress, readAction } from './webViewMessages'

test.each([
  ['back|/pages/my/my', { name: 'back', value: '/pages/my/my' }],
  ['share&42', { name: 'share', shared: '42' }],
  ['goaddHire', { name: 'goaddHire', value: '' }],
])('reads %s', (action, read) => {
  expect(readAction([{ action }])).toMatchObject(read)
})

test('only pages of the platform get the login', () => {
  const roots = ['https://own.example/']
  const address = (url: string) => hostedAddress(url, roots, 't')?.href
  expect(address('https://own.example/a.html?b=1')).toContain('private=%22t%22')
  expect(address('https://own.example.evil.com/')).not.toContain('private')
  expect(address('javascript:alert(1)')).toBeUndefined()
})
