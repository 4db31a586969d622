import { baseImgUrl } from '@/common/config'

/** What a hosted page asks of the app: a name, and a value behind "|" or "&". */
export function readAction(data: unknown) {
  const [first] = [data].flat() as { action?: unknown }[]
  const action = typeof first?.action === 'string' ? first.action : ''
  return {
    name: action.split(/[|&]/)[0] ?? '',
    value: action.split('|')[1] ?? '',
    shared: action.split('&')[1] ?? '',
  }
}

/** Older browsers lack `URL.canParse`. */
function parsed(url: string) {
  try {
    return new URL(url)
  } catch {
    return undefined
  }
}

/** Anybody may have uploaded a page; the way there can be written in many ways. */
function isUploaded({ pathname }: URL) {
  const folder = new URL(baseImgUrl).pathname.split('/').at(-2)!
  try {
    return decodeURIComponent(pathname).toLowerCase().split(/[\\/]/).includes(folder.toLowerCase())
  } catch {
    return true
  }
}

/** Only the platform's own pages are given the login, and may command the app. */
export function hostedPage(url: string, roots: string[], token: string) {
  const address = parsed(url)
  if (!address || !/^https?:$/.test(address.protocol)) return undefined
  const isOwn = roots.some(root => new URL(root).origin === address.origin) && !isUploaded(address)
  if (isOwn && token) address.searchParams.set('private', JSON.stringify(token))
  return { address, isOwn }
}
