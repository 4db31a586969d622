import { commit, type Mutation } from '@/state'
import { grantLogin } from '@/state/session'
import { huoqugongyingshang } from './app/member'

/**
 * The sign-in links of the development build: `/?as=driver` opens the app as the stand-in driver.
 * `&commit=name=value` hands a panel a store value first.
 */
export async function prepare() {
  const asked = new URLSearchParams(location.search)
  const account = asked.get('as')
  if (!account) return
  // The guest of this phone was signed in by its name already.
  const phone = localStorage.getItem('uuid')
  localStorage.clear()
  if (phone) localStorage.setItem('uuid', phone)
  if (account !== 'nobody') {
    const response = await fetch(`/development/login?as=${encodeURIComponent(account)}`)
    grantLogin((await response.json()).data)
    await huoqugongyingshang()
  }
  for (const value of asked.getAll('commit')) {
    const [name, ...text] = value.split('=')
    commit(name as Mutation, text.join('=') as never)
  }
  // Another page may have been asked for meanwhile.
  history.replaceState(history.state, '', `/${location.hash}`)
}
