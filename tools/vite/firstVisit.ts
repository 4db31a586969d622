import type { Plugin } from 'vite'

/**
 * Who comes for the first time is signed in as a guest before the home page can show its industries. The
 * page asks for both while the app's code is still on its way; `requests.ts` takes the answers.
 */
export function firstVisit(): Plugin {
  let env: Record<string, string> = {}
  return {
    name: 'first-visit',
    configResolved(config) {
      env = config.env
    },
    transformIndexHtml() {
      // The packaged apps and the test deployment reach the services in other ways.
      if (env.VITE_PLATFORM || env.MY_TEST) return
      const host = JSON.stringify(env.VITE_HOST ?? '')
      return [{ tag: 'script', children: `(${signInGuest})(${host})`, injectTo: 'head-prepend' }]
    },
  }
}

/** Runs in the page by itself, so it can use nothing from outside. */
function signInGuest(host: string) {
  if (localStorage.getItem('uuid')) return
  const root = host || `${location.origin}/`
  const service = `${root}vlm-ecology-member/member/`
  const industries = `${root}vlm-ecology-report/offline/GetHanderAllIndustry`
  const bytes = Array.from(crypto.getRandomValues(new Uint8Array(16)))
  const phoneUUID = bytes.map(byte => byte.toString(16).padStart(2, '0')).join('')
  localStorage.setItem('uuid', JSON.stringify(phoneUUID))
  const device = fetch(`${service}device_id`, { credentials: 'include' })
  const dataOf = async (answer: Promise<Response>) => (await (await answer).clone().json()).data
  const login = dataOf(device).then(({ deviceId }) =>
    fetch(`${service}login/uuid`, {
      method: 'POST',
      credentials: 'include',
      headers: { deviceId, 'Content-Type': 'application/json;charset=UTF-8' },
      body: JSON.stringify({ phoneUUID }),
    }),
  )
  const home = Promise.all([dataOf(login), dataOf(device)]).then(([{ token }, { deviceId }]) =>
    fetch(industries, { headers: { Authorization: token, deviceId } }),
  )
  const asked = {
    [`${service}device_id`]: device,
    [`${service}login/uuid`]: login,
    [industries]: home,
  }
  // The home page draws what it showed last (`LAST_INDUSTRIES`), and so begins with these.
  const kept = dataOf(home).then(data => {
    if (Array.isArray(data)) localStorage.setItem('hangye', JSON.stringify(data))
  })
  // Whoever takes an answer hears of its failure.
  for (const answer of [login, home]) answer.catch(() => {})
  Object.assign(window, { asked, hasIndustries: kept.catch(() => {}) })
}
